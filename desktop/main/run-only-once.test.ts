import { EventEmitter } from 'node:events';
import { expect, it, vi } from 'vitest';
import { runOnlyOnce } from './run-only-once';

const fakes = vi.hoisted(() => ({
  app: undefined as unknown as EventEmitter,
  mainWindow: undefined as string | undefined,
  bringForward: vi.fn(),
}));
vi.mock('electron', () => ({
  get app() {
    return fakes.app;
  },
}));
vi.mock('./session-windows', () => ({
  getLoginWindow: () => 'sign-in window',
  getMainWindow: () => fakes.mainWindow,
}));
vi.mock('./windows', () => ({ bringForward: fakes.bringForward }));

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
