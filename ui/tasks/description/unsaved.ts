/**
 * What was written about a task or a project and the server does not have yet. It is stored with every letter, so that
 * neither a lost network nor a window that closes loses it.
 */
import { useMemo, useSyncExternalStore } from 'react';
import { fire, listen } from '../../core/events';
import { networkManager } from '../../core/network';
import { getSessionEmployee } from '../../core/session';
import { UNSENT_PREFIX } from '../../core/storage/keys';
import { local } from '../../core/storage/local';
import { toast } from '../../core/toast';

declare module '../../core/events' {
  interface WindowEvents {
    'description:kept': undefined;
  }
}

interface Unsaved {
  text: string;
  /** The description as it was when the employee began to write. */
  before: string;
  /** A text that is ready goes out as soon as it can; a refused one waits for the employee's word. */
  state: 'writing' | 'ready' | 'refused';
}

interface Owner {
  /** Stands in the keys of the stored texts. */
  name: string;
  /** The description as it is at the moment; nothing where the record is not known. */
  found(id: number): string | undefined;
  /** Asks the server for the record. */
  load(id: number): Promise<unknown>;
  /** Returns whether the server accepted the text. */
  save(id: number, text: string): Promise<boolean>;
}

const MOST_CHARACTERS = 15_000;

/** The descriptions of one kind of record, by its ids. */
export function unsavedDescriptions({ name, found, load, save }: Owner) {
  function prefix(): string {
    const { id, company_id } = getSessionEmployee() ?? {};
    return `${UNSENT_PREFIX}${name}_${company_id}_${id}_`;
  }
  const read = (id: number) => local.getJson<Unsaved>(prefix() + id);
  const store = (id: number, unsaved: Unsaved) => local.setJson(prefix() + id, unsaved);

  function show(id: number, unsaved: Unsaved): void {
    store(id, unsaved);
    fire('description:kept');
  }

  function forget(id: number): void {
    local.remove(prefix() + id);
    fire('description:kept');
  }

  /** The texts that are under way. */
  const sending = new Map<number, string>();
  /** The records about which somebody writes in this window. */
  const written = new Set<number>();

  async function send(id: number): Promise<void> {
    const unsaved = read(id);
    if (unsaved?.state !== 'ready' || !networkManager.isOnline || sending.get(id) === unsaved.text) return;
    const { text, before } = unsaved;
    const theirs = found(id);
    sending.set(id, text);
    const isSaved = await save(id, text);
    if (sending.get(id) === text) sending.delete(id);
    // Something newer may have been written meanwhile.
    if (read(id)?.text !== text) return;
    if (!isSaved) return show(id, { ...unsaved, state: networkManager.isOnline ? 'refused' : 'ready' });
    forget(id);
    if (theirs !== undefined && theirs !== before && theirs !== text)
      toast.undo('Description replaced', 'Somebody else had changed it while you were writing.', () =>
        describe(id, theirs, text),
      );
  }

  /** Saves a description. `before` is what it was when the employee began to write. */
  function describe(id: number, text: string, before: string): void {
    written.delete(id);
    if (text === before) {
      forget(id);
      return;
    }
    if (text.length > MOST_CHARACTERS) {
      toast.error('Description too long', 'Keep it under 15,000 characters.');
      return;
    }
    show(id, { text, before, state: 'ready' });
    void send(id);
  }

  /** Sends a text of an earlier time, or one that was refused. */
  function saveKept(id: number): void {
    const unsaved = read(id);
    if (!unsaved) return;
    show(id, { ...unsaved, state: 'ready' });
    void send(id);
  }

  const isLeft = (id: number): boolean => !written.has(id) && read(id)?.state !== 'refused';

  /** Sends what has waited for a network, or was left in a window that closed. */
  async function sendKept(): Promise<void> {
    const own = prefix();
    const kept = Object.keys(localStorage).filter((key) => key.startsWith(own));
    for (const id of kept.map((key) => Number(key.slice(own.length))).filter(isLeft)) {
      // What somebody else has written meanwhile is to be known before it is replaced.
      await load(id).catch(() => {});
      if (isLeft(id)) saveKept(id);
    }
  }
  networkManager.subscribe((isOnline) => {
    if (isOnline) void sendKept();
  });

  return {
    forget,
    describe,
    saveKept,
    sendKept,

    /** Remembers a text that is still being written. */
    keep(id: number, text: string, before: string): void {
      written.add(id);
      if (text === before) local.remove(prefix() + id);
      else store(id, { text, before, state: 'writing' });
    },

    useUnsaved(id: number): Unsaved | undefined {
      const stored = useSyncExternalStore(
        (changed) => listen('description:kept', changed),
        () => local.get(prefix() + id),
      );
      return useMemo(() => (stored ? JSON.parse(stored) : undefined), [stored]);
    },
  };
}

export type UnsavedDescriptions = ReturnType<typeof unsavedDescriptions>;
