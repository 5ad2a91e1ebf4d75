export { PriorityIcon, StatusIcon } from './glyphs';
export { type RecentItem, useRecentItems } from './recents';
export {
  statusLabels,
  type Task,
  type TaskBoardResponse,
  type TaskUiStatus,
  taskDisplayId,
} from './records';
export { taskService } from './service';
