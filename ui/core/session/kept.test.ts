import { beforeEach, expect, it, vi } from 'vitest';

/** One browser's channel: what a tab says is heard in all others. */
class Channel {
  static tabs: Channel[] = [];
  onmessage?: (event: { data: unknown }) => void;
  constructor() {
    Channel.tabs.push(this);
  }
  postMessage(data: unknown): void {
    for (const tab of Channel.tabs) if (tab !== this) tab.onmessage?.({ data });
  }
}

async function openTab() {
  vi.resetModules();
  const tab = await import('./kept');
  tab.shareKeptPlaces();
  const channel = Channel.tabs.at(-1);
  return {
    write(text: string) {
      const kept = tab.keepWriting<string>('note');
      kept.write(text);
      return kept;
    },
    open() {
      const kept = tab.keepWriting<string>('note');
      return { ...kept, left: kept.read() };
    },
    isKept: () => tab.isKept('note'),
    /** A tab that crashes says nothing any more. */
    crash() {
      Channel.tabs = Channel.tabs.filter((one) => one !== channel);
    },
  };
}

beforeEach(() => {
  vi.stubGlobal('BroadcastChannel', Channel);
  Channel.tabs = [];
  localStorage.clear();
});

it('what one tab writes is neither shown nor written over in another, also in one that opens later', async () => {
  const first = await openTab();
  const letter = first.write('Dear Owen');
  const second = await openTab();
  expect([second.isKept(), second.open().left]).toEqual([false, undefined]);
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
  expect([found.left, first.open().left]).toEqual(['Dear Owen', undefined]);
  first.write('Dear Greta');
  first.crash();
  second.crash();
  const third = await openTab();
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
  sent.forget();
  expect(tab.isKept()).toBe(true);
});
