/*
 * Moves a task to the trash, closes its page and offers an undo, which looks the task up in the
 * trash and restores it. The server comes first: after a failed deletion the page and the store
 * stay untouched.
 */
import { attempt } from '../../core/request';
import { toast } from '../../core/toast';
import { refreshTasks } from '../data/board/loading';
import { taskGone } from '../data/board/state';
import { applyChange } from '../data/board/store';
import type { Task } from '../data/records';
import { taskService } from '../data/service';
import { taskDisplayId } from '../data/status';

async function restore(id: number): Promise<void> {
  // Entries of the trash have ids of their own: they are found by `task_id` but restored by `id`.
  // The latest `deleted_at` is sorted to the front.
  const { tasks } = await taskService.getTrash();
  // It may have been deleted before.
  const [latest] = tasks
    .filter(({ task_id }) => task_id === id)
    .sort((one, other) => (other.deleted_at ?? '').localeCompare(one.deleted_at ?? ''));
  // Thrown so that the `attempt` around the undo reports a failure instead of a restored task.
  if (!latest) throw new Error("It's no longer in the trash.");
  const { message } = await taskService.restoreTrashedTask(latest.id);
  toast.success('Task restored', message ?? "It's back where it was.");
  refreshTasks();
}

/** Moves a task to the trash and offers to take that back. `leave` closes its page. */
export async function deleteTask(task: Task, leave: () => void): Promise<void> {
  if (!(await attempt("Couldn't delete", taskService.deleteTask(task.id), 'Please try again.'))) return;
  leave();
  // Comes after `leave`, so the page is told to close before its task goes from the store.
  applyChange(taskGone(task.id));
  toast.undo('Task deleted', `${taskDisplayId(task)} moved to the trash for 30 days.`, () =>
    attempt("Couldn't restore", restore(task.id), 'Try again from the trash.'),
  );
}
