/** What a window knows of tasks, and what can happen to it: one record of each task, for every list that shows it. */
import type { Task, TaskBoard, TaskColumn } from '../records';
import { type TaskUiStatus, toUiStatus, uiStatusToApiFields } from '../status';

/** The columns of the employee's own tasks. */
export const COLUMNS = ['todo', 'inProgress', 'done'] as const;
export type Column = (typeof COLUMNS)[number];
/** Behind them stand the canceled ones, which only a search brings up. */
const STATUSES = [...COLUMNS, 'canceled'] as const satisfies TaskUiStatus[];

export interface ColumnRest {
  /** What the server holds beyond what is here. */
  rest: 'waiting' | 'loading' | 'failed' | 'none';
  /** Tasks in the column, those included that are not here. */
  total: number;
}

/** Which tasks of a project are asked for. */
export interface ProjectQuestion {
  project: number;
  /** "me", "others" or "unassigned". */
  assignee?: string;
  search?: string;
}

export interface ProjectTasks extends ProjectQuestion {
  ids: readonly number[];
  total: number;
}

export interface TasksState {
  tasks: ReadonlyMap<number, Task>;
  /** The employee's own tasks as far as they are loaded, in the server's order. */
  mine: readonly number[];
  columns: Record<TaskUiStatus, ColumnRest>;
  /** Whether the own tasks are here; once they are, a failed request changes nothing. */
  board: 'waiting' | 'loading' | 'failed' | 'loaded';
  /** The tasks of projects, by what was asked for. */
  projects: ReadonlyMap<string, ProjectTasks>;
}

export type Change = (state: TasksState) => TasksState;

const EMPTY: ColumnRest = { rest: 'none', total: 0 };

export const NO_TASKS: TasksState = {
  tasks: new Map(),
  mine: [],
  columns: { todo: EMPTY, inProgress: EMPTY, done: EMPTY, canceled: EMPTY },
  board: 'waiting',
  projects: new Map(),
};

/** The columns of each state, which many ask for. */
const columnsOf = new WeakMap<TasksState, Record<TaskUiStatus, Task[]>>();

/** The tasks of a column, as far as they are loaded. */
export function tasksIn(state: TasksState, column: TaskUiStatus): readonly Task[] {
  let columns = columnsOf.get(state);
  if (!columns) {
    columns = { todo: [], inProgress: [], done: [], canceled: [] };
    for (const id of state.mine) {
      const task = state.tasks.get(id);
      if (task) columns[toUiStatus(task)].push(task);
    }
    columnsOf.set(state, columns);
  }
  return columns[column];
}

const keyOf = ({ project, assignee = '', search = '' }: ProjectQuestion) =>
  `${project} ${assignee} ${search}`;

export const listOfProject = (
  { projects }: TasksState,
  question: ProjectQuestion,
): ProjectTasks | undefined => projects.get(keyOf(question));

export const tasksOfProject = (state: TasksState, question: ProjectQuestion): Task[] =>
  (listOfProject(state, question)?.ids ?? []).flatMap((id) => state.tasks.get(id) ?? []);

/** Unread messages in the chats of the own tasks. */
export const unreadTotal = (state: TasksState): number =>
  COLUMNS.flatMap((column) => tasksIn(state, column)).reduce(
    (sum, { unread_chat_count = 0 }) => sum + unread_chat_count,
    0,
  );

const isSame = (one: unknown, other: unknown): boolean =>
  one === other || (typeof one === 'object' && JSON.stringify(one) === JSON.stringify(other));

/**
 * A record of a list may say less than what is known; what it does not speak of stays. One that says nothing new stays the
 * same object, so that nobody draws it again.
 */
function withTasks(known: TasksState['tasks'], fresh: readonly Task[]): TasksState['tasks'] {
  const tasks = new Map(known);
  for (const task of fresh) {
    const before = tasks.get(task.id);
    const isNews =
      !before || Object.entries(task).some(([name, value]) => !isSame(value, before[name as keyof Task]));
    if (isNews) tasks.set(task.id, { ...before, ...task });
  }
  return tasks;
}

const merged = (...lists: readonly (readonly number[])[]): number[] => [...new Set(lists.flat())];

/** A column as the server has it takes the place of what was known of it; where more follows, that stays meanwhile. */
function withColumn(
  state: TasksState,
  status: TaskUiStatus,
  { tasks, total, hasMore }: TaskColumn,
): TasksState {
  const ids = tasks.map(({ id }) => id);
  const known = tasksIn(state, status).map(({ id }) => id);
  const here = new Set([...ids, ...known]);
  const others = state.mine.filter((id) => !here.has(id));
  return {
    ...state,
    tasks: withTasks(state.tasks, tasks),
    mine: merged(others, ids, hasMore ? known : []),
    columns: { ...state.columns, [status]: { rest: hasMore ? 'waiting' : 'none', total } },
  };
}

