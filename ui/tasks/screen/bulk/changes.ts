/** What can be done to all ticked tasks. The history of each tells it once the server has agreed. */
import type { ActivityPart } from '../../activity/log';
import { recordTaskActivity } from '../../activity/record';
import { type SharedChange, saveTogether, tellRefusals } from '../../data/board/bulk-changes';
import { moveStatuses } from '../../data/board/changes';
import { sendLabels } from '../../data/board/label-changes';
import { tellStatusAnswers } from '../../data/change-status';
import type { Task, TaskLabel } from '../../data/records';
import { type StatusAnswer, taskService } from '../../data/service';
import { editPermissionReason, type TaskUiStatus, taskDisplayId, toUiStatus } from '../../data/status';

/**
 * A task that has 9 labels takes one more; one that has 10 is passed over.
 */
const MOST_LABELS = 10;

/**
 * Tasks already in this status, or that may not be edited, are dropped before anything is sent.
 * The two callbacks gather answers and refusals during the move, so each kind is told once after
 * it rather than task by task. Only what `moveStatuses` returns goes into the history.
 */
export async function changeStatuses(tasks: readonly Task[], status: TaskUiStatus): Promise<void> {
  const others = tasks.filter((task) => toUiStatus(task) !== status && !editPermissionReason(task));
  const answers: StatusAnswer[] = [];
  const refusals: string[] = [];
  const moved = await moveStatuses(
    others,
    status,
    (task, reason) => refusals.push(`${taskDisplayId(task)}: ${reason}`),
    (answer) => answers.push(answer),
  );
  for (const { id } of moved) recordTaskActivity(id, [{ text: 'changed status to ' }, { status }]);
  tellStatusAnswers(answers);
  tellRefusals(refusals);
}

/**
 * The same parts are recorded for each task that `saveTogether` returns, so a task missing from
 * its result gets no entry.
 */
async function save(title: string, list: SharedChange[], parts: ActivityPart[]): Promise<void> {
  for (const { id } of await saveTogether(title, list)) recordTaskActivity(id, parts);
}

export const changePriorities = (tasks: readonly Task[], priority: string): Promise<void> =>
  save(
    'Priority changed',
    tasks
      .filter(({ task_priority }) => task_priority !== priority)
      .map((task) => ({
        task,
        // Wrapped in a function, so building the list sends nothing yet.
        send: () => taskService.updateTask(task.id, { task_priority: priority }),
        shown: { task_priority: priority },
      })),
    [{ text: 'set priority to ' }, { priority }],
  );

export const addLabel = (tasks: readonly Task[], label: TaskLabel): Promise<void> =>
  save(
    'Label added',
    tasks.flatMap((task) => {
      const labels = task.labels ?? [];
      // An empty array makes `flatMap` leave the task out: it is full, or has this label already.
      if (labels.length >= MOST_LABELS || labels.some(({ id }) => id === label.id)) return [];
      // A new array, so that `before` still holds the old labels.
      const after = [...labels, label];
      return { task, shown: { labels: after }, send: () => sendLabels(task.id, { before: labels, after }) };
    }),
    [{ text: 'added label ' }, { label }],
  );
