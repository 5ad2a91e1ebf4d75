/*
 * Tests what a second start leads to. startApp plays one start: it makes an app that gets the
 * single-instance lock or not, and lets runOnlyOnce work on it. The second-instance event then
 * tells the running app of another start. The cases vary the open windows and whether the app is
 * quitting or installing, and expect one reaction or none.
 */
import { EventEmitter } from 'node:events';
import { beforeEach, expect, it, vi } from 'vitest';
import { runOnlyOnce } from './run-only-once';

const fakes = vi.hoisted(() => ({
  app: undefined as unknown as EventEmitter,
  loginWindow: undefined as string | undefined,
  mainWindow: undefined as string | undefined,
  isQuitting: false,
  isInstalling: false,
  bringBack: vi.fn(),
  reopen: vi.fn(),
  relaunch: vi.fn(),
}));
vi.mock('electron', () => ({
  get app() {
    return fakes.app;
  },
}));
vi.mock('./session-windows', () => ({
  getLoginWindow: () => fakes.loginWindow,
  getMainWindow: () => fakes.mainWindow,
  reopen: fakes.reopen,
}));
vi.mock('./quit', () => ({ isQuitting: () => fakes.isQuitting }));
vi.mock('../services/updater', () => ({
  getAutoUpdater: () => ({ isInstallingUpdate: () => fakes.isInstalling }),
}));
vi.mock('../pages/windows', () => ({ bringBack: fakes.bringBack }));

const startApp = (isFirst: boolean) => {
  const { relaunch } = fakes;
  const lock = { requestSingleInstanceLock: () => isFirst };
  // exit is new for each start, so the two starts can be told apart. relaunch is shared, so the
  // table below can name it.
  const app = Object.assign(new EventEmitter(), lock, { exit: vi.fn(), relaunch });
  fakes.app = app;
  runOnlyOnce();
  return app;
};

beforeEach(() => {
  vi.clearAllMocks();
});

it('ends a second start', () => {
  expect(startApp(true).exit).not.toHaveBeenCalled();
  expect(startApp(false).exit).toHaveBeenCalled();
});

/**
 * The table is built while the file loads and holds the mocks themselves, so the reactions are
 * compared by identity.
 */
const { bringBack, reopen, relaunch } = fakes;
it.each([
  ['the sign-in window', { loginWindow: 'login' }, bringBack],
  ['the main window', { loginWindow: 'login', mainWindow: 'main' }, bringBack],
  ['a new window where neither is open', {}, reopen],
  ['another start when the first is ending', { isQuitting: true }, relaunch],
  ['the new version that is being installed', { isQuitting: true, isInstalling: true }, undefined],
])('leads a second start to %s', (_, state, expected) => {
  const none = { loginWindow: undefined, mainWindow: undefined, isQuitting: false, isInstalling: false };
  // Each case starts from none, so nothing of the previous one is carried over.
  Object.assign(fakes, none, state);
  startApp(true).emit('second-instance');
  const called = [bringBack, reopen, relaunch].filter(({ mock }) => mock.calls.length > 0);
  // Comparing the whole list also catches a second reaction beside the expected one. During an
  // installation it has to be empty, although the app is quitting.
  expect(called).toEqual(expected ? [expected] : []);
  // With both windows open, the main window is the one to come back.
  if (expected === bringBack) expect(bringBack).toHaveBeenCalledWith(fakes.mainWindow ?? fakes.loginWindow);
});
