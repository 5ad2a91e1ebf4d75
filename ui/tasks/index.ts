export type { Task, TaskBoardResponse } from './data/records';
export { taskService } from './data/service';
export { statusLabels, type TaskUiStatus, taskDisplayId } from './data/status';
export { PriorityIcon, StatusIcon } from './glyphs';
