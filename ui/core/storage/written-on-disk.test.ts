/*
 * Checks that unsent text and its files survive a browser that dies before local storage has
 * reached the disk. Two maps play the database, and `die` puts local storage back to an earlier
 * copy, so that only the maps know what came later. `takeWritten` then has to bring the newer text
 * back and reload the page, or leave everything alone when the page is already up to date. Time is
 * faked throughout.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { OF_DEVICE, SESSION, UNSENT_PREFIX } from './keys';
import { local } from './local';
import { keepFiles, keptFiles, noteWritten, takeWritten } from './written-on-disk';

/**
 * `vi.mock` is moved above the imports, so what its factory uses has to be hoisted with it.
 */
const disk = vi.hoisted(() => ({ texts: new Map<string, unknown>(), files: new Map<string, unknown>() }));
const reading = vi.hoisted(() => ({ ms: 0 }));
vi.mock('./disk', () => ({
  readFromDisk: async (name: keyof typeof disk) => {
    if (reading.ms > 0) await new Promise((done) => setTimeout(done, reading.ms));
    // Keys are held as JSON text, because a Map compares arrays by identity and would not find an
    // equal key again.
    return [...disk[name]].map(([key, value]) => [JSON.parse(key), value]);
  },
  writeToDisk: async (name: keyof typeof disk, values: [unknown, unknown?][]) => {
    for (const [key, value] of values)
      if (value === undefined) disk[name].delete(JSON.stringify(key));
      else disk[name].set(JSON.stringify(key), value);
  },
}));

const DRAFT = `${UNSENT_PREFIX}draft_12_103_c:1`;
const draft = () => localStorage.getItem(DRAFT);

async function write(text: string | null): Promise<void> {
  // This goes past `local`, which would report the change by itself; `noteWritten` is therefore
  // called by hand, and the 500 ms let its write run.
  if (text === null) localStorage.removeItem(DRAFT);
  else localStorage.setItem(DRAFT, text);
  noteWritten(DRAFT);
  await vi.advanceTimersByTimeAsync(500);
}

/** What the disk has of local storage when the browser dies. */
function die(known: Record<string, string>): void {
  localStorage.clear();
  for (const [key, value] of Object.entries(known)) localStorage.setItem(key, value);
}

const reload = vi.spyOn(location, 'reload').mockImplementation(() => {});
beforeEach(() => {
  vi.useFakeTimers();
  reload.mockClear();
  localStorage.setItem(SESSION.authToken, '12|abc');
});
afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
  for (const values of Object.values(disk)) values.clear();
});

it('takes what goes with a sign-out from the disk as well, and not only at the next start', async () => {
  vi.stubGlobal('indexedDB', {});
  onTestFinished(() => void vi.unstubAllGlobals());
  await write('One');
  // Here the removal does go through `local`, which tells the disk on its own. The entry stays
  // with a null text, as a record that the draft was removed.
  local.removeAll((key) => key === DRAFT);
  await vi.dynamicImportSettled();
  await vi.advanceTimersByTimeAsync(500);
  expect(disk.texts.get(JSON.stringify(DRAFT))).toMatchObject({ text: null });
});

it.each([
  ['is there again', 'One two three'],
  ['stays gone where it was sent', null],
])('what was written in the last minute before the browser died %s', async (_, last) => {
  await write('One');
  // Copied before the second write, so after `die` local storage knows "One" while the disk has
  // what came last.
  const known = { ...localStorage };
  await write(last);
  die(known);
  await takeWritten();
  expect(draft()).toBe(last);
  expect(reload).toHaveBeenCalledOnce();
  // From there it goes on as ever.
  await write('One two three four');
  const later = { ...localStorage };
  die(later);
  await takeWritten();
  expect(draft()).toBe('One two three four');
  // Still the one reload from before: the second time local storage had lost nothing.
  expect(reload).toHaveBeenCalledOnce();
});

it('comes from a slow disk as well, as soon as a sentence has ended that is being written by then', async () => {
  onTestFinished(() => {
    reading.ms = 0;
  });
  await write('One');
  const known = { ...localStorage };
  await write('One two three');
  die(known);
  reading.ms = 3000;
  void takeWritten();
  await vi.advanceTimersByTimeAsync(2900);
  // The disk answers at 3000 ms, just after this input at 2900. At 3400 the page must not have
  // reloaded yet, as that would interrupt the typing; by 3900, a second after the input, it has.
  window.dispatchEvent(new Event('input'));
  await vi.advanceTimersByTimeAsync(500);
  expect(reload).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(500);
  expect([draft(), reload.mock.calls.length]).toEqual(['One two three', 1]);
  await vi.advanceTimersByTimeAsync(3000);
});

it('takes nothing from the disk for newer than what the page itself left, whatever the clock says', async () => {
  vi.setSystemTime(2_000_000);
  await write('One');
  // The clock is set back, so by time alone the second write would look older than the first. The
  // mark that is kept must still end up above 2,000,000.
  vi.setSystemTime(1_000_000);
  await write('One two');
  // Written without `noteWritten`, so the disk still has "One two" and must not win over the page.
  localStorage.setItem(DRAFT, 'One two three');
  await takeWritten();
  expect(draft()).toBe('One two three');
  expect(Number(localStorage.getItem(OF_DEVICE.writtenAt))).toBeGreaterThan(2_000_000);
});

it('leaves nothing on the disk of what went with a sign-out, nor its files', async () => {
  await write('One');
  await keepFiles(DRAFT, [new File(['x'], 'one')], []);
  // The disk is not told of this removal, so it still holds the text and the file until
  // `takeWritten` finds the draft gone and clears both.
  localStorage.removeItem(DRAFT);
  await takeWritten();
  expect([disk.texts.size, disk.files.size]).toEqual([0, 0]);
});

it('keeps the files that two windows have added to one text until each has uploaded its own', async () => {
  const [one, two] = ['one', 'two'].map((name) => new File(['x'], name)) as [File, File];
  const kept = async () => (await keptFiles(DRAFT)).map(({ name }) => name);
  await keepFiles(DRAFT, [one], []);
  // The second window names only its own file and must not displace the first one's.
  await keepFiles(DRAFT, [two], []);
  expect(await kept()).toEqual(['one', 'two']);
  // The third argument lists what is done with: only that file goes, and the other window's stays.
  await keepFiles(DRAFT, [], [one]);
  expect(await kept()).toEqual(['two']);
});
