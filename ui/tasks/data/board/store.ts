/** The tasks of this window: what the server has, and over it what the employee has changed and the server not yet answered. */
import { useStore } from 'zustand';
import { type OptimisticChange, optimisticChanges } from '../../../core/data/optimistic-changes';
import { forgetOnWorkspaceChange, inThisWorkspace, workspaceStore } from '../../../core/data/workspace';
import { listen } from '../../../core/events';
import { type Change, NO_TASKS, type TasksState } from './state';

export const tasksStore = workspaceStore<TasksState>(() => NO_TASKS);

/** Chooses from the tasks. What `choose` returns must be there already: a new object each time is drawn for ever. */
export const useTasks = <T>(choose: (state: TasksState) => T): T => useStore(tasksStore, choose);

/** The tasks as the server has them. */
let known = NO_TASKS;
/** What happens while an answer is under way, for each answer. */
const journals = new Set<Change[]>();
/** What has happened and the server's answers may not show for a while, by a name that a later event can take back. */
const fresh = new Map<string, { until: number; change: Change }>();

const own = optimisticChanges<TasksState>({ accept: applyChange, show });

function show(): void {
  tasksStore.setState(own.over(known), true);
}

function forget(): void {
  known = NO_TASKS;
  journals.clear();
  fresh.clear();
}

forgetOnWorkspaceChange(forget);
listen('answers:forget', () => {
  forget();
  show();
});

/** Lets something happen to the tasks. It is done again to an answer that may not know of it yet. */
export function applyChange(change: Change): void {
  for (const journal of journals) journal.push(change);
  known = change(known);
  show();
}

/** Does a change to every answer that comes within this time as well. */
export function keepFresh(name: string, ms: number, change: Change): void {
  fresh.set(name, { until: Date.now() + ms, change });
}

/** Something newer has happened: the server's answers count again. */
export const trustServer = (name: string): boolean => fresh.delete(name);

function freshChanges(): Change[] {
  for (const [name, { until }] of fresh) if (until < Date.now()) fresh.delete(name);
  return [...fresh.values()].map(({ change }) => change);
}

/** Takes over an answer of the server, with what has happened since it was asked for. */
export async function mergeResponse<Answer>(
  request: Promise<Answer>,
  take: (answer: Answer) => Change,
): Promise<void> {
  const journal: Change[] = [];
  journals.add(journal);
  try {
    const answer = await inThisWorkspace(request);
    known = [take(answer), ...freshChanges(), ...journal].reduce((state, change) => change(state), known);
    show();
  } finally {
    journals.delete(journal);
  }
}

/**
 * Shows a change of one task at once and sends it after earlier ones of the same task. A refused one goes alone. Where
 * the server makes more of it, `send` answers with the change that is true.
 */
export const changeOptimistically = (task: number, change: Change, send: () => Promise<Change | unknown>) =>
  own.change([task], change, send);

/** The same for the changes of many tasks, which are taken over once all are answered. Returns which were accepted. */
export const changeTogether = (list: readonly OptimisticChange<TasksState>[]) => own.changeTogether(list);
