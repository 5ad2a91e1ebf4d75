/** What other areas take of tasks and projects. The services answer in one form, whichever the server has chosen. */
export { projectService } from './data/project-service';
export type {
  Project,
  ProjectSummary,
  Task,
  TaskActivityEntry,
  TaskLabel,
  TaskMember,
  TaskMembers,
  TrashedTask,
} from './data/records';
export { taskService } from './data/service';
export {
  priorityLabels,
  statusLabels,
  type TaskUiStatus,
  taskDisplayId,
  toUiStatus,
  uiStatusToStatusKey,
} from './data/status';
export { PriorityIcon, StatusIcon } from './glyphs';
