/** The same change, made to several tasks at once. */

import { watchWorkspace } from '../../../core/data/workspace';
import { apiErrorText } from '../../../core/request';
import { toast } from '../../../core/toast';
import type { Task } from '../records';
import { taskDisplayId } from '../status';
import { refreshTasks } from './loading';
import { taskChanged } from './state';
import { changeTogether } from './store';

export interface SharedChange {
  task: Task;
  /** Returns what the server says of the task then. */
  send(): Promise<Partial<Task>>;
  /** What the fields look like until the server has answered. */
  shown: Partial<Task>;
}

/** Of the refusals so many are told. */
const TOLD = 3;

/** Says in one notice which tasks could not be changed, and why. */
export function tellRefusals(reasons: readonly string[]): void {
  if (reasons.length === 0) return;
  const more = reasons.length > TOLD ? ' …' : '';
  toast.error(`${reasons.length} couldn't be changed`, reasons.slice(0, TOLD).join(' · ') + more);
}

/** Shows all changes at once and takes back those that are refused. Returns the tasks that were changed. */
export async function saveTogether(title: string, list: readonly SharedChange[]): Promise<Task[]> {
  const hasWorkspaceChanged = watchWorkspace();
  const refusals = new Map<Task, string>();
  await changeTogether(
    list.map(({ task, shown, send }) => ({
      about: [task.id],
      apply: taskChanged(task.id, shown),
      async send() {
        try {
          return taskChanged(task.id, { ...shown, ...(await send()) });
        } catch (error) {
          refusals.set(task, `${taskDisplayId(task)}: ${apiErrorText(error, 'failed')}`);
          throw error;
        }
      },
    })),
  );
  if (hasWorkspaceChanged()) return [];
  const tasks = list.map(({ task }) => task);
  const changed = tasks.filter((task) => !refusals.has(task));
  if (changed.length > 0)
    toast.success(title, changed.length === 1 ? '1 task updated.' : `${changed.length} tasks updated.`);
  tellRefusals(tasks.flatMap((task) => refusals.get(task) ?? []));
  refreshTasks();
  return changed;
}
