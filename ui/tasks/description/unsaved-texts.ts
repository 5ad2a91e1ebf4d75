/**
 * What was written about a task or a project and the server does not have yet. It is stored with every letter, so that
 * neither a lost network nor a window that closes loses it.
 */
import { useMemo, useSyncExternalStore } from 'react';
import { sendBeforeLeaving } from '../../core/data/on-its-way';
import { watchWorkspace } from '../../core/data/workspace';
import { desktop } from '../../core/desktop';
import { fire } from '../../core/events';
import { networkManager } from '../../core/network';
import { attempt, beforeReplacing, isClosing, sleep } from '../../core/request';
import { getSessionEmployee } from '../../core/session';
import { followKept } from '../../core/storage/follow';
import { UNSENT_PREFIX } from '../../core/storage/keys';
import { local } from '../../core/storage/local';
import { toast } from '../../core/toast';
import { forgetField, noteField } from '../../core/window/written';
import { isTooLong } from '../editor/too-long';

declare module '../../core/events' {
  interface WindowEvents {
    'description:kept': undefined;
  }
}

export interface Unsaved {
  text: string;
  /** The text as it was when the employee began to write. */
  before: string;
  /** A text that is ready goes out as soon as it can; one that was refused or overtaken waits for the employee's word. */
  state: 'writing' | 'ready' | 'refused' | 'overtaken';
  /** What somebody else has written meanwhile. */
  theirs?: string;
  /** It was refused, and sent once more since: then it waits for good. */
  isRepeated?: true;
  /** It went out while its page closed, which heard no answer. */
  isLast?: true;
}

interface Owner {
  /** Stands in the keys of the stored texts. */
  name: string;
  /** The text as it is at the moment; nothing where the record is not known. */
  found(id: number): string | undefined;
  /** Asks the server for the record. */
  load(id: number): Promise<unknown>;
  /** Returns whether the server accepted the text. */
  save(id: number, text: string): Promise<boolean>;
}

/** An emoji is two of them, or more. */
const MOST_UNITS = 15_000;

/** Whether the server would not take a text. Then the employee is told so. */
function isRefused(text: string): boolean {
  if (isTooLong(text)) return true;
  if (text.length <= MOST_UNITS) return false;
  toast.error('Description too long', 'Keep it under 15,000 characters.');
  return true;
}

/** Another window shows the same text: whoever wrote on there in an older one would write over this. */
const followTexts = followKept('description:kept');

/** Nothing of theirs is lost with a text that goes on behind it: its employee had saved so much before the page was loaded anew. */
const goesOn = (theirs: string, { text, before }: Unsaved): boolean =>
  theirs.startsWith(before) && text.startsWith(theirs);

/** So long a text that somebody else has sent at the same moment may need on a slow line. */
const UNDER_WAY = 6000;

/** Whether a word is missing there that came with a text. */
function lacksWords(theirs: string, { text, before }: Unsaved): boolean {
  const known = new Set(before.split(/\s+/));
  return text.split(/\s+/).some((word) => !known.has(word) && !theirs.includes(word));
}

