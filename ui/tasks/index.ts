export type { Task } from './data/records';
export { taskService } from './data/service';
export { statusLabels, type TaskUiStatus, taskDisplayId, toUiStatus } from './data/status';
export { PriorityIcon, StatusIcon } from './glyphs';
