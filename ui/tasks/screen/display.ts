/** What the rows of the tasks show and how they are ordered, as this employee chose it. */
import { local } from '../../core/storage/local';
import type { TaskSortOption } from '../data/listing';

/** What a row can show. Its priority stands above its group. */
export const taskPropertyColumns = {
  id: 'ID',
  status: 'Status',
  assignee: 'Assignee',
  priority: 'Priority',
  project: 'Project',
  dueDate: 'Due date',
  labels: 'Labels',
  created: 'Created',
} as const;

export type TaskProperty = keyof typeof taskPropertyColumns;

export const defaultTaskProperties: readonly TaskProperty[] = [
  'id',
  'status',
  'priority',
  'assignee',
  'project',
  'labels',
  'dueDate',
  'created',
];

export interface DisplayOptions {
  completed: 'show' | 'hide';
  props: readonly TaskProperty[];
  /** Without one the order is "Smart". */
  sort?: TaskSortOption;
}

export const DEFAULT_DISPLAY: DisplayOptions = { completed: 'show', props: defaultTaskProperties };

const DISPLAY_KEY = 'rivive.tasks.display';
const SORT_KEY = 'taskSortOption';

/** Installed versions keep the grouping as well, of which there is one. */
const GROUPING = { grouping: 'priority', subGrouping: 'none' };

export function readDisplay(): DisplayOptions {
  const kept = local.getJson<Partial<DisplayOptions>>(DISPLAY_KEY);
  const { completed, props } = Array.isArray(kept?.props) ? kept : DEFAULT_DISPLAY;
  const sort = (local.get(SORT_KEY) || undefined) as TaskSortOption | undefined;
  return { completed: completed ?? 'show', props: props ?? defaultTaskProperties, sort };
}

export function keepDisplay({ sort, ...options }: DisplayOptions): void {
  local.setJson(DISPLAY_KEY, { ...GROUPING, ...options });
  if (sort) local.set(SORT_KEY, sort);
  else local.remove(SORT_KEY);
}
