export { taskChannel, taskMessages } from './chats';
export { type Label, labelPalette, labels } from './labels';
export { ICON_COLOURS, ICONS, type Project, projects } from './projects';
export { type Change, isStatus, newTask, type Status, type Task, type Timer, type TrashEntry } from './task';
export { tasks, trash } from './written-tasks';
