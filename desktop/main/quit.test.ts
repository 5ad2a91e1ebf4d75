import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setupQuitting } from './quit';

const fakes = vi.hoisted(() => ({
  steps: [] as string[],
  windows: [] as object[],
  mainWindow: undefined as object | undefined,
  installing: false,
  app: undefined as unknown as EventEmitter & { quit(): void },
  letGo: async () => true,
  step: (name: string) => async () => {
    fakes.steps.push(name);
  },
}));

vi.mock('electron', () => ({
  get app() {
    return fakes.app;
  },
  BrowserWindow: { getAllWindows: () => fakes.windows },
}));
vi.mock('./calls', () => ({ closeRingWindow: fakes.step('ring'), endActiveCallOnQuit: fakes.step('call') }));
vi.mock('./update-checks', () => ({ stopPeriodicUpdateCheck: fakes.step('checks') }));
vi.mock('./close-guard', () => ({ letGo: () => fakes.letGo() }));
vi.mock('./session-windows', () => ({ getMainWindow: () => fakes.mainWindow }));
vi.mock('../services/updater', () => ({
  getAutoUpdater: () => ({ isInstallingUpdate: () => fakes.installing }),
}));
vi.mock('../services/worker-pool', () => ({ terminateWorkerPool: fakes.step('pool') }));
vi.mock('../ai-engine', () => ({ shutdownAIEngine: fakes.step('ai') }));

/** Quits in the platform's order: either event calls the quit off when it is prevented. */
class App extends EventEmitter {
  quit = () => {
    const goesOn = ['before-quit', 'will-quit'].every((name) => {
      const event = {
        defaultPrevented: false,
        preventDefault: () => Object.assign(event, { defaultPrevented: true }),
      };
      this.emit(name, event);
      return !event.defaultPrevented;
    });
    if (goesOn) fakes.steps.push('ended');
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(fakes, { steps: [], windows: [], mainWindow: undefined, installing: false, app: new App() });
  vi.spyOn(console, 'log').mockImplementation(() => {});
  setupQuitting();
});

afterEach(() => {
  vi.useRealTimers();
});

const settled = () => vi.advanceTimersByTimeAsync(20);
const whole = ['checks', 'ring', 'call', 'pool', 'ai', 'ended'];

it('ends nothing while the close guard refuses', async () => {
  fakes.mainWindow = { isDestroyed: () => false };
  fakes.letGo = async () => false;
  fakes.app.quit();
  await settled();
  expect(fakes.steps).toEqual([]);
});

it('goes on by itself once the guard has let the main window go, and cleans up once', async () => {
  fakes.mainWindow = { isDestroyed: () => false };
  fakes.letGo = async () => {
    fakes.mainWindow = undefined;
    fakes.app.emit('window-all-closed');
    return true;
  };
  fakes.app.quit();
  await settled();
  expect(fakes.steps.slice(0, whole.length)).toEqual(whole);
  expect(new Set(fakes.steps)).toEqual(new Set(whole));
});

it('leaves the workers to an update that is being installed', async () => {
  fakes.installing = true;
  fakes.app.quit();
  await settled();
  expect(fakes.steps).toEqual(['checks', 'ring', 'call', 'ended']);
});

it('does not quit while one window gives way to the next', async () => {
  fakes.app.emit('window-all-closed');
  fakes.windows.push({});
  await settled();
  expect(fakes.steps).toEqual([]);
});
