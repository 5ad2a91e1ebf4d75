/** Brings the tasks from the server, and keeps them up to date while somebody looks. */
import { coalesce } from '../../../core/data/coalesce';
import { invalidate as invalidateAnswers } from '../../../core/data/queries';
import { forgetOnWorkspaceChange, watchWorkspace } from '../../../core/data/workspace';
import { listen } from '../../../core/events';
import { getSessionEmployee } from '../../../core/session';
import { afterTyping } from '../../../core/window/after-typing';
import { onReturn } from '../../../core/window/returns';
import { activityOf, TASK_NEWS, taskIdOf } from '../../events';
import { projectService } from '../project-service';
import type { Task } from '../records';
import { taskService } from '../service';
import type { TaskUiStatus } from '../status';
import {
  boardTaken,
  type ColumnRest,
  columnRest,
  columnTaken,
  type ProjectQuestion,
  projectTaken,
  taskGone,
  timersStopped,
} from './state';
import { applyChange, mergeResponse, tasksStore, trustServer } from './store';

/** Tasks of a project that are requested at once. */
const PAGE = 100;
/** Pages of a project, of so many tasks. */
const MOST_PAGES = 5;
/** For so long the tasks are good enough when nothing is heard of a change. */
const GOOD_MS = 30 * 60_000;
const REFRESH_MS = 10 * 60_000;

/** What remembers that a project's tasks are here; its id follows. */
export const PROJECT_TASKS = ['project tasks'] as const;

let loadedAt = Number.NEGATIVE_INFINITY;
let viewers = 0;
const invalidate = () => {
  loadedAt = Number.NEGATIVE_INFINITY;
};
forgetOnWorkspaceChange(invalidate);

/** Loads what the beginning of a column lacks, or what failed. */
export async function loadRestOf(column: TaskUiStatus): Promise<void> {
  applyChange(columnRest(column, 'loading'));
  const hasWorkspaceChanged = watchWorkspace();
  try {
    await mergeResponse(taskService.getColumn(column), (tasks) => columnTaken(column, tasks));
  } catch {
    if (!hasWorkspaceChanged()) applyChange(columnRest(column, 'failed'));
  }
}

/**
 * Loads the own tasks: the beginning of every column, which shows at once, then the rest, for only over all of them are
 * order, counts and search true. A failure leaves what is there; without anything the state tells of it.
 */
export async function loadBoard(): Promise<void> {
  applyChange((now) => (now.board === 'loaded' ? now : { ...now, board: 'loading' }));
  const hasWorkspaceChanged = watchWorkspace();
  const askedAt = Date.now();
  // An event that comes meanwhile makes the answer out of date again.
  loadedAt = askedAt;
  try {
    await mergeResponse(taskService.getTaskBoard(viewers === 0), boardTaken);
  } catch {
    if (hasWorkspaceChanged()) return;
    if (loadedAt === askedAt) invalidate();
    applyChange((now) => (now.board === 'loading' ? { ...now, board: 'failed' } : now));
    return;
  }
  await loadRest();
}

/** Loads all columns that are not here as a whole. */
export async function loadRest(): Promise<void> {
  const columns = Object.entries(tasksStore.getState().columns) as [TaskUiStatus, ColumnRest][];
  const open = columns.filter(([, { rest }]) => rest === 'waiting' || rest === 'failed');
  await Promise.all(open.map(([column]) => loadRestOf(column)));
}

const refresh = coalesce(loadBoard);

/** Has the own tasks loaded again, once for all calls that come together. */
export const refreshBoard = (): void => void refresh();

async function readProject({
  project,
  ...filter
}: ProjectQuestion): Promise<{ tasks: Task[]; total: number }> {
  const tasks: Task[] = [];
  for (let page = 1; ; page++) {
    const answer = await projectService.getProjectTasks(project, { ...filter, page, per_page: PAGE });
    tasks.push(...answer.tasks);
    if (page >= Math.min(answer.lastPage, MOST_PAGES)) return { tasks, total: answer.total ?? tasks.length };
  }
}

/** Loads tasks of a project. The server's refusal is the caller's. */
export const loadProjectTasks = (question: ProjectQuestion): Promise<void> =>
  mergeResponse(readProject(question), ({ tasks, total }) => projectTaken(question, tasks, total));

function loadIfOld(): void {
  const { board } = tasksStore.getState();
  const isGood = board === 'loaded' && Date.now() - loadedAt < GOOD_MS;
  if (!isGood && board !== 'loading') void loadBoard();
}

/**
 * To be called by the code that shows the own tasks: loads them where they are missing or old, again after each event, and now
 * and then in case one was missed.
 */
export function openBoard(): () => void {
  viewers++;
  loadIfOld();
  const timer = setInterval(refreshTasks, REFRESH_MS);
  const endWatch = onReturn(loadIfOld);
  return () => {
    viewers--;
    clearInterval(timer);
    endWatch();
  };
}

/** Has every view that shows tasks load them again, once for all calls that come together. */
export function refreshTasks(): void {
  invalidate();
  if (viewers > 0) void refresh();
  invalidateAnswers(...PROJECT_TASKS);
}

for (const event of TASK_NEWS) listen(event, refreshTasks);

listen('pusher:task_deleted', (event) => afterTyping(() => applyChange(taskGone(taskIdOf(event)))));

listen('attendance:changed', ({ isWorking }) => {
  if (!isWorking) applyChange(timersStopped);
  refreshTasks();
});

listen('pusher:resumed', () => {
  invalidate();
  // What is unread about the tasks shows wherever the employee is.
  if (viewers > 0 || tasksStore.getState().board !== 'waiting') void refresh();
});

const TOLD_BY_ACTIVITY =
  /^task_((un)?assigned|edited|updated|deleted|member_(added|removed))$|^group_(deleted|member_(added|removed))$/;

listen('pusher:new_activity', (event) => {
  const { type } = activityOf(event);
  if (TOLD_BY_ACTIVITY.test(type)) refreshTasks();
  // What is said about a new task is told by its name, whichever screen is open.
  if (type === 'task_assigned' && tasksStore.getState().board === 'loaded') void refresh();
});

/** Once somebody else has changed a task, its status is what the server says. */
listen('pusher:task_updated', (event) => {
  const by = event?.updated_by?.id;
  if (by && String(by) !== String(getSessionEmployee()?.id)) trustServer(`status ${taskIdOf(event)}`);
});
