/*
 * Checks how `local` behaves when storage is full, and which keys it reports to the disk copy. A
 * small fake storage with limited room stands in for the browser's, and the disk module is
 * replaced by a spy.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { local } from './local';
import { noteWritten } from './written-on-disk';

vi.mock('./written-on-disk', () => ({ noteWritten: vi.fn() }));

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** A storage with room for so many characters. */
function storageOf(room: number): void {
  // Only the letters of the values count towards the room, not the keys, and a value about to be
  // replaced is not counted against its successor.
  const kept = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    removeItem: (key: string) => kept.delete(key),
    setItem(key: string, value: string) {
      const others = [...kept].filter(([name]) => name !== key).map(([, text]) => text);
      if (others.join('').length + value.length > room) throw new Error('The storage is full');
      kept.set(key, value);
    },
  });
}

it('gives up what the server has as well for what only this machine has, and nothing for the reverse', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  storageOf(30);
  const keep = (key: string, length: number) => local.set(key, 'x'.repeat(length));
  // 10 + 15 fit into 30, but 10 more do not; `tasks_cache` is itself replaceable, so nothing is
  // removed for it and it is refused.
  expect([keep('draft', 10), keep('image_cache', 15), keep('tasks_cache', 10)]).toEqual([true, true, false]);
  // The outbox would make 40, so `image_cache` goes and 10 + 15 = 25 fit. For the next 15 there is
  // nothing replaceable left to remove.
  expect([keep('outbox', 15), keep('another', 15)]).toEqual([true, false]);
  const left = ['draft', 'image_cache', 'outbox'].filter((key) => local.get(key) !== null);
  expect(left).toEqual(['draft', 'outbox']);
});

it.each([
  ['rivive_unsent_draft', 1],
  ['last_chat', 1],
  ['chat_selectedGroupId', 1],
  ['theme', 0],
])(
  'has the disk know at once of what was written and in which chat, and of nothing else: %s',
  async (key, times) => {
    storageOf(100);
    // An empty object is enough, as `local` only looks whether `indexedDB` is there before it
    // loads the disk module.
    vi.stubGlobal('indexedDB', {});
    vi.mocked(noteWritten).mockClear();
    local.set(key, '12');
    // `set` returns before the module it imports has loaded, so the spy can be counted only after
    // this.
    await vi.dynamicImportSettled();
    expect(noteWritten).toHaveBeenCalledTimes(times);
  },
);
