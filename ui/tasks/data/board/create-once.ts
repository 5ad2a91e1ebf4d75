import { forgetOnWorkspaceChange } from '../../../core/data/workspace';
import { creatingOnce } from '../../../core/request';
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

function newTask() {
  const known = new Set(tasksStore.getState().tasks.keys());
  return creatingOnce<NewTask, Created>({
    create: taskService.createTask,
    async find({ title }) {
      const tasks = Object.values(await taskService.getTaskBoard(true)).flatMap((column) => column.tasks);
      const task = tasks.find((one) => one.title === title && !known.has(one.id));
      return task && { task };
    },
    async change({ task, timer }, fields, sent) {
      const left = sent.member_ids?.filter((id) => !fields.member_ids?.includes(id)) ?? [];
      // Who has left already is refused. Where the connection is lost, the next request fails as well.
      await Promise.allSettled(left.map((id) => taskService.removeTaskMember(task.id, id)));
      const changed = await taskService.updateTask(task.id, { ...LEFT_OPEN, ...fields });
      return { task: { ...task, title: fields.title, ...changed }, timer };
    },
  });
}

/** The task that is being created, or was not. */
let latest: { form?: object; title: string; create: ReturnType<typeof newTask> } | undefined;
forgetOnWorkspaceChange(() => {
  latest = undefined;
});

/** It is the same task when it comes from the same form, whatever was changed there, or has the same title. */
export async function createOnce(fields: NewTask, form?: object): Promise<Created> {
  const { title } = fields;
  const isAgain = (form && latest?.form === form) || latest?.title === title;
  const now = isAgain && latest ? latest : { form, title, create: newTask() };
  latest = now;
  const created = await now.create(fields);
  latest = undefined;
  return created;
}
