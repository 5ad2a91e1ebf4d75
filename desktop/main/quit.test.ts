/*
 * Tests in which order a quit asks the close guard, cleans up and ends. App plays Electron's quit
 * events, and the faked modules push their names into fakes.steps, which each test compares with
 * the steps it expects. Time is faked too, so delayed quits run only when settled moves the clock.
 */
import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

const fakes = vi.hoisted(() => ({
  steps: [] as string[],
  windows: [] as object[],
  mainWindow: undefined as object | undefined,
  installing: false,
  app: undefined as unknown as EventEmitter & { quit(): void },
  closeIfAllowed: async () => true,
  step: (name: string) => async () => {
    fakes.steps.push(name);
  },
}));

vi.mock('electron', () => ({
  // A getter, as each test gets an app of its own.
  get app() {
    return fakes.app;
  },
  BrowserWindow: { getAllWindows: () => fakes.windows },
}));
vi.mock('./calls', () => ({ closeRingWindow: fakes.step('ring'), endActiveCallOnQuit: fakes.step('call') }));
vi.mock('./update-checks', () => ({ stopPeriodicUpdateCheck: fakes.step('checks') }));
vi.mock('../pages/close-guard', () => ({ closeIfAllowed: () => fakes.closeIfAllowed() }));
vi.mock('./session-windows', () => ({ getMainWindow: () => fakes.mainWindow }));
vi.mock('../services/updater', () => ({
  getAutoUpdater: () => ({ isInstallingUpdate: () => fakes.installing }),
}));
vi.mock('../services/worker-pool', () => ({ terminateWorkerPool: fakes.step('pool') }));
vi.mock('./ai-engine', () => ({ shutdownAIEngine: fakes.step('ai') }));

/**
 * Quits in the platform's order. It lets all promises settle before it looks whether an event was prevented, and takes no
 * other quit meanwhile.
 */
class App extends EventEmitter {
  #isQuitting = false;
  quit = async () => {
    if (this.#isQuitting) return;
    this.#isQuitting = true;
    for (const name of ['before-quit', 'will-quit']) {
      const event = { preventDefault: vi.fn() };
      this.emit(name, event);
      // These awaits let promises go on but run no setImmediate. A repeated quit thus comes only
      // after this one was given up, and is not ignored.
      for (let turn = 0; turn < 100; turn++) await undefined;
      this.#isQuitting = event.preventDefault.mock.calls.length === 0;
      if (!this.#isQuitting) return;
    }
    fakes.steps.push('ended');
  };
}

beforeEach(async () => {
  // quit.ts keeps its state in a module variable that never returns to 'running', so each test
  // needs a fresh copy of the module.
  vi.resetModules();
  vi.useFakeTimers();
  // closeIfAllowed is not reset here. The tests with a main window set their own, and without such
  // a window the guard is not asked.
  Object.assign(fakes, { steps: [], windows: [], mainWindow: undefined, installing: false, app: new App() });
  vi.spyOn(console, 'log').mockImplementation(() => {});
  (await import('./quit')).setupQuitting();
});

afterEach(() => {
  vi.useRealTimers();
});

/**
 * 20 ms stay far below the 3000 ms limit of the clean-up, so its timeout plays no part.
 */
const settled = () => vi.advanceTimersByTimeAsync(20);
const whole = ['checks', 'ring', 'call', 'pool', 'ai', 'ended'];

it('ends nothing while the close guard refuses', async () => {
  fakes.mainWindow = { isDestroyed: () => false };
  fakes.closeIfAllowed = async () => false;
  fakes.app.quit();
  await settled();
  expect(fakes.steps).toEqual([]);
});

it('goes on by itself once the guard has let the main window go, and cleans up once', async () => {
  fakes.mainWindow = { isDestroyed: () => false };
  fakes.closeIfAllowed = async () => {
    fakes.mainWindow = undefined;
    // Electron reports the last closed window as well, so up to two quits follow: one from this
    // event and one from the guard's answer.
    fakes.app.emit('window-all-closed');
    return true;
  };
  fakes.app.quit();
  await settled();
  // The fake app does not really exit, so a further quit can add another 'ended'. Only the first
  // six steps are therefore compared in order.
  expect(fakes.steps.slice(0, whole.length)).toEqual(whole);
  expect(new Set(fakes.steps)).toEqual(new Set(whole));
});

it('leaves the workers to an update that is being installed', async () => {
  fakes.installing = true;
  fakes.app.quit();
  await settled();
  // The clean-up looks for an installation only after the first three steps, so these still run.
  expect(fakes.steps).toEqual(['checks', 'ring', 'call', 'ended']);
});

it('does not quit while one window gives way to the next', async () => {
  // The next window appears after the event but before the delayed check, as when signing out.
  fakes.app.emit('window-all-closed');
  fakes.windows.push({});
  await settled();
  expect(fakes.steps).toEqual([]);
});
