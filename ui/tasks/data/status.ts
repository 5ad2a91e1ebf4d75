/** Status, priority and rights of a task, as all its screens name them. */
import type { Task, TaskPriority } from './records';

export type TaskUiStatus = 'todo' | 'inProgress' | 'done' | 'canceled';

export const statusLabels: Record<TaskUiStatus, string> = {
  todo: 'To do',
  inProgress: 'In progress',
  done: 'Done',
  canceled: 'Canceled',
};

export const priorityLabels: Record<string, string> = {
  none: 'No priority',
  high: 'High',
  moderate: 'Medium',
  low: 'Low',
};

export const uiStatusToStatusKey = {
  todo: 'todo',
  inProgress: 'in_progress',
  done: 'done',
  canceled: 'canceled',
} as const satisfies Record<TaskUiStatus, string>;

export const statusKeyToUiStatus = new Map<string | undefined, TaskUiStatus>([
  ['todo', 'todo'],
  ['in_progress', 'inProgress'],
  ['done', 'done'],
  ['canceled', 'canceled'],
]);

/** Read only where the status has no key. */
const FORMER = new Map<string | undefined, TaskUiStatus>([
  ['completed', 'done'],
  ['in_progress', 'inProgress'],
  ['paused', 'inProgress'],
  ['cancelled', 'canceled'],
  ['stopped', 'canceled'],
  ['rejected', 'canceled'],
]);

export const toUiStatus = ({ status_key, status }: Pick<Task, 'status_key' | 'status'> = {}): TaskUiStatus =>
  statusKeyToUiStatus.get(status_key) ?? FORMER.get(status) ?? 'todo';

const apiFields: Record<TaskUiStatus, Pick<Task, 'status' | 'assignment_status'>> = {
  todo: { status: 'pending', assignment_status: 'not_started' },
  inProgress: { status: 'in_progress', assignment_status: 'in_progress' },
  done: { status: 'completed', assignment_status: 'completed' },
  canceled: { status: 'cancelled', assignment_status: 'stopped' },
};

/** The fields by which a task says that it has this status. */
export const uiStatusToApiFields = (status: TaskUiStatus) => ({
  ...apiFields[status],
  status_key: uiStatusToStatusKey[status],
});

/** From the most urgent; whatever has no priority comes last. */
export function priorityWeight(priority: TaskPriority | undefined): number {
  const place = ['high', 'moderate', 'low'].indexOf(priority ?? '');
  return place < 0 ? 3 : place;
}

export const taskDisplayId = ({ identifier, id }: Pick<Task, 'identifier' | 'id'>): string =>
  identifier || `#${id}`;

export const canEditTask = (task: Task | undefined): boolean =>
  task?.can_edit ?? Boolean(task?.is_admin || task?.is_creator);

/** Why the employee cannot change a task, if so. */
export const editPermissionReason = ({ can_edit }: Task): string | undefined =>
  can_edit === false ? "You don't have permission to change this task." : undefined;
