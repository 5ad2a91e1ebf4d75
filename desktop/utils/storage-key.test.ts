/*
 * Checks that the storage key outlives a restart, changes once it is forgotten, and is still
 * usable where its file is spoilt. Each test gets a folder of its own as the user data path, and a
 * restart is played by loading the module afresh.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

const folder = vi.hoisted(() => ({ path: '' }));
vi.mock('electron', () => ({ app: { getPath: () => folder.path } }));

beforeEach(() => {
  folder.path = mkdtempSync(join(tmpdir(), 'rivive-test-'));
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => rmSync(folder.path, { recursive: true }));

/** As after a start of the application. */
async function start() {
  // Drops the loaded module and with it the key in its memory, so the next import has to go by the
  // file.
  vi.resetModules();
  return import('./storage-key');
}

it('stays until it is forgotten', async () => {
  const { storageKey } = await start();
  const key = storageKey();
  const { storageKey: again, forgetStorageKey } = await start();
  expect(again()).toBe(key);
  forgetStorageKey();
  expect(again()).not.toBe(key);
  expect(readFileSync(join(folder.path, 'storage-key'), 'utf8')).toBe(again());
});

// The 64 zero bytes are as long as a key but are no hex digits, so they fail its pattern. A folder
// in the file's place makes both reading and writing fail.
it.each<[string, (file: string) => void]>([
  ['holds only zeros after a power failure', (file) => writeFileSync(file, Buffer.alloc(64))],
  ['can be neither read nor written', (file) => mkdirSync(file)],
])('is one that pages can use, and the same for all of them, where its file %s', async (_, spoil) => {
  spoil(join(folder.path, 'storage-key'));
  const { storageKey } = await start();
  expect(storageKey()).toMatch(/^[0-9a-f]{64}$/);
  // With no file to go by, a second call can match only through the key held in memory.
  expect(storageKey()).toBe(storageKey());
});
