/** Which tasks a list shows, and in which order. */
import { plainLetters } from '../../core/text';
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

const createdAt = ({ created_at, assigned_time, assigned_at }: Task): number =>
  Date.parse(parseServerTimestamp(created_at ?? assigned_time ?? assigned_at) ?? '') || 0;

interface Entry {
  task: Task;
  created: number;
  weight: number;
  unread: number;
}

const entries = new WeakMap<Task, Entry>();

/** What a task is ordered by, worked out once for each record. */
function entryOf(task: Task): Entry {
  const known = entries.get(task);
  if (known) return known;
  const { task_priority, unread_chat_count: unread = 0 } = task;
  const entry = { task, created: createdAt(task), weight: priorityWeight(task_priority), unread };
  entries.set(task, entry);
  return entry;
}

type Comparison = (one: Entry, other: Entry) => number;

const newestFirst: Comparison = (one, other) => other.created - one.created;

/** These texts compare as the times do. Without an end a task comes last. */
function byEnd({ task: { end_time: one } }: Entry, { task: { end_time: other } }: Entry): number {
  if (!one || !other) return Number(!one) - Number(!other);
  const [first, second] = [one.replace('T', ' '), other.replace('T', ' ')];
  return Number(first > second) - Number(first < second);
}

const comparisons: Record<TaskSortOption, Comparison> = {
  new_to_old: newestFirst,
  old_to_new: (one, other) => one.created - other.created,
  priority: (one, other) => one.weight - other.weight,
  due_date: byEnd,
};

const smart: Comparison = (one, other) =>
  other.unread - one.unread || (one.unread ? 0 : one.weight - other.weight || newestFirst(one, other));

/** Tasks whose chats have unread messages come first in every order. One that is not known leaves them as they came. */
export function orderTasks(tasks: readonly Task[], option?: TaskSortOption): Task[] {
  const compare = option ? comparisons[option] : smart;
  if (!compare) return [...tasks];
  return tasks
    .map(entryOf)
    .sort((one, other) => Number(other.unread > 0) - Number(one.unread > 0) || compare(one, other))
    .map(({ task }) => task);
}

/** Whether a task holds what is searched for: in its title, its description or its id. */
export function matchesSearch(task: Task, search: string): boolean {
  const wanted = plainLetters(search.trim());
  const texts = [task.title, task.description, taskDisplayId(task), `#${task.id}`];
  return texts.some((text) => text && plainLetters(text).includes(wanted));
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
    tasks: tasks.filter(({ task_priority }) => priorityWeight(task_priority) === place),
  })).filter((group) => group.tasks.length > 0);
}
