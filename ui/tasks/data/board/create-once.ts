import { classifyApiError, isNetworkError } from '../../../core/request';
import { forgetOnWorkspaceChange } from '../../../core/workspace';
import { listOf, normalizeTask } from '../records';
import { type TaskChanges, taskService } from '../service';
import { tasksStore } from './store';

type NewTask = TaskChanges & { title: string; status?: string };

/** What was sent for a new task without an answer, and the tasks that were there before. */
let unanswered: { fields: NewTask; known: ReadonlySet<number> } | undefined;
forgetOnWorkspaceChange(() => {
  unanswered = undefined;
});

/** The task that the server made although its answer was lost, with what was changed since. */
async function findMade(fields: NewTask) {
  if (unanswered?.fields.title !== fields.title) return undefined;
  const { fields: sent, known } = unanswered;
  const { data } = await taskService.getTaskBoard({}, true);
  const task = [data?.todo, data?.in_progress, data?.done]
    .flatMap(listOf)
    .map(normalizeTask)
    .find(({ id, title }) => title === fields.title && !known.has(id));
  if (task && JSON.stringify(sent) !== JSON.stringify(fields)) await taskService.updateTask(task.id, fields);
  return task && { task, timer: undefined };
}

/** Creates a task once, also where the employee tries again because the first answer was lost. */
export async function createOnce(fields: NewTask) {
  const known = new Set(tasksStore.getState().tasks.keys());
  const made = await findMade(fields);
  try {
    const created = made ?? (await taskService.createTask(fields));
    unanswered = undefined;
    return created;
  } catch (error) {
    const isAgain = unanswered?.fields.title === fields.title;
    const isUnanswered = isNetworkError(error) || classifyApiError(error).code === 'TIMEOUT';
    if (isUnanswered) unanswered = { fields, known: (isAgain && unanswered?.known) || known };
    throw error;
  }
}