/** The beginning of every column has come. */
export const boardTaken =
  (answer: TaskBoard): Change =>
  (state) =>
    STATUSES.reduce<TasksState>(
      (now, status) => (answer[status] ? withColumn(now, status, answer[status]) : now),
      { ...state, board: 'loaded' },
    );

/** All of one column has come. */
export const columnTaken =
  (status: TaskUiStatus, tasks: Task[]): Change =>
  (state) =>
    withColumn(state, status, { tasks, total: tasks.length, hasMore: false });

export const columnRest =
  (column: TaskUiStatus, rest: ColumnRest['rest']): Change =>
  (state) => ({ ...state, columns: { ...state.columns, [column]: { ...state.columns[column], rest } } });

export const projectTaken =
  (question: ProjectQuestion, tasks: readonly Task[], total: number): Change =>
  (state) => {
    const ids = merged(tasks.map(({ id }) => id));
    return {
      ...state,
      tasks: withTasks(state.tasks, tasks),
      projects: new Map(state.projects).set(keyOf(question), { ...question, ids, total }),
    };
  };

/** The server has said more of a task than its lists do. */
export const taskTaken =
  (task: Task): Change =>
  (state) => ({ ...state, tasks: withTasks(state.tasks, [task]) });

/** Changes the fields of a task that is known. */
export const taskChanged =
  (id: number, fields: Partial<Task>): Change =>
  (state) => {
    const task = state.tasks.get(id);
    if (!task) return state;
    return { ...state, tasks: new Map(state.tasks).set(id, { ...task, ...fields, id }) };
  };

function withTotal(columns: TasksState['columns'], status: TaskUiStatus, step: 1 | -1) {
  const { rest, total } = columns[status];
  return { ...columns, [status]: { rest, total: Math.max(0, total + step) } };
}

/** A task goes to the top of another column. */
export const statusChanged =
  (id: number, to: TaskUiStatus): Change =>
  (state) => {
    const from = toUiStatus(state.tasks.get(id));
    if (!state.tasks.has(id) || from === to) return state;
    const changed = taskChanged(id, uiStatusToApiFields(to))(state);
    if (!state.mine.includes(id)) return changed;
    return {
      ...changed,
      mine: merged([id], state.mine),
      columns: withTotal(withTotal(state.columns, from, -1), to, 1),
    };
  };

const withLists = (projects: TasksState['projects'], change: (list: ProjectTasks) => ProjectTasks) =>
  new Map([...projects].map(([key, list]) => [key, change(list)]));

/** The employee has made a task. */
export const taskCreated =
  (task: Task): Change =>
  (state) => {
    const status = toUiStatus(task);
    const isNew = !state.mine.includes(task.id);
    const projects = withLists(state.projects, (list) =>
      list.project === task.project_id && !list.ids.includes(task.id)
        ? { ...list, ids: [task.id, ...list.ids], total: list.total + 1 }
        : list,
    );
    return {
      ...state,
      tasks: withTasks(state.tasks, [task]),
      mine: merged([task.id], state.mine),
      columns: isNew ? withTotal(state.columns, status, 1) : state.columns,
      projects,
    };
  };

/** A task was deleted, or the employee no longer sees it. */
export const taskGone =
  (id: number): Change =>
  (state) => {
    if (!state.tasks.has(id)) return state;
    const tasks = new Map(state.tasks);
    tasks.delete(id);
    const isMine = state.mine.includes(id);
    const status = toUiStatus(state.tasks.get(id));
    return {
      ...state,
      tasks,
      mine: state.mine.filter((other) => other !== id),
      columns: isMine ? withTotal(state.columns, status, -1) : state.columns,
      projects: withLists(state.projects, (list) =>
        list.ids.includes(id)
          ? { ...list, ids: list.ids.filter((other) => other !== id), total: list.total - 1 }
          : list,
      ),
    };
  };

/** At least so many messages of a task's chat are unread: an answer that counts them already stays as it is. */
export const unreadAtLeast =
  (id: number, count: number): Change =>
  (state) => {
    const known = state.tasks.get(id)?.unread_chat_count ?? 0;
    return known >= count ? state : taskChanged(id, { unread_chat_count: count })(state);
  };

/** Anyone who leaves their work, or takes a break, works on nothing. */
export const timersStopped: Change = (state) =>
  [...state.tasks.values()]
    .filter(({ tracker }) => tracker?.is_running)
    .reduce(
      (now, { id, tracker }) =>
        taskChanged(id, { tracker: { ...tracker, is_running: false, is_paused: true } })(now),
      state,
    );
