import type { RecentItem } from '../../core/storage/recents';
import {
  getActiveTimezone,
  parseServerTimestamp,
  parseZonedWallTime,
  yearUnlessThisYear,
} from '../../core/time';
import { type Task, type TaskUiStatus, toUiStatus } from '../../tasks';

export interface LatestTaskEntry {
  task: Task;
  status: TaskUiStatus;
  /** Nothing where the task has no due time or none that can be read. */
  due: Date | null;
  overdue: boolean;
}

/** The tasks that were not canceled as they stand at a moment; `zone` is the shift's, in which due times are written. */
export function latestTaskEntries(
  tasks: readonly Task[],
  zone: string | undefined,
  now: number,
): LatestTaskEntry[] {
  const entries = tasks.map((task) => {
    const status = toUiStatus(task);
    const due = parseZonedWallTime(task.end_time, zone);
    const isLate = task.isExpired || task.is_overdue || (due !== null && due.getTime() < now);
    return { task, status, due, overdue: status !== 'done' && isLate };
  });
  return entries.filter(({ status }) => status !== 'canceled');
}

const SHOWN = 3;

/** How many tasks are open, and the few to show: those opened last, then those created last. */
export function selectLatestTasks(entries: LatestTaskEntry[], recents: RecentItem[]) {
  const openedAt = new Map(recents.filter(({ kind }) => kind === 'task').map(({ id, at }) => [id, at]));
  const touchedAt = ({ task }: LatestTaskEntry) =>
    openedAt.get(String(task.id)) ?? (Date.parse(parseServerTimestamp(task.created_at) ?? '') || 0);
  const open = entries.filter(({ status }) => status !== 'done');
  const latest = open.toSorted((a, b) => touchedAt(b) - touchedAt(a)).slice(0, SHOWN);
  return { openCount: open.length, latest };
}

/** Nobody takes a day that is no farther away for one of another year. */
const NEAR_MS = 180 * 86_400_000;

/** The due day as the employee's system writes dates. */
export function dueText({ due, overdue }: LatestTaskEntry): string {
  if (!due) return overdue ? 'Overdue' : '—';
  return due.toLocaleDateString(undefined, {
    month: 'short',
    day: 'numeric',
    ...(Math.abs(due.getTime() - Date.now()) > NEAR_MS && yearUnlessThisYear(due)),
    timeZone: getActiveTimezone(),
  });
}
