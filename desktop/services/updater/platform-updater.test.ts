/*
 * Loads the updater with Electron and electron-updater replaced by plain objects, and reads back
 * the configuration file that it was given. Each test has a folder of its own, which serves as
 * user data and as resources.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { loadPlatformUpdater } from './platform-updater';

/**
 * vi.mock is moved above the imports, so the objects it uses must be hoisted too.
 */
const { app, autoUpdater } = vi.hoisted(() => ({
  app: { isPackaged: false, getPath: vi.fn() },
  autoUpdater: {} as { updateConfigPath?: string },
}));
vi.mock('electron', () => ({ app }));
vi.mock('electron-updater', () => ({ autoUpdater }));

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(`${tmpdir()}/rivive-feed-`);
  app.getPath.mockReturnValue(folder);
  Object.assign(process, { resourcesPath: folder });
  writeFileSync(`${folder}/app-update.yml`, '');
});
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

/** The feed that the updater was told to follow. */
async function feedOf(isPackaged: boolean, setting: string): Promise<string | undefined> {
  app.isPackaged = isPackaged;
  // The object is shared by all calls, so an earlier feed would otherwise show up as the result.
  autoUpdater.updateConfigPath = undefined;
  vi.stubEnv('RIVIVE_UPDATE_FEED', setting);
  await loadPlatformUpdater(console);
  return autoUpdater.updateConfigPath && JSON.parse(readFileSync(autoUpdater.updateConfigPath, 'utf8')).url;
}

it('takes another feed only when run from its sources, and only over a safe connection', async () => {
  const local = 'http://127.0.0.1:8080/';
  expect(await feedOf(false, local)).toBe(local);
  expect(await feedOf(false, 'https://updates.example.com/')).toBe('https://updates.example.com/');
  expect(await feedOf(true, local)).toBeUndefined();
  await expect(feedOf(false, 'http://updates.example.com/')).rejects.toThrow('encrypted');
  // Without this file the build counts as a trial.
  rmSync(`${folder}/app-update.yml`);
  await expect(feedOf(true, local)).rejects.toThrow('trial build');
});
