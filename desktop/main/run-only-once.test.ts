import { EventEmitter } from 'node:events';
import { expect, it, vi } from 'vitest';
import { runOnlyOnce } from './run-only-once';

const fakes = vi.hoisted(() => ({
  app: undefined as unknown as EventEmitter,
  loginWindow: 'sign-in window' as string | undefined,
  mainWindow: undefined as string | undefined,
  openWindows: [] as string[],
  bringForward: vi.fn(),
  reopen: vi.fn(),
}));
vi.mock('electron', () => ({
  get app() {
    return fakes.app;
  },
  BrowserWindow: { getAllWindows: () => fakes.openWindows },
}));
vi.mock('./session-windows', () => ({
  getLoginWindow: () => fakes.loginWindow,
  getMainWindow: () => fakes.mainWindow,
  reopen: fakes.reopen,
}));
vi.mock('../pages/windows', () => ({ bringForward: fakes.bringForward }));

const startApp = (isFirst: boolean) => {
  const app = Object.assign(new EventEmitter(), {
    requestSingleInstanceLock: () => isFirst,
    exit: vi.fn(),
  });
  fakes.app = app;
  runOnlyOnce();
  return app;
};

it('ends a second start, which leads to the window of the first', () => {
  const first = startApp(true);
  expect(first.exit).not.toHaveBeenCalled();
  expect(startApp(false).exit).toHaveBeenCalled();
  first.emit('second-instance');
  expect(fakes.bringForward).toHaveBeenLastCalledWith('sign-in window');
  fakes.mainWindow = 'main window';
  first.emit('second-instance');
  expect(fakes.bringForward).toHaveBeenLastCalledWith('main window');
});

it('leads to a new window where only others than these two are open', () => {
  const first = startApp(true);
  Object.assign(fakes, { loginWindow: undefined, mainWindow: undefined });
  first.emit('second-instance');
  expect(fakes.reopen).not.toHaveBeenCalled();
  fakes.openWindows.push('conversation');
  first.emit('second-instance');
  expect(fakes.reopen).toHaveBeenCalledOnce();
});
