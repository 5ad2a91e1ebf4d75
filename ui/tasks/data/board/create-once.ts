import { forgetOnWorkspaceChange } from '../../../core/data/workspace';
import { creatingOnce } from '../../../core/request';
import { projectService } from '../project-service';
import type { Task } from '../records';
import { type TaskChanges, taskService } from '../service';
import { tasksStore } from './store';

type NewTask = TaskChanges & { title: string; status?: string };
type Created = Awaited<ReturnType<typeof taskService.createTask>>;

/** Of a task that exists, what a form leaves open has to be named. */
const LEFT_OPEN: TaskChanges = {
  description: '',
  task_priority: null,
  start_time: null,
  end_time: null,
  project_id: null,
  label_ids: [],
};

/** A task as it was sent. Should the page end before the answer, the server may have it. */
export interface SentTask {
  fields: NewTask;
  /** The newest task before. Whatever is not newer is another one, however alike. */
  after: number;
}

const isMadeOf = ({ fields, after }: SentTask, { id, title }: Task): boolean =>
  title === fields.title && id > after;

/** Whether a task that was sent, and not answered, has turned up on the board. */
export const isTaskMade = (sent: SentTask): boolean =>
  [...tasksStore.getState().tasks.values()].some((task) => isMadeOf(sent, task));

/** What a form keeps of the task that is written there. */
export interface TaskWriting {
  sent?: SentTask;
  keep?(sent: SentTask): void;
}

/** For each form in which one is written. None of those up to `newest` has come of it. */
export function newTask(newest: number, { sent, keep }: TaskWriting = {}) {
  const after = sent?.after ?? newest;
  const steps = {
    create(fields: NewTask) {
      keep?.({ fields, after });
      return taskService.createTask(fields);
    },
    async find(fields: NewTask) {
      const { title, project_id } = fields;
      const board = await taskService.getTaskBoard(true);
      const isNew = (one: Task) => isMadeOf({ fields, after }, one);
      const own = Object.values(board).flatMap(({ tasks }) => tasks);
      // What was given to others alone stands in its project. There an older one of that title may not be known.
      const others = project_id
        ? (await projectService.getProjectTasks(project_id, { search: title, per_page: 100 })).tasks
        : [];
      const task = own.find(isNew) ?? others.find((one) => isNew(one) && one.is_creator);
      return task && { task };
    },
    async change({ task, timer }: Created, fields: NewTask, sent: NewTask) {
      const left = sent.member_ids?.filter((id) => !fields.member_ids?.includes(id)) ?? [];
      // Who has left already is refused. Where the connection is lost, the next request fails as well.
      await Promise.allSettled(left.map((id) => taskService.removeTaskMember(task.id, id)));
      const changed = await taskService.updateTask(task.id, { ...LEFT_OPEN, ...fields });
      return { task: { ...task, title: fields.title, ...changed }, timer };
    },
  };
  return creatingOnce<NewTask, Created>(steps, sent?.fields);
}

/** The task that is being created, or was not. */
let latest: { form?: TaskWriting; title: string; create: ReturnType<typeof newTask> } | undefined;
forgetOnWorkspaceChange(() => {
  latest = undefined;
});

/** It is the same task when it comes from the same form, whatever was changed there, or has the same title. */
export async function createOnce(fields: NewTask, form?: TaskWriting): Promise<Created> {
  const { title } = fields;
  const isAgain = (form && latest?.form === form) || latest?.title === title;
  const newest = Math.max(0, ...tasksStore.getState().tasks.keys());
  const now = isAgain && latest ? latest : { form, title, create: newTask(newest, form) };
  latest = now;
  const created = await now.create(fields);
  if (latest === now) latest = undefined;
  return created;
}
