import { getCompanyEmployees } from '../../core/people';
import {
  activitiesIn,
  assignableIn,
  boardIn,
  changedTaskIn,
  columnKeyOf,
  createdLabelIn,
  createdTaskIn,
  membersIn,
  taskIn,
  taskLabelsIn,
  trashIn,
} from './forms';
import type { Task, TaskBoard, TaskColumn, TaskTimerNotice } from './records';
import { request } from './request';
import type { TaskUiStatus } from './status';
import { toApiDateTime } from './times';

/** What is left out stays as it is; null takes a value away. */
export interface TaskChanges {
  title?: string;
  description?: string;
  task_priority?: string | null;
  start_time?: string | null;
  end_time?: string | null;
  /** Null makes the task personal. */
  project_id?: number | null;
  /** Those who join the task. */
  member_ids?: number[];
  /** All its labels. */
  label_ids?: number[];
}

interface Answer<Data> {
  message?: string;
  data?: Data;
}

export interface StatusAnswer extends Answer<{ timer?: TaskTimerNotice }> {
  warnings?: (string | { message?: string })[];
}

const TASKS = '/employee/tasks';
const pathOf = (task: number | string) => `${TASKS}/${encodeURIComponent(task)}`;

/** With the times as the API writes them. */
function bodyOf<Changes extends TaskChanges>(changes: Changes): Changes {
  const { start_time, end_time } = changes;
  return {
    ...changes,
    ...(start_time && { start_time: toApiDateTime(start_time) }),
    ...(end_time && { end_time: toApiDateTime(end_time) }),
  };
}

/** Tasks of a column that are requested at once. */
const PAGE = 100;

/** The employee API's tasks. What it answers is read in `forms.ts`. */
export const taskService = {
  getCompanyEmployees,

  /** The employee's own tasks: the beginning of every column. `isQuiet`: nobody waits for it, so that nobody is told of a failure. */
  getTaskBoard: (isQuiet = false): Promise<TaskBoard> =>
    request(`${TASKS}/board`, { isQuiet, notice: 'Failed to load task board', read: boardIn }),

  /** All tasks of a column. */
  async getColumn(status: TaskUiStatus): Promise<Task[]> {
    const tasks = new Map<number, Task>();
    for (let page = 1; ; page++) {
      const query = { status: columnKeyOf(status), page, per_page: PAGE };
      // Nobody has asked for these pages, and would miss them: what may pass by itself is tried again.
      const patient = { service: 'Tasks', _noToast: true };
      const column = (await request(`${TASKS}/board`, { query, read: boardIn, ...patient }))[status];
      const known = tasks.size;
      for (const task of column?.tasks ?? []) tasks.set(task.id, task);
      if (!column?.hasMore || tasks.size === known) return [...tasks.values()];
    }
  },

  /** All of the employee's own tasks, as far as the server lists them. */
  async getOwnTasks(): Promise<Task[]> {
    const board = Object.entries(await taskService.getTaskBoard()) as [TaskUiStatus, TaskColumn][];
    const columns = board.map(([status, { tasks, hasMore }]) =>
      hasMore ? taskService.getColumn(status) : tasks,
    );
    return (await Promise.all(columns)).flat();
  },

  /** Takes an id or an identifier. */
  getTask: (task: number | string): Promise<Task> => request(pathOf(task), { read: taskIn }),

  createTask: ({ project_id, ...fields }: TaskChanges & { title: string; status?: string }) =>
    request(`${TASKS}/create`, {
      method: 'POST',
      body: { ...bodyOf(fields), ...(project_id && { project_id }) },
      refusal: 'Failed to create task',
      read: createdTaskIn,
    }),

  /** Returns what the server says of the task, which may be less than all of it. */
  updateTask: (task: number, changes: TaskChanges): Promise<Partial<Task>> =>
    request(pathOf(task), {
      method: 'PUT',
      body: bodyOf(changes),
      refusal: 'Failed to update task',
      read: changedTaskIn(task),
    }),

  setTaskStatus: (task: number, status: string) =>
    request<StatusAnswer>(`${pathOf(task)}/status`, { method: 'POST', body: { status } }),

  /** Starts, stops or ends the employee's timer on a task; without a `tracker_id` there is none yet. */
  changeTimer: (
    task_id: number,
    action: 'start' | 'break' | 'resume' | 'completed',
    tracker_id: number | undefined,
  ) =>
    request<Answer<Task['tracker']>>('/employee/project-task-action', {
      method: 'POST',
      body: { task_id, action, tracker_id },
    }),

  /** It goes to the trash. */
  deleteTask: (task: number) => request(pathOf(task), { method: 'DELETE' }),

  getTaskActivity: (task: number | string, limit = 100) =>
    request(`${pathOf(task)}/activity`, { query: { limit }, read: activitiesIn }),

  getTaskMembers: (task: number) => request(`${pathOf(task)}/members`, { read: membersIn }),

  addTaskMember: (task: number, employee_id: number) =>
    request(`${pathOf(task)}/members`, { method: 'POST', body: { employee_id } }),

  removeTaskMember: (task: number, employee: number) =>
    request(`${pathOf(task)}/members/${employee}`, {
      method: 'DELETE',
      refusal: 'Failed to remove member',
    }),

  getAssignableMembers: (project_id?: number) =>
    request(`${TASKS}/assignable-members`, { query: { project_id }, read: assignableIn }),

  getTrash: () => request(`${TASKS}/trash`, { read: trashIn }),

  restoreTrashedTask: (entry: number) =>
    request<Answer<{ task_id?: number; skipped_items?: number }>>(`${TASKS}/trash/${entry}/restore`, {
      method: 'POST',
    }),

  getTaskLabels: () => request('/employee/task-labels', { read: taskLabelsIn }),

  createTaskLabel: (name: string, color: string) =>
    request('/employee/task-labels', { method: 'POST', body: { name, color }, read: createdLabelIn }),
};
