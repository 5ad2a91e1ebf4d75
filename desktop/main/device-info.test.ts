/*
 * Checks that getDeviceId keeps one id in a file of the given folder, with a new temporary folder
 * for each test. Later calls must read the same id back, replace one that is unusable, and still
 * answer when nothing can be written.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { expectMode } from '../utils/test-file-mode';
import { getDeviceId } from './device-info';

vi.mock('electron', () => ({ app: { getAppPath: () => '/opt/rivive' }, ipcMain: {} }));

let folder: string;
const file = () => join(folder, 'device-id.txt');
const uuid = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'device-'));
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

it('gives a device one id for good, which only its owner may read', () => {
  const made = getDeviceId(folder);
  expect(made).toMatch(uuid);
  expect(readFileSync(file(), 'utf8')).toBe(made);
  expectMode(file(), 0o600);
  // Blanks and a line break around the id must not change it.
  writeFileSync(file(), ` ${made}\n`);
  expect(getDeviceId(folder)).toBe(made);
});

it('replaces an id that is too short to be one', () => {
  // Three characters, where the pattern in device-info.ts asks for at least eight.
  writeFileSync(file(), 'abc');
  const made = getDeviceId(folder);
  expect(made).toMatch(uuid);
  expect(getDeviceId(folder)).toBe(made);
});

it('answers a fresh id each time where none can be kept', () => {
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => {});
  // The folder does not exist and is not created, so each call fails to store its id and complains
  // once.
  const missing = join(folder, 'missing');
  expect(getDeviceId(missing)).not.toBe(getDeviceId(missing));
  expect(complaint).toHaveBeenCalledTimes(2);
  expect(existsSync(missing)).toBe(false);
});
