/** The filters that can be chosen, each with the sign by which it is known. */
import type { TaskFilters } from '../data/listing';
import type { Task } from '../data/records';
import type { AssigneeFilter, View } from './view';
import { changeView, viewNow } from './view';

export const PRIORITY_KEYS = ['high', 'moderate', 'low', 'none'] as const;

export const assigneeFilters: Record<AssigneeFilter, string> = {
  all: 'Anyone',
  me: 'Assigned to me',
  others: 'Assigned to others',
  unassigned: 'Unassigned',
};

/** Adds a key to one of the filters, or takes it away. */
export function toggleFilter<Kind extends keyof TaskFilters>(
  kind: Kind,
  key: TaskFilters[Kind][number],
): void {
  const { filters } = viewNow();
  const chosen = filters[kind] as readonly unknown[];
  const next = chosen.includes(key) ? chosen.filter((one) => one !== key) : [...chosen, key];
  changeView({ filters: { ...filters, [kind]: next } });
}

/** Who a task is assigned to counts among a project's tasks only. */
export const countFilters = (
  { filters, assignee }: Pick<View, 'filters' | 'assignee'>,
  project?: number,
): number =>
  Object.values(filters).reduce((sum, chosen) => sum + chosen.length, 0) +
  Number(project !== undefined && assignee !== 'all');

export const PERSONAL = 'personal';

/** The projects of these tasks by their keys, in the order of their first task; personal tasks come last. */
export function projectsAmong(tasks: readonly Task[]): Map<string, string> {
  const names = new Map<string, string>();
  for (const { is_personal, project_id, project_name } of tasks)
    if (!is_personal && project_id) names.set(String(project_id), project_name || 'Project');
  if (tasks.some(({ is_personal, project_id }) => is_personal || !project_id))
    names.set(PERSONAL, 'Personal');
  return names;
}
