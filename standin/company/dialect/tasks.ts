/** How tasks and projects may be answered. */
import { each, eachIn, type Rules, renamed, type Said, without } from './rules';

/**
 * Kept apart because the forms that drop a task's `id` apply to these alone; in lists each task
 * keeps it.
 */
const ONE_TASK = ['GET /tasks/:id', 'POST /tasks/create', 'PUT /tasks/:id'];
const TASKS = ['GET /tasks/board', 'GET /projects/:id/tasks', ...ONE_TASK];

/**
 * No form below removes `assigned_members`, so each later rule still knows a task that earlier
 * ones have changed.
 */
const isTask = (record: Said) => 'assigned_members' in record;
/**
 * Tasks are left out because a task that carried `employee_id` would have it renamed to `id`, in
 * conflict with its own.
 */
const isMember = (record: Said) => 'employee_id' in record && !isTask(record);
/**
 * Tasks can have a `project_id` too, so this tells projects apart only in the list of projects,
 * where it is used.
 */
const isProject = (record: Said) => 'project_id' in record;

/**
 * Of the forms for a task's id, `task_id` only drops `id` and counts on a `task_id` already there,
 * while the text form writes it: 12 becomes '12'.
 */
export const tasks: Rules = {
  'members of a task': {
    in: [...TASKS, 'GET /tasks/:id/members', 'POST /tasks/:id/members', 'GET /tasks/assignable-members'],
    forms: eachIn(isMember, { id: (member) => renamed(member, { employee_id: 'id' }) }),
  },
  'chat of a task': {
    in: TASKS,
    forms: eachIn(isTask, {
      // A task without a chat keeps the null under the new name. In the nested forms below,
      // `task_chat` itself becomes null, and `tracker` is left as it was.
      tracker_chat_group_id: (task) => renamed(task, { chat_group_id: 'tracker_chat_group_id' }),
      'task_chat.group_id': ({ chat_group_id, ...task }) => ({
        ...task,
        task_chat: chat_group_id && { group_id: chat_group_id },
      }),
      'tracker.chat_group_id': ({ chat_group_id, tracker, ...task }) => ({
        ...task,
        tracker: chat_group_id ? { ...tracker, chat_group_id } : tracker,
      }),
      group_id: (task) => renamed(task, { chat_group_id: 'group_id' }),
    }),
  },
  'status of a task': {
    in: TASKS,
    forms: eachIn(isTask, { 'status alone': (task) => without(task, 'status_key') }),
  },
  'id of a task': {
    in: ONE_TASK,
    forms: {
      task_id: each(isTask, (task) => without(task, 'id')),
      'task_id as text': each(isTask, ({ id, ...task }) => ({ ...task, task_id: `${id}` })),
    },
  },
  'age of a task': {
    in: ['GET /tasks/board', 'GET /projects/:id/tasks'],
    forms: { 'without created_at': each(isTask, (task) => without(task, 'created_at')) },
  },

  'numbers of the board': {
    in: ['GET /tasks/board'],
    forms: {
      counts: each(
        (record) => 'has_more' in record,
        (pages) => without(pages, 'total'),
      ),
    },
  },
  'project of its tasks': {
    in: ['GET /projects/:id/tasks'],
    forms: {
      'said once': each(isTask, (task) => without(task, 'project_id', 'project_name', 'project_key')),
    },
  },
  'list of projects': {
    in: ['GET /get-projects'],
    forms: eachIn(isProject, {
      // With the plain form first, 'by turns' gives the second project `id` and `name`, the third
      // a textual `project_id`, and the fourth is plain again.
      id: (project) => renamed(project, { project_id: 'id', project_name: 'name' }),
      'project_id as text': (project) => ({ ...project, project_id: `${project.project_id}` }),
    }),
  },
};
