/** What the employee does to tasks. It shows at once, and is taken back where it is refused. */
import type { OptimisticChange } from '../../../core/data/optimistic-changes';
import { inThisWorkspace } from '../../../core/data/workspace';
import { withErrorToast } from '../../../core/request';
import { toast } from '../../../core/toast';
import { changeTaskStatus } from '../change-status';
import type { Task, TaskTimerNotice } from '../records';
import { type TaskChanges, taskService } from '../service';
import {
  editPermissionReason,
  type TaskUiStatus,
  toUiStatus,
  uiStatusToApiFields,
  uiStatusToStatusKey,
} from '../status';
import { createOnce, type TaskWriting } from './create-once';
import { refreshTasks } from './loading';
import { statusChanged, type TasksState, taskChanged, taskCreated, taskTaken } from './state';
import {
  applyChange,
  changeOptimistically,
  changeTogether,
  keepFresh,
  mergeResponse,
  tasksStore,
  trustServer,
} from './store';

/** For so long the server's lists may still show the status before. */
const STATUS_MS = 30_000;

type TellRefusal = Parameters<typeof withErrorToast>[0];
type TellAnswer = Parameters<typeof changeTaskStatus>[3];

/** The change that gives a task another status. What came of it is told here, unless `tell` does. */
function statusMove(
  task: Task,
  to: TaskUiStatus,
  tellRefusal: TellRefusal,
  tell?: TellAnswer,
): OptimisticChange<TasksState> {
  const from = toUiStatus(tasksStore.getState().tasks.get(task.id) ?? task);
  const apply = statusChanged(task.id, to);
  return {
    about: [task.id],
    apply,
    async send() {
      // Should this answer be lost, the lists of the server tell what has become of it.
      trustServer(`status ${task.id}`);
      await withErrorToast(tellRefusal, changeTaskStatus(task, from, to, tell));
      keepFresh(`status ${task.id}`, STATUS_MS, apply);
    },
  };
}

/** Canceled tasks are out of sight: anyone who has not meant it gives them their statuses back. */
function tellCanceled(tasks: readonly Task[]): void {
  const [first] = tasks;
  if (!first) return;
  const what = tasks.length > 1 ? `${tasks.length} tasks were` : `${first.identifier || first.title} was`;
  toast.undo('Task canceled', `${what} moved to Canceled for everyone.`, () => {
    for (const task of tasks) void moveTaskStatus(task, toUiStatus(task));
  });
}

/** Gives tasks that may be changed another status, all at once. Returns those whose change the server accepted. */
export async function moveStatuses(
  tasks: readonly Task[],
  to: TaskUiStatus,
  tellRefusal: (task: Task, reason: string) => void,
  tell: TellAnswer,
): Promise<Task[]> {
  const moves = tasks.map((task) => statusMove(task, to, (reason) => tellRefusal(task, reason), tell));
  const answers = await changeTogether(moves);
  const moved = tasks.filter((_, index) => answers[index]);
  if (to === 'canceled') tellCanceled(moved);
  return moved;
}

/** Gives a task another status. Returns whether the server accepted it. */
export async function moveTaskStatus(task: Task, to: TaskUiStatus): Promise<boolean> {
  const reason = editPermissionReason(task);
  if (reason) {
    toast.info("Can't change status", reason);
    return false;
  }
  const before = tasksStore.getState().tasks.get(task.id) ?? task;
  if (toUiStatus(before) === to) return true;
  const [isAccepted = false] = await changeTogether([statusMove(task, to, "Couldn't change status")]);
  if (isAccepted && to === 'canceled') tellCanceled([before]);
  return isAccepted;
}

/**
 * Saves some fields of a task: `shown` is what they look like until the server has answered with the task as it is then.
 * Returns whether the server accepted them.
 */
export const saveTaskFields = (id: number, changes: TaskChanges, shown: Partial<Task>): Promise<boolean> =>
  changeOptimistically(id, taskChanged(id, shown), async () => {
    const answer = await withErrorToast("Couldn't save", taskService.updateTask(id, changes));
    return taskChanged(id, { ...shown, ...answer });
  });

/** Has the employee's time on a task go on where it stood still, in place of that on another one. */
export async function continueTimer({ id, tracker }: Task): Promise<void> {
  const asked = taskService.changeTimer(id, 'resume', tracker?.tracker_id);
  const answer = await withErrorToast("Couldn't resume the timer", asked).catch(() => undefined);
  if (!answer) return;
  toast.success('Timer resumed', answer.message);
  refreshTasks();
}

/** Takes over what the server says of a single task, which is more than lists do. */
export async function loadTask(id: number | string): Promise<Task> {
  const request = taskService.getTask(id);
  await mergeResponse(request, taskTaken);
  return request;
}

function tellTimer({ action, message }: TaskTimerNotice = {}): void {
  if (!message || action === 'already_running') return;
  if (action === 'not_checked_in') toast.info('Timer not started', message);
  else toast.success('Timer started', message);
}

/**
 * Creates a task, which shows once the server has it, and answers its id. A refusal is the caller's. `form` tells the
 * task that is written there from others.
 */
export async function createTask(
  fields: TaskChanges & { title: string },
  status: TaskUiStatus = 'todo',
  form?: TaskWriting,
): Promise<number> {
  const made = createOnce({ ...fields, status: uiStatusToStatusKey[status] }, form);
  const { task, timer } = await inThisWorkspace(made);
  const created: Task = {
    created_at: new Date().toISOString(),
    can_edit: true,
    can_delete: true,
    can_manage_members: !task.is_personal,
    ...task,
    ...uiStatusToApiFields(status),
    is_assignee: true,
    is_creator: true,
    is_admin: true,
  };
  applyChange(taskCreated(created));
  const title = task.title ?? fields.title;
  toast.success('Task created', task.identifier ? `${task.identifier} · ${title}` : title);
  tellTimer(timer);
  refreshTasks();
  return task.id;
}
