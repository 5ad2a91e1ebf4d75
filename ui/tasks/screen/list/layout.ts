/** Where everything stands in the list of the tasks. Heads and rows have fixed heights, so nothing is measured. */
import type { ReactNode } from 'react';
import type { Task } from '../../data/records';

export interface TaskGroup {
  /** Of this group alone. */
  key: string;
  title: string;
  icon: ReactNode;
  /** In their order. */
  tasks: readonly Task[];
  total: number;
  onCreate?(): void;
}

const HEAD = 36;
const ROW = 40;
/** Above the first row of a group and below the last one. */
const MARGIN = 4;
/** Between two groups. */
export const LINE = 1;

export interface PlacedGroup extends TaskGroup {
  isCollapsed: boolean;
  /** Pixels from the top of the list, as all the others here. */
  top: number;
  height: number;
}

export interface PlacedRow {
  task: Task;
  top: number;
}

/** Groups that hold nothing take no place. */
export function placeGroups(groups: readonly TaskGroup[], collapsed: readonly string[]): PlacedGroup[] {
  let top = 0;
  return groups
    .filter(({ tasks, total }) => tasks.length > 0 || total > 0)
    .map((group) => {
      const isCollapsed = collapsed.includes(group.key);
      const height = HEAD + (isCollapsed ? 0 : 2 * MARGIN + group.tasks.length * ROW);
      const placed = { ...group, isCollapsed, top, height };
      top += height + LINE;
      return placed;
    });
}

export function heightOf(groups: readonly PlacedGroup[]): number {
  const last = groups.at(-1);
  return last ? last.top + last.height : 0;
}

const rowOf = ({ top, tasks }: PlacedGroup, index: number): PlacedRow => ({
  task: tasks[index] as Task,
  top: top + HEAD + MARGIN + index * ROW,
});

/** The rows of a group of which something lies between two heights. */
export function rowsBetween(group: PlacedGroup, from: number, to: number): PlacedRow[] {
  if (group.isCollapsed) return [];
  const start = group.top + HEAD + MARGIN;
  const first = Math.max(0, Math.floor((from - start) / ROW));
  const end = Math.min(group.tasks.length, Math.ceil((to - start) / ROW));
  return Array.from({ length: Math.max(0, end - first) }, (_, n) => rowOf(group, first + n));
}

/** The rows that can be reached, in their order on the screen. */
export const openRows = (groups: readonly PlacedGroup[]): Task[] =>
  groups.flatMap(({ tasks, isCollapsed }) => (isCollapsed ? [] : tasks));

export function findRow(groups: readonly PlacedGroup[], id: number): PlacedRow | undefined {
  for (const group of groups) {
    const index = group.isCollapsed ? -1 : group.tasks.findIndex((task) => task.id === id);
    if (index >= 0) return rowOf(group, index);
  }
  return undefined;
}
