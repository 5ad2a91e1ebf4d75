import { getCompanyEmployees } from '../../core/people';
import {
  type AssignableMembers,
  listOf,
  normalizeTask,
  type Task,
  type TaskActivityEntry,
  type TaskBoardResponse,
  type TaskLabel,
  type TaskMembers,
  type TaskTimerNotice,
  type TrashedTask,
} from './records';
import { request } from './request';
import { toApiDateTime } from './times';

interface BoardFilter {
  /** A column's key, for more of that column only. */
  status?: string;
  page?: number;
  per_page?: number;
}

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

type TaskAnswer = Partial<Task> & { timer?: TaskTimerNotice };

export interface StatusAnswer extends Answer<{ timer?: TaskTimerNotice }> {
  warnings?: (string | { message?: string })[];
}

export interface LabelPaletteRow {
  key: string;
  name: string;
  hex: string;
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

/** The employee API's tasks. */
export const taskService = {
  getCompanyEmployees,

  /** `isQuiet`: nobody waits for it, so that nobody is told of a failure. */
  getTaskBoard: (filter: BoardFilter = {}, isQuiet = false): Promise<TaskBoardResponse> =>
    request(`${TASKS}/board`, {
      query: { ...filter },
      notice: isQuiet ? undefined : 'Failed to load task board',
    }),

  /** Takes an id or an identifier. */
  async getTask(task: number | string): Promise<Task> {
    return normalizeTask((await request<Answer<Task>>(pathOf(task))).data);
  },

  async createTask(fields: TaskChanges & { title: string; status?: string }) {
    const { project_id, ...others } = bodyOf(fields);
    const { data } = await request<Answer<TaskAnswer>>(`${TASKS}/create`, {
      method: 'POST',
      body: { ...others, ...(project_id && { project_id }) },
      refusal: 'Failed to create task',
    });
    const { timer, ...task } = data ?? {};
    return { task: normalizeTask(task), timer };
  },

  /** Returns what the server says of the task, which may be less than all of it. */
  async updateTask(task: number, changes: TaskChanges): Promise<Partial<Task>> {
    const { data } = await request<Answer<Task>>(pathOf(task), {
      method: 'PUT',
      body: bodyOf(changes),
      refusal: 'Failed to update task',
    });
    return data ? normalizeTask({ ...data, id: task }) : {};
  },

  setTaskStatus: (task: number, status: string) =>
    request<StatusAnswer>(`${pathOf(task)}/status`, { method: 'POST', body: { status } }),

  /** It goes to the trash. */
  deleteTask: (task: number) => request(pathOf(task), { method: 'DELETE' }),

  async getTaskActivity(task: number | string, limit = 100): Promise<TaskActivityEntry[]> {
    type Activity = Answer<{ activities?: TaskActivityEntry[] }>;
    const { data } = await request<Activity>(`${pathOf(task)}/activity`, { query: { limit } });
    return listOf(data?.activities);
  },

  async getTaskMembers(task: number): Promise<TaskMembers> {
    return (await request<Answer<TaskMembers>>(`${pathOf(task)}/members`)).data ?? {};
  },

  addTaskMember: (task: number, employee_id: number) =>
    request(`${pathOf(task)}/members`, { method: 'POST', body: { employee_id } }),

  removeTaskMember: (task: number, employee: number) =>
    request(`${pathOf(task)}/members/${employee}`, {
      method: 'DELETE',
      refusal: 'Failed to remove member',
    }),

  async getAssignableMembers(project_id?: number): Promise<AssignableMembers> {
    type Assignable = Answer<AssignableMembers>;
    return (await request<Assignable>(`${TASKS}/assignable-members`, { query: { project_id } })).data ?? {};
  },

  async getTrash(): Promise<{ retention_days: number; tasks: TrashedTask[] }> {
    type Trash = Answer<{ retention_days?: number; tasks?: TrashedTask[] }>;
    const { data } = await request<Trash>(`${TASKS}/trash`);
    return { retention_days: data?.retention_days ?? 30, tasks: listOf(data?.tasks) };
  },

  restoreTrashedTask: (entry: number) =>
    request<Answer<{ task_id?: number; skipped_items?: number }>>(`${TASKS}/trash/${entry}/restore`, {
      method: 'POST',
    }),

  async getTaskLabels(): Promise<{ labels: TaskLabel[]; palette: LabelPaletteRow[] }> {
    type Labels = Answer<{ labels?: TaskLabel[]; palette?: LabelPaletteRow[] }>;
    const { data } = await request<Labels>('/employee/task-labels');
    return { labels: listOf(data?.labels), palette: listOf(data?.palette) };
  },

  async createTaskLabel(name: string, color: string): Promise<Partial<TaskLabel>> {
    type Created = Answer<Partial<TaskLabel> & { label?: Partial<TaskLabel> }>;
    const { data } = await request<Created>('/employee/task-labels', {
      method: 'POST',
      body: { name, color },
    });
    return data?.label ?? data ?? {};
  },
};
