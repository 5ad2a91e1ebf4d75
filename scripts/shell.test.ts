import { afterEach, expect, it, vi } from 'vitest';
import { prepareShell } from './shell';

const spawnSync = vi.hoisted(() => {
  process.env.RIVIVE_HEADLESS = '1';
  return vi.fn((_program: string) => ({
    stderr: 'HTTPError: 407 Proxy Authentication Required\n    at download (index.js:9)\n',
  }));
});
vi.mock('node:child_process', () => ({ spawnSync }));
vi.mock('../standin/electron/locate', async (original) => ({
  ...(await original<object>()),
  findElectron: () => undefined,
}));
vi.mock('../standin/electron/chromium/find', async (original) => ({
  ...(await original<object>()),
  findChromium: () => '/usr/bin/chromium',
}));

const { platform } = process;
const runOn = (value: string) => Object.defineProperty(process, 'platform', { value });
afterEach(() => runOn(platform));

it.each([
  ['linux', 0],
  ['darwin', 1],
  ['win32', 1],
])('a headless run on %s fetches Electron %i times, and says why it failed', (system, times) => {
  const log = vi.spyOn(console, 'error').mockReset().mockReturnValue();
  spawnSync.mockClear();
  runOn(system);
  prepareShell();
  const fetches = spawnSync.mock.calls.filter(([program]) => program === process.execPath);
  expect(fetches).toHaveLength(times);
  const reasons = log.mock.calls.filter(([line]) => line === 'HTTPError: 407 Proxy Authentication Required');
  expect(reasons).toHaveLength(times);
});
