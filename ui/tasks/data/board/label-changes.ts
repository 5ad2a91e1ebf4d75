/** Labels are often changed several at a time: what comes together is one request. */
import { forgetOnWorkspaceChange } from '../../../core/data/workspace';
import { withErrorToast } from '../../../core/request';
import type { Task, TaskLabel } from '../records';
import { taskService } from '../service';
import { type Change, taskChanged } from './state';
import { applyChange, changeOptimistically } from './store';

const PAUSE = 800;

interface Batch {
  labels: readonly TaskLabel[];
  /** Sends it after a pause; called again, after another one. */
  wait(): void;
  send(): void;
}

const without = (labels: readonly TaskLabel[], others: readonly TaskLabel[]): TaskLabel[] =>
  labels.filter(({ id }) => !others.some((other) => other.id === id));

/** What the employee has added to a task, until it is looked after. */
const added = new Map<number, readonly TaskLabel[]>();
forgetOnWorkspaceChange(() => added.clear());

const unchanged: Change = (state) => state;

async function put(task: number, labels: TaskLabel[]): Promise<Partial<Task>> {
  const answer = await taskService.updateTask(task, { label_ids: labels.map(({ id }) => id) });
  return { ...answer, labels };
}

/** Sends those once more that the server has not, unless the employee has changed the labels since. */
async function sendMissing(task: number, own: readonly TaskLabel[]): Promise<Change> {
  if (added.get(task) !== own) return unchanged;
  added.delete(task);
  const { labels: present = [] } = await taskService.getTask(task);
  const missing = without(own, present);
  if (missing.length === 0) return unchanged;
  return taskChanged(task, await withErrorToast("Couldn't save labels", put(task, [...present, ...missing])));
}

/**
 * The server takes all labels of a task at once. Those that colleagues have changed meanwhile stay as they are there. A
 * colleague who read them just before these were saved overwrites them, so the employee's own are looked after once: after
 * a pause too short for anybody to take one away on purpose.
 */
export async function sendLabels(
  task: number,
  { before, after }: Record<'before' | 'after', readonly TaskLabel[]>,
): Promise<Partial<Task>> {
  const { labels: present = [] } = await taskService.getTask(task);
  const removed = without(before, after);
  const chosen = without(after, before);
  const own = [...without(added.get(task) ?? [], [...removed, ...chosen]), ...chosen];
  const answer = await put(task, [...without(present, removed), ...without(own, present)]);
  added.set(task, own);
  // In its turn, after what the employee has changed by then.
  const look = () => void changeOptimistically(task, unchanged, () => sendMissing(task, own));
  if (own.length > 0) setTimeout(look, PAUSE);
  return answer;
}

/** What is not under way yet, by the task. */
const batches = new Map<number, Batch>();
forgetOnWorkspaceChange(() => batches.clear());

function begin(labels: readonly TaskLabel[]): { batch: Batch; isDue: Promise<void> } {
  let timer: ReturnType<typeof setTimeout>;
  let send = () => {};
  const isDue = new Promise<void>((resolve) => {
    send = resolve;
  });
  const wait = () => {
    clearTimeout(timer);
    timer = setTimeout(send, PAUSE);
  };
  return { batch: { labels, wait, send }, isDue };
}

/**
 * Shows other labels on a task at once, and sends them with those that follow. `saved` is told of the labels before and
 * after, once for all of them.
 */
export function changeTaskLabels(
  { id, labels: before = [] }: Task,
  labels: readonly TaskLabel[],
  saved: (before: readonly TaskLabel[], after: readonly TaskLabel[]) => void,
): void {
  const waiting = batches.get(id);
  if (waiting) {
    waiting.labels = labels;
    waiting.wait();
    applyChange((state) => state);
    return;
  }
  const { batch, isDue } = begin(labels);
  batches.set(id, batch);
  batch.wait();
  const change: Change = (state) => taskChanged(id, { labels: [...batch.labels] })(state);
  void changeOptimistically(id, change, async () => {
    await isDue;
    batches.delete(id);
    const sent = sendLabels(id, { before, after: batch.labels });
    const { labels = [] } = await withErrorToast("Couldn't save labels", sent);
    saved(before, batch.labels);
    return taskChanged(id, { labels });
  });
}

/** Sends at once what waits for more. */
export const sendTaskLabels = (task: number): void => batches.get(task)?.send();
