/** The tasks that the screen shows, by status for its tabs and by priority for its list. */
import { COLUMNS, type ProjectQuestion, type TasksState, tasksIn, tasksOfProject } from '../data/board/state';
import { groupTasksByPriority, matchesSearch, orderTasks, taskMatchesFilters } from '../data/listing';
import type { Task } from '../data/records';
import { type TaskUiStatus, toUiStatus } from '../data/status';
import type { View } from './view';

export interface Section {
  status: TaskUiStatus;
  tasks: readonly Task[];
  /** With those that the server has not sent yet. */
  total: number;
  /** Some are still on their way, or could not be loaded. */
  hasMore: boolean;
}

const ORDER = ['inProgress', 'todo', 'done', 'canceled'] as const satisfies readonly TaskUiStatus[];

/** Without a question the employee's own tasks. */
type Wanted = Pick<View, 'filters' | 'display'> & { question?: ProjectQuestion; search: string };

export const hasFilters = ({ filters }: Pick<View, 'filters'>): boolean =>
  Object.values(filters).some((chosen) => chosen.length > 0);

/** The sections in which the list goes through them. Of the own tasks a search alone brings up those that were canceled. */
export function sectionsOf(state: TasksState, wanted: Wanted): Section[] {
  const { question, search, filters, display } = wanted;
  const isNarrowed = search.trim() !== '' || hasFilters(wanted);
  const choose = (tasks: readonly Task[]): Task[] => {
    const chosen = isNarrowed
      ? tasks.filter((task) => matchesSearch(task, search) && taskMatchesFilters(task, filters))
      : tasks;
    return orderTasks(chosen, display.sort);
  };
  if (question) {
    const tasks = choose(tasksOfProject(state, question));
    return ORDER.map((status) => {
      const own = tasks.filter((task) => toUiStatus(task) === status);
      return { status, tasks: own, total: own.length, hasMore: false };
    });
  }
  return ORDER.filter((status) => status !== 'canceled' || search.trim()).map((status) => {
    const known = tasksIn(state, status);
    const { total, rest } = state.columns[status];
    const tasks = choose(known);
    const hasMore = rest !== 'none' && known.length < total;
    return { status, tasks, total: isNarrowed ? tasks.length : Math.max(total, tasks.length), hasMore };
  });
}

export const totalOf = (sections: readonly Section[], status?: TaskUiStatus): number =>
  sections
    .filter((section) => !status || section.status === status)
    .reduce((sum, { total }) => sum + total, 0);

/** The groups of the list. Anyone who hides what is done still finds it under its own tab. */
export function groupsOf(sections: readonly Section[], { tab, display }: Pick<View, 'tab' | 'display'>) {
  const shown = sections.filter(({ status }) =>
    tab === 'all' ? display.completed === 'show' || status !== 'done' : status === tab,
  );
  return groupTasksByPriority(shown.flatMap(({ tasks }) => tasks));
}

/** All tasks that are here, whether shown or not. */
export const loadedTasks = (state: TasksState, question?: ProjectQuestion): Task[] =>
  question ? tasksOfProject(state, question) : COLUMNS.flatMap((column) => tasksIn(state, column));