/** One text of one kind of record, such as the description of tasks, by the record's id. */
export function unsavedTexts({ name, found, load, save }: Owner) {
  function prefix(): string {
    const { id, company_id } = getSessionEmployee() ?? {};
    return `${UNSENT_PREFIX}${name}_${company_id}_${id}_`;
  }
  /** What a full storage has not taken. It is saved all the same, as long as the page is there. */
  const unkept = new Map<string, string>();
  const read = (id: number): Unsaved | undefined =>
    JSON.parse(unkept.get(prefix() + id) ?? 'null') ?? local.getJson(prefix() + id);

  /** Keeps a text, or forgets what was kept. */
  function store(id: number, unsaved?: Unsaved): void {
    const place = prefix() + id;
    const text = JSON.stringify(unsaved);
    unkept.delete(place);
    if (!text) local.remove(place);
    else if (!local.set(place, text)) unkept.set(place, text);
  }
  function show(id: number, unsaved?: Unsaved): void {
    store(id, unsaved);
    fire('description:kept');
  }
  const forget = (id: number): void => show(id);

  /** The texts that are under way. */
  const sending = new Map<number, string>();
  sendBeforeLeaving(() => sending.size > 0);
  /** The records about which somebody writes in this window, each with the place of the text and the end of it. */
  const holds = new Map<number, { place: string; end(): void }>();
  /** What this window has sent about each, and what stands there again after a refusal: it is nobody else's. */
  const own = new Map<number, Set<string>>();

  /** Whether the server has this text anyway, and nothing else is on its way there. */
  const isSame = (id: number, text: string, before: string) => text === before && !sending.has(id);

  /** Keeps other windows from taking for left what is being written here. */
  function hold(id: number): void {
    const place = prefix() + id;
    if (holds.get(id)?.place === place) return;
    release(id);
    const written = new Promise<void>((end) => holds.set(id, { place, end }));
    void navigator.locks?.request(place, () => written);
  }
  function release(id: number): void {
    holds.get(id)?.end();
    holds.delete(id);
  }
  /**
   * What is kept and not being written. In the desktop application one window alone has such texts: what it does not write was left
   * when it ended. In a browser another tab may be writing it.
   */
  const isWaiting = (id: number, { state }: Unsaved): boolean =>
    state !== 'writing' || (desktop() !== undefined && !holds.has(id));

  function tellOvertaken(id: number, unsaved: Unsaved, theirs: string): void {
    show(id, { ...unsaved, state: 'overtaken', theirs });
    // Whoever has left the page, or sees the beginning of a long text, sees no note below it.
    toast.error("Couldn't save", 'Somebody else has changed this meanwhile.');
  }

  /** Whether a saved text still stands there: one that somebody else sent at the same moment takes its place without a word. */
  async function lookAgain(id: number, saved: Unsaved): Promise<void> {
    const hasWorkspaceChanged = watchWorkspace();
    await sleep(UNDER_WAY);
    if (hasWorkspaceChanged()) return;
    await load(id).catch(() => {});
    const theirs = found(id);
    const isElse = theirs !== undefined && !own.get(id)?.has(theirs) && lacksWords(theirs, saved);
    // Whoever writes on there hears of it when they leave the text.
    if (isElse && !read(id) && !hasWorkspaceChanged()) tellOvertaken(id, saved, theirs);
  }

  async function send(id: number): Promise<void> {
    const unsaved = read(id);
    if (unsaved?.state !== 'ready') return;
    const { text, before } = unsaved;
    // It waits to be shortened.
    if (isRefused(text)) return show(id, { ...unsaved, state: 'refused', isRepeated: true });
    if (!networkManager.isOnline || sending.get(id) === text) return;
    sending.set(id, text);
    own.set(id, (own.get(id) ?? new Set()).add(text));
    // An event may still be on its way that tells of other words. After a gap the first request easily fails as well.
    const ask = () => beforeReplacing(load(id));
    const hasWorkspaceChanged = watchWorkspace();
    // Whoever closes the page right after the last word may be back days later.
    const isLast = isClosing();
    if (isLast) store(id, { ...unsaved, isLast });
    const isKnown = isLast || (await attempt("Couldn't save", ask().catch(ask)));
    // In the other one there is no such record. The text waits for its employee.
    if (hasWorkspaceChanged()) return void sending.delete(id);
    // What was written since then goes out in its place.
    if (sending.get(id) !== text) return;
    const theirs = found(id);
    const isElse = theirs !== undefined && ![before, text].includes(theirs);
    // It had arrived, and others may have gone on in it.
    const isThere = unsaved.isLast && (theirs === text || (isElse && !lacksWords(theirs, unsaved)));
    const isOvertaken = isElse && !isThere && !goesOn(theirs, unsaved) && !own.get(id)?.has(theirs);
    let isSaved = isThere || (isKnown && !isOvertaken && (await save(id, text)));
    if (!isSaved && !isOvertaken) {
      own.get(id)?.add(before);
      // Only the answer may have been lost.
      await load(id).catch(() => {});
      isSaved = found(id) === text;
    }
    if (sending.get(id) === text) sending.delete(id);
    // Something newer may have been written meanwhile.
    if (read(id)?.text !== text) return;
    if (isOvertaken) tellOvertaken(id, unsaved, theirs);
    else if (isSaved) {
      forget(id);
      void lookAgain(id, unsaved);
    } else show(id, { ...unsaved, state: networkManager.isOnline ? 'refused' : 'ready' });
  }

  // Those that still wait for what the server has would go with the page.
  document.addEventListener('visibilitychange', () => {
    if (!isClosing()) return;
    for (const id of [...sending.keys()]) {
      sending.delete(id);
      void send(id);
    }
  });

  /** Saves a text. `before` is what it was when the employee began to write. */
  function write(id: number, text: string, before: string): void {
    const { place } = holds.get(id) ?? {};
    const known = read(id);
    // A field that goes with its session: what was written there is kept, and waits for its employee.
    if (place && place !== prefix() + id) release(id);
    else if (known?.state === 'overtaken') show(id, { ...known, text });
    else if (isSame(id, text, before)) forget(id);
    else {
      show(id, { text, before, state: 'ready' });
      void send(id).finally(() => read(id)?.state !== 'writing' && release(id));
      return;
    }
    release(id);
  }

  /** Sends a text of an earlier time, one that was refused, or one that is to replace somebody else's. */
  async function saveKept(id: number): Promise<void> {
    const unsaved = read(id);
    if (!unsaved) return;
    const { text, before, theirs = before, isLast } = unsaved;
    show(id, { text, before: theirs, state: 'ready', isLast });
    await send(id);
  }

  /**
   * Sends a text that was left, as soon as no window writes it any longer. One that was refused is tried once more: the
   * server may only have been out of order, and the employee may not come back to it.
   */
  async function sendLeft(id: number): Promise<void> {
    const place = prefix() + id;
    const sendNow = async () => {
      // Whoever waits for the same text writes it again since it was let go, or sends it after this.
      const { pending } = (await navigator.locks?.query?.()) ?? {};
      if (pending?.some(({ name }) => name === place)) return;
      const unsaved = read(id);
      if (!unsaved || holds.has(id) || unsaved.state === 'overtaken') return;
      if (unsaved.state !== 'refused') await saveKept(id);
      else if (!unsaved.isRepeated) {
        show(id, { ...unsaved, state: 'ready', isRepeated: true });
        await send(id);
      }
    };
    // Only pages without encryption have no locks.
    await (navigator.locks ? navigator.locks.request(place, sendNow) : sendNow());
  }

  /** Sends what has waited for a network, or was left in a window that closed. */
  function sendKept(): void {
    const start = prefix();
    const kept = Object.keys(localStorage).filter((key) => key.startsWith(start));
    for (const key of kept) void sendLeft(Number(key.slice(start.length)));
  }
  networkManager.subscribe((isOnline) => {
    if (isOnline) sendKept();
  });

  return {
    forget,
    write,
    saveKept,
    sendLeft,
    sendKept,
    isWaiting,

    /** Remembers a text that is still being written. */
    keep(id: number, text: string, before: string): void {
      hold(id);
      // Whoever is called away and comes back goes on there, although it was saved meanwhile.
      noteField(prefix() + id, true);
      const known = read(id);
      if (known?.state === 'overtaken') store(id, { ...known, text });
      else if (isSame(id, text, before)) store(id);
      else store(id, { text, before, state: 'writing' });
    },

    /** What was being written is not wanted: what was unsaved before is again. */
    restore(id: number, unsaved: Unsaved | undefined): void {
      release(id);
      forgetField(prefix() + id);
      show(id, unsaved);
    },

    /**
     * The text that comes next is older than what its employee has written on the record's page since. It replaces nothing of
     * that: they choose, as with somebody else's.
     */
    disown: (id: number) => void own.delete(id),

    /** The text that is shown in place of the record's own, if there is one. */
    unsavedNow(id: number): string | undefined {
      const unsaved = read(id);
      return unsaved && isWaiting(id, unsaved) ? unsaved.text : undefined;
    },

    /** Whether a text goes nowhere without a word of the employee's. */
    waits: (id: number): boolean => /refused|overtaken/.test(read(id)?.state ?? ''),

    useUnsaved(id: number): Unsaved | undefined {
      const stored = useSyncExternalStore(
        followTexts,
        () => unkept.get(prefix() + id) ?? local.get(prefix() + id),
      );
      return useMemo(() => (stored ? JSON.parse(stored) : undefined), [stored]);
    },
  };
}

export type UnsavedTexts = ReturnType<typeof unsavedTexts>;

/** Whether one of these texts of a record waits for the employee. */
export const useWaits = (id: number, texts: readonly UnsavedTexts[]): boolean =>
  useSyncExternalStore(followTexts, () => texts.some(({ waits }) => waits(id)));
