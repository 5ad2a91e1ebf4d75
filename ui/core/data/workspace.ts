import { createStore, type StoreApi } from 'zustand/vanilla';
import { listen } from '../events';
import { LAST_CHAT, OF_WORKSPACE } from '../storage/keys';
import { local } from '../storage/local';

/** Counts the workspaces that this page has seen; an answer to a request of an earlier one is stale. */
let generation = 0;
const owners = new Set<() => void>();

listen('workspace:changed', (other) => {
  generation++;
  local.removeAll((key) => OF_WORKSPACE.test(key));
  // The end of a session leads to no other one.
  if (other) local.remove(LAST_CHAT);
  for (const empty of owners) empty();
});

/** Thrown to anyone who waits for an answer that arrives after the workspace has changed. */
export class StaleAnswer extends Error {
  override name = 'StaleAnswer';
  constructor() {
    super('The workspace changed before the answer arrived');
  }
}

/** Has `empty` called whenever the workspace changes, in the order in which the callers came. */
export function forgetOnWorkspaceChange(empty: () => void): void {
  owners.add(empty);
}

/** Returns how to ask whether the workspace has changed since, or the session ended. */
export function watchWorkspace(): () => boolean {
  const held = generation;
  return () => held !== generation;
}

/** Returns a check that fails with `StaleAnswer` once the workspace is another than now. */
export function holdWorkspace(): () => void {
  const hasChanged = watchWorkspace();
  return () => {
    if (hasChanged()) throw new StaleAnswer();
  };
}

/** Passes the answer on, unless the workspace changed while it was awaited: then it fails with `StaleAnswer`. */
export async function inThisWorkspace<T>(answer: Promise<T>): Promise<T> {
  const assertSame = holdWorkspace();
  const value = await answer;
  assertSame();
  return value;
}

/** A store that a module keeps for the page's life. In each workspace it begins anew. */
export function workspaceStore<State>(initial: () => State): StoreApi<State> {
  const store = createStore(initial);
  // To replace the state rather than merge it takes the keys along that were not there at first.
  forgetOnWorkspaceChange(() => store.setState(store.getInitialState(), true));
  return store;
}
