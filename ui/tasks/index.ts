export { PriorityIcon, StatusIcon } from './glyphs';
export {
  statusLabels,
  type Task,
  type TaskBoardResponse,
  type TaskUiStatus,
  taskDisplayId,
} from './records';
export { taskService } from './service';
