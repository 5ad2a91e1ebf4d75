import { classifyApiError, isNetworkError } from '../../../core/request';
import { forgetOnWorkspaceChange } from '../../../core/workspace';
import { listOf, normalizeTask, type Task } from '../records';
import { type TaskChanges, taskService } from '../service';
import { tasksStore } from './store';

type NewTask = TaskChanges & { title: string; status?: string };

/** A new task of which no answer came. */
interface Unanswered {
  fields: NewTask;
  /** Where it was written. */
  form: object | undefined;
  /** The tasks that were there before. */
  known: ReadonlySet<number>;
  /** What the server made of it, once that is known. */
  made?: Task;
}

let unanswered: Unanswered | undefined;
forgetOnWorkspaceChange(() => {
  unanswered = undefined;
});

/** Of a task that exists, what a form leaves open has to be named. */
const LEFT_OPEN: TaskChanges = {
  description: '',
  task_priority: null,
  start_time: null,
  end_time: null,
  project_id: null,
  label_ids: [],
};

/** The task that the server made although its answer was lost, with what was changed since. */
async function findMade(sent: Unanswered, fields: NewTask): Promise<Task | undefined> {
  if (!sent.made) {
    const { data } = await taskService.getTaskBoard({}, true);
    sent.made = [data?.todo, data?.in_progress, data?.done]
      .flatMap(listOf)
      .map(normalizeTask)
      .find(({ id, title }) => title === sent.fields.title && !sent.known.has(id));
  }
  const { made } = sent;
  if (!made || JSON.stringify(sent.fields) === JSON.stringify(fields)) return made;
  const left = sent.fields.member_ids?.filter((id) => !fields.member_ids?.includes(id)) ?? [];
  // Who has left already is refused. Where the connection is lost, the next request fails as well.
  await Promise.allSettled(left.map((id) => taskService.removeTaskMember(made.id, id)));
  const changed = await taskService.updateTask(made.id, { ...LEFT_OPEN, ...fields });
  return { ...made, title: fields.title, ...changed };
}

/**
 * Creates a task once, also where the employee tries again because the first answer was lost: from the same form, whatever
 * was changed there, or under the same title.
 */
export async function createOnce(fields: NewTask, form?: object) {
  const isAgain = (form && unanswered?.form === form) || unanswered?.fields.title === fields.title;
  const earlier = isAgain ? unanswered : undefined;
  const known = earlier?.known ?? new Set(tasksStore.getState().tasks.keys());
  const task = earlier && (await findMade(earlier, fields));
  try {
    const created = task ? { task, timer: undefined } : await taskService.createTask(fields);
    unanswered = undefined;
    return created;
  } catch (error) {
    if (isNetworkError(error) || classifyApiError(error).code === 'TIMEOUT')
      unanswered = { fields, form, known };
    throw error;
  }
}
