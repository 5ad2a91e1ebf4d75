/** Says who was taken off the open task, however the server tells of it. */
import { RecentKeys } from '../../core/data/recent-keys';
import { listen } from '../../core/events';
import { getSessionEmployee } from '../../core/session';
import { toast } from '../../core/toast';
import { loadTask } from '../data/board/changes';
import { tasksStore } from '../data/board/store';
import type { Task, TaskMember } from '../data/records';
import { activityOf } from '../events';

/** Several events may tell of one person. */
const told = new RecentKeys(10_000);

const isSelf = (id: number): boolean => id === getSessionEmployee()?.id;

function tell(task: number, { employee_id, name }: Partial<TaskMember>, by?: string): void {
  if (!employee_id || told.isRepeat(`${task} ${employee_id}`)) return;
  if (isSelf(employee_id))
    toast.error('Removed from Task', `You have been removed from this task by ${by || 'admin'}`);
  else toast.info('Member Removed', `${name || 'A member'} was removed from this task`);
}

const whoLeft = (before: Task | undefined, { assigned_members: now }: Task): TaskMember[] =>
  before?.assigned_members?.filter(
    ({ employee_id }) => now && !now.some((one) => one.employee_id === employee_id),
  ) ?? [];

/** Loads the task, and returns it with what the employee has changed since: whom they assign may not be in the answer yet. */
export async function loadShown(id: number): Promise<Task> {
  const loaded = await loadTask(id);
  return tasksStore.getState().tasks.get(id) ?? loaded;
}

/** Tells of those who worked on the task before and don't any more. The employee hears by whom, from an event of their own. */
export function tellWhoLeft(before: Task | undefined, now: Task): void {
  for (const person of whoLeft(before, now)) if (!isSelf(person.employee_id)) tell(now.id, person);
}

/** `leave` is called when it is the employee who was taken off. Returns what ends it. */
export function followRemovals(task: number, leave: () => void): () => void {
  let isFollowed = true;
  /** While there was no connection, no event told of anybody. */
  const lookAgain = async () => {
    const before = tasksStore.getState().tasks.get(task);
    const now = await loadShown(task).catch(() => undefined);
    if (!now || !isFollowed) return;
    const left = whoLeft(before, now);
    for (const person of left) tell(task, person);
    if (left.some(({ employee_id }) => isSelf(employee_id))) leave();
  };
  const ends = [
    listen('pusher:resumed', () => void lookAgain()),
    listen('pusher:new_activity', (event) => {
      const { type, task: about } = activityOf(event);
      if (about !== task || !['task_unassigned', 'task_member_removed'].includes(type)) return;
      tell(task, { employee_id: getSessionEmployee()?.id }, (event.activity ?? event).actor?.name);
      leave();
    }),
    listen('pusher:member_removed', (event) => {
      const { group_id, employee_id, employee_name: name, removed_by_name } = event as Record<string, never>;
      const group = tasksStore.getState().tasks.get(task)?.chat_group_id;
      if (group && group === group_id) tell(task, { employee_id, name }, removed_by_name);
    }),
  ];
  return () => {
    isFollowed = false;
    for (const end of ends) end();
  };
}
