import { toast } from '../../core/toast';
import type { Task, TaskTimerNotice } from './records';
import { taskService } from './service';
import { type TaskUiStatus, uiStatusToStatusKey } from './status';

function tellTimer({ action, message }: TaskTimerNotice = {}): void {
  if (!message || action === 'already_running') return;
  if (action === 'not_checked_in') toast.info('Status changed', message);
  else toast.success(action === 'resumed' ? 'Timer resumed' : 'Timer started', message);
}

/** Sends a new status and tells what it did to the timer. A refusal is the caller's. */
export async function changeTaskStatus(
  { id }: Pick<Task, 'id'>,
  from: TaskUiStatus,
  to: TaskUiStatus,
): Promise<TaskTimerNotice | undefined> {
  if (from === to) return undefined;
  const { data, warnings } = await taskService.setTaskStatus(id, uiStatusToStatusKey[to]);
  tellTimer(data?.timer);
  const [warning] = warnings ?? [];
  if (warnings?.length) {
    const text = typeof warning === 'string' ? warning : warning?.message;
    toast.warning('Reopened', text || 'This task is on a committed invoice.');
  }
  return data?.timer;
}
