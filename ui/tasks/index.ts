export { newTask } from './data/board/create-once';
export { newProject } from './data/new-project';
export type { ProjectChanges } from './data/project-service';
export { projectService } from './data/project-service';
export type { Project, ProjectSummary, Task, TaskBoard, TaskMember } from './data/records';
export { type TaskChanges, taskService } from './data/service';
export { statusLabels, type TaskUiStatus, taskDisplayId, toUiStatus } from './data/status';
export { activityOf, TASK_NEWS } from './events';
export { PriorityIcon, StatusIcon } from './glyphs';
