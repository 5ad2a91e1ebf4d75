/** Who hears of a change to a task or a project. */
import type { Project, Task } from '../../demo/tasks';
import type { EmployeeContext } from '../../server/endpoints';

/** Writes down what the sender has done. */
export function note(
  { me, now }: EmployeeContext,
  { history }: Task | Project,
  action: string,
  messages: string[],
): void {
  const id = (history.at(-1)?.id ?? 0) + 1;
  if (messages.length) history.push({ id, action, by: me.id, messages, at: now });
}

/** Of a personal task only the employee's own windows hear. */
export function tell(context: EmployeeContext, task: Task, event: string, data: object = {}): void {
  const { me, emit } = context;
  const channel =
    task.project === null ? `private-user_${task.members[0]}` : `private-company_${me.workspace}`;
  emit(channel, event, { task_id: task.id, ...data });
}

export function tellUpdated(context: EmployeeContext, task: Task): void {
  const { me, person } = context;
  tell(context, task, 'task.updated', { updated_by: { id: me.id, name: person.name } });
}

export function tellProject(
  { me, emit }: EmployeeContext,
  { id, name }: Project,
  event: 'created' | 'updated' | 'members_changed',
  more: object = {},
): void {
  emit(`private-company_${me.workspace}`, `project.${event}`, { project: { id, title: name }, ...more });
}

/** A notification to one employee, which says in its type what happened. */
export function notify({ emit }: EmployeeContext, employee: number, type: string, data: object): void {
  emit(
    `private-employee-notifications.${employee}`,
    'Illuminate\\Notifications\\Events\\BroadcastNotificationCreated',
    { type, ...data },
  );
}
