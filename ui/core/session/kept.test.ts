/*
 * Plays several tabs of one browser within a single test run. Each `openTab` loads its own copy of
 * the modules, while the channel, the locks and `localStorage` are shared, as they would be
 * between real tabs. Tabs learn through the channel which places are taken, and through the locks
 * that a tab has crashed. The fakes deliver at once, so a test can check the effect in its next
 * line.
 */
import { beforeEach, expect, it, vi } from 'vitest';

/** One browser's channel: what a tab says is heard in all others. */
class Channel {
  static tabs: Channel[] = [];
  onmessage?: (event: { data: unknown }) => void;
  constructor() {
    Channel.tabs.push(this);
  }
  postMessage(data: unknown): void {
    // The sender does not hear itself, as with a real `BroadcastChannel`.
    for (const tab of Channel.tabs) if (tab !== this) tab.onmessage?.({ data });
  }
}

/** Who waits for the lock of a tab, by its name. Each tab asks for its own first, and holds it. */
const waiting = new Map<string, (() => void)[]>();
const locks = {
  request(name: string, go: () => void): void {
    // The first request for a name counts as holding the lock, and its callback is never run.
    // Later ones queue until `crash` calls them.
    const queue = waiting.get(name);
    if (queue) queue.push(go);
    else waiting.set(name, []);
  },
};

async function openTab() {
  // Without this, the second import would return the same module, and all tabs would share one set
  // of places.
  vi.resetModules();
  const { shareKeptPlaces } = await import('./kept-places');
  shareKeptPlaces();
  const tab = await import('./kept');
  // The tab just opened is the last to have added a channel and a new lock name. Waiting for
  // another tab's lock adds no name, so the last key is its own.
  const channel = Channel.tabs.at(-1);
  const lock = [...waiting.keys()].at(-1) ?? '';
  return {
    write(text: string) {
      const kept = tab.keepWriting<string>('note');
      kept.write(text);
      return kept;
    },
    open() {
      const kept = tab.keepWriting<string>('note');
      // Reads at the moment of opening, so `left` is what this form found and does not follow
      // later writing.
      return { ...kept, left: kept.read() };
    },
    isKept: () => tab.isKept('note'),
    /** A tab that crashes says nothing any more. */
    crash() {
      // Leaves the channel first, then lets those who waited for its lock go on, and so they learn
      // that its places are free.
      Channel.tabs = Channel.tabs.filter((one) => one !== channel);
      for (const go of waiting.get(lock) ?? []) go();
    },
  };
}

beforeEach(() => {
  vi.stubGlobal('BroadcastChannel', Channel);
  vi.stubGlobal('navigator', { locks });
  Channel.tabs = [];
  waiting.clear();
  localStorage.clear();
});

it('what one tab writes is neither shown nor written over in another, also in one that opens later', async () => {
  const first = await openTab();
  const letter = first.write('Dear Owen');
  const second = await openTab();
  expect([second.isKept(), second.open().left]).toEqual([false, undefined]);
  // The second letter gets a place of its own, and forgetting it removes that one only. The single
  // value left is the first letter, stored as JSON and therefore in quotes.
  const other = second.write('Dear Greta');
  letter.write('Dear Owen, I');
  other.forget();
  expect(Object.values(localStorage)).toEqual(['"Dear Owen, I"']);
});

it('opens elsewhere what was left by a form that closed, and each text of tabs that are gone', async () => {
  const first = await openTab();
  const second = await openTab();
  first.write('Dear Owen').letGo();
  const found = second.open();
  // The second tab takes over the text that was let go, so the first, asking after it, finds
  // nothing.
  expect([found.left, first.open().left]).toEqual(['Dear Owen', undefined]);
  first.write('Dear Greta');
  first.crash();
  second.crash();
  const third = await openTab();
  // Two forms open at once, and the first of them gets the older letter. Once that is forgotten, a
  // new form comes upon the other.
  const letters = [third.open(), third.open()];
  expect(letters[0]?.left).toBe('Dear Owen');
  letters[0]?.forget();
  expect(third.open().left).toBe('Dear Greta');
});

it('leaves alone what another form has written since in the place of what was sent', async () => {
  const tab = await openTab();
  const sent = tab.write('Dear Owen');
  const next = tab.open();
  next.write('Dear Owen, once more');
  // The place now holds newer text than the one sent, so forgetting the sent one must not remove
  // it.
  sent.forget();
  expect(tab.isKept()).toBe(true);
});

it('shows what a tab had that has crashed, also in one that was open beside it', async () => {
  const first = await openTab();
  const second = await openTab();
  first.write('Dear Owen');
  // While the first tab lives, its text stays hidden from the second. The release of its lock is
  // the only news of the crash.
  expect(second.open().left).toBeUndefined();
  first.crash();
  expect(second.open().left).toBe('Dear Owen');
});
