/**
 * What was written about a task and the server does not have yet. It is stored with every letter, so that neither a lost
 * network nor a window that closes loses it.
 */
import { useMemo, useSyncExternalStore } from 'react';
import { fire, listen } from '../../core/events';
import { networkManager } from '../../core/network';
import { getSessionEmployee } from '../../core/session';
import { UNSENT_PREFIX } from '../../core/storage/keys';
import { local } from '../../core/storage/local';
import { toast } from '../../core/toast';
import { recordTaskActivity } from '../activity/record';
import { saveTaskFields } from '../data/board/changes';
import { tasksStore } from '../data/board/store';

declare module '../../core/events' {
  interface WindowEvents {
    'task:description-kept': undefined;
  }
}

interface Unsaved {
  text: string;
  /** The description as it was when the employee began to write. */
  before: string;
  /** A text that is ready goes out as soon as it can; a refused one waits for the employee's word. */
  state: 'writing' | 'ready' | 'refused';
}

const MOST_CHARACTERS = 15_000;

function prefix(): string {
  const { id, company_id } = getSessionEmployee() ?? {};
  return `${UNSENT_PREFIX}description_${company_id}_${id}_`;
}
const read = (task: number) => local.getJson<Unsaved>(prefix() + task);
const store = (task: number, unsaved: Unsaved) => local.setJson(prefix() + task, unsaved);

function show(task: number, unsaved: Unsaved): void {
  store(task, unsaved);
  fire('task:description-kept');
}

export function forgetDescription(task: number): void {
  local.remove(prefix() + task);
  fire('task:description-kept');
}

export function useUnsavedDescription(task: number): Unsaved | undefined {
  const stored = useSyncExternalStore(
    (changed) => listen('task:description-kept', changed),
    () => local.get(prefix() + task),
  );
  return useMemo(() => (stored ? JSON.parse(stored) : undefined), [stored]);
}

/** The texts that are under way, by the task. */
const sending = new Map<number, string>();

async function send(task: number): Promise<void> {
  const unsaved = read(task);
  if (unsaved?.state !== 'ready' || !networkManager.isOnline || sending.get(task) === unsaved.text) return;
  const { text, before } = unsaved;
  const { description: found = '' } = tasksStore.getState().tasks.get(task) ?? {};
  sending.set(task, text);
  const isSaved = await saveTaskFields(task, { description: text }, { description: text });
  if (sending.get(task) === text) sending.delete(task);
  if (isSaved) recordTaskActivity(task, [{ text: `${found ? 'updated the' : 'added a'} description` }]);
  // Something newer may have been written meanwhile.
  if (read(task)?.text !== text) return;
  if (!isSaved) return show(task, { ...unsaved, state: networkManager.isOnline ? 'refused' : 'ready' });
  forgetDescription(task);
  if (found !== before && found !== text)
    toast.undo('Description replaced', 'Somebody else had changed it while you were writing.', () =>
      describeTask(task, found, text),
    );
}

/** Remembers a text that is still being written. */
export function keepDescription(task: number, text: string, before: string): void {
  if (text === before) local.remove(prefix() + task);
  else store(task, { text, before, state: 'writing' });
}

/** Sends what is left of an earlier time, or what was refused. */
export function saveKeptDescription(task: number): void {
  const unsaved = read(task);
  if (!unsaved) return;
  show(task, { ...unsaved, state: 'ready' });
  void send(task);
}

/** Saves a description. `before` is what it was when the employee began to write. */
export function describeTask(task: number, text: string, before: string): void {
  if (text === before) {
    forgetDescription(task);
    return;
  }
  if (text.length > MOST_CHARACTERS) {
    toast.error('Description too long', 'Keep it under 15,000 characters.');
    return;
  }
  show(task, { text, before, state: 'ready' });
  void send(task);
}

networkManager.subscribe((isOnline) => {
  const own = prefix();
  const kept = Object.keys(localStorage).filter((key) => key.startsWith(own));
  if (isOnline) for (const key of kept) void send(Number(key.slice(own.length)));
});
