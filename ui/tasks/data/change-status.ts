import { toast } from '../../core/toast';
import type { Task, TaskTimerNotice } from './records';
import { type StatusAnswer, taskService } from './service';
import { type TaskUiStatus, uiStatusToStatusKey } from './status';

function tellTimer({ action, message }: TaskTimerNotice = {}): void {
  if (!message || action === 'already_running') return;
  if (action === 'not_checked_in') toast.info('Status changed', message);
  else toast.success(action === 'resumed' ? 'Timer resumed' : 'Timer started', message);
}

function warningOf({ warnings }: StatusAnswer): string[] {
  const [first] = warnings ?? [];
  if (!warnings?.length) return [];
  return [(typeof first === 'string' ? first : first?.message) || 'This task is on a committed invoice.'];
}

/** Tells what came of statuses that were changed together. There is one timer, of which the last answer knows best. */
export function tellStatusAnswers(answers: readonly StatusAnswer[]): void {
  tellTimer(answers.findLast(({ data }) => data?.timer)?.data?.timer);
  const warnings = new Set(answers.flatMap(warningOf));
  if (warnings.size > 0) toast.warning('Reopened', [...warnings].join(' · '));
}

/** Sends a new status and tells what came of it, unless `tell` does. A refusal is the caller's. */
export async function changeTaskStatus(
  { id }: Pick<Task, 'id'>,
  from: TaskUiStatus,
  to: TaskUiStatus,
  tell = (answer: StatusAnswer): unknown => tellStatusAnswers([answer]),
): Promise<TaskTimerNotice | undefined> {
  if (from === to) return undefined;
  const answer = await taskService.setTaskStatus(id, uiStatusToStatusKey[to]);
  tell(answer);
  return answer.data?.timer;
}
