/*
 * Checks how often offerToMove asks and what it returns. Each case calls it twice over one
 * temporary folder that stands for the user data, so the marker left by the first call decides the
 * second. The platform is set to macOS for each test and put back afterwards.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { offerToMove } from './applications-folder';

/**
 * Hoisted because the mock factory below reads both when `electron` is first imported, before
 * ordinary constants exist.
 */
const { app, dialog } = vi.hoisted(() => ({
  app: {
    isPackaged: true,
    getPath: vi.fn(),
    isInApplicationsFolder: vi.fn(),
    moveToApplicationsFolder: vi.fn(),
  },
  dialog: { showMessageBox: vi.fn() },
}));
vi.mock('electron', () => ({ app, dialog }));

const { platform } = process;
let folder: string;
beforeEach(() => {
  Object.defineProperty(process, 'platform', { value: 'darwin' });
  folder = mkdtempSync(join(tmpdir(), 'rivive-move-'));
  writeFileSync(join(folder, 'app-update.yml'), '');
  Object.assign(process, { resourcesPath: folder });
  app.getPath.mockReturnValue(folder);
  app.moveToApplicationsFolder.mockReturnValue(true);
  dialog.showMessageBox.mockReset();
});
afterEach(() => {
  Object.defineProperty(process, 'platform', { value: platform });
  rmSync(folder, { recursive: true });
});

it.each([
  ['in the Applications folder', true, 0, [false, false], 0],
  ['elsewhere, and the employee agrees', false, 0, [true, false], 1],
  ['elsewhere, and the employee declines', false, 1, [false, false], 1],
])('started %s, it is offered once at most to be moved', async (_, isThere, response, moves, offers) => {
  app.isInApplicationsFolder.mockReturnValue(isThere);
  dialog.showMessageBox.mockResolvedValue({ response });
  // The calls run one after the other. After a move the second still gives false, as the marker
  // exists.
  expect([await offerToMove(), await offerToMove()]).toEqual(moves);
  expect(dialog.showMessageBox).toHaveBeenCalledTimes(offers);
});
