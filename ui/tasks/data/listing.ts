/** Which tasks a list shows, and in which order. */
import { parseServerTimestamp } from '../../core/time';
import type { Task } from './records';
import { priorityWeight, taskDisplayId } from './status';

/** Without one of them tasks stand by their unread messages, priority and age. */
export const taskSortOptions = {
  new_to_old: 'Newest',
  old_to_new: 'Oldest',
  priority: 'Priority',
  due_date: 'Due date',
} as const;

export type TaskSortOption = keyof typeof taskSortOptions;

const createdAt = ({ created_at, assigned_at }: Task): number =>
  Date.parse(parseServerTimestamp(created_at ?? assigned_at) ?? '') || 0;
const weight = ({ task_priority }: Task): number => priorityWeight(task_priority);
const unread = ({ unread_chat_count = 0 }: Task): number => unread_chat_count;

type Comparison = (one: Task, other: Task) => number;

const newestFirst: Comparison = (one, other) => createdAt(other) - createdAt(one);

/** These texts compare as the times do. Without an end a task comes last. */
function byEnd({ end_time: one }: Task, { end_time: other }: Task): number {
  if (!one || !other) return Number(!one) - Number(!other);
  return one.replace('T', ' ').localeCompare(other.replace('T', ' '));
}

const comparisons: Record<TaskSortOption, Comparison> = {
  new_to_old: newestFirst,
  old_to_new: (one, other) => createdAt(one) - createdAt(other),
  priority: (one, other) => weight(one) - weight(other),
  due_date: byEnd,
};

const smart: Comparison = (one, other) =>
  unread(other) - unread(one) || (unread(one) ? 0 : weight(one) - weight(other) || newestFirst(one, other));

/** Tasks whose chats have unread messages come first in every order. */
export function orderTasks(tasks: readonly Task[], option?: TaskSortOption): Task[] {
  const compare = option ? comparisons[option] : smart;
  return tasks.toSorted(
    (one, other) => Number(unread(other) > 0) - Number(unread(one) > 0) || compare(one, other),
  );
}

/** Whether a task holds what is searched for: in its title, its description or its id. */
export function matchesSearch(task: Task, search: string): boolean {
  const wanted = search.trim().toLowerCase();
  const texts = [task.title, task.description, taskDisplayId(task), `#${task.id}`];
  return texts.some((text) => text?.toLowerCase().includes(wanted));
}

export interface TaskFilters {
  /** With "none" for tasks without one. */
  priorities: readonly string[];
  /** Ids. */
  labels: readonly number[];
  /** Ids as text, and "personal". */
  projects: readonly string[];
}

const accepts = <Key>(chosen: readonly Key[], keys: readonly Key[]): boolean =>
  chosen.length === 0 || keys.some((key) => chosen.includes(key));

/** Of each kind of filter one has to fit. */
export const taskMatchesFilters = (task: Task, { priorities, labels, projects }: TaskFilters): boolean =>
  accepts(priorities, [task.task_priority ?? 'none']) &&
  accepts(
    labels,
    (task.labels ?? []).map(({ id }) => id),
  ) &&
  accepts(projects, [task.is_personal || !task.project_id ? 'personal' : String(task.project_id)]);

const GROUPS = ['high', 'moderate', 'low', 'none'] as const;

/** The tasks by priority, in the order in which they came; without empty groups. */
export function groupTasksByPriority(tasks: readonly Task[]) {
  return GROUPS.map((priority, place) => ({
    priority,
    tasks: tasks.filter((task) => weight(task) === place),
  })).filter((group) => group.tasks.length > 0);
}
