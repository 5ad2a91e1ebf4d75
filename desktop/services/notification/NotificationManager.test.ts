/*
 * Runs the manager on faked time, with Electron and the worker thread replaced by fakes that
 * report to the shared `shell`. Each test gets a new manager and an empty `shown`, while the other
 * fields of `shell` carry over from test to test. A test that counts workers therefore resets the
 * number itself.
 */
import { EventEmitter } from 'node:events';
import { beforeEach, expect, it, vi } from 'vitest';
import { systemClock } from '../../utils/clock';
import { NotificationManager } from './NotificationManager';

/**
 * Hoisted along with the `vi.mock` calls, whose factories refer to it before the rest of the
 * module has run.
 */
const shell = vi.hoisted(() => ({
  shown: [] as [at: number, title: string][],
  last: undefined as EventEmitter | undefined,
  showMessageBox: vi.fn(async (..._: unknown[]) => ({ response: 0 })),
  closeHost: vi.fn(),
  workers: 0,
  /** As last reported to the worker. */
  queueSize: undefined as number | undefined,
}));

class FakeNotification extends EventEmitter {
  static isSupported = () => true;
  constructor(readonly options: { title: string; subtitle?: string }) {
    super();
  }
  show() {
    const { title, subtitle } = this.options;
    if (subtitle === 'broken') throw new Error('No notification service');
    // Queued notifications carry the caller's title as subtitle below the product's name, quick
    // ones as title. This records the caller's title in both cases.
    shell.shown.push([Date.now(), subtitle ?? title]);
    shell.last = this;
  }
}

vi.mock('electron', () => ({
  app: { getAppPath: () => '/opt/rivive' },
  BrowserWindow: class {
    isDestroyed = () => false;
    close = shell.closeHost;
  },
  dialog: { showMessageBox: shell.showMessageBox },
  screen: { getPrimaryDisplay: () => ({ bounds: { x: 0, y: 0, width: 1920, height: 1080 } }) },
  // A getter, because the factory runs before the class `FakeNotification` is initialised. The
  // name is looked up only when it is used.
  get Notification() {
    return FakeNotification;
  },
}));

vi.mock('node:worker_threads', () => ({
  Worker: class extends EventEmitter {
    constructor() {
      super();
      shell.workers++;
    }
    /**
     * This worker never asks for anything, so the tests see the queue processed by the manager
     * alone. A `QUEUE_CLEARED` message has no size and leaves `undefined`.
     */
    postMessage = ({ size }: { size?: number }) => {
      shell.queueSize = size;
    };
  },
}));

let manager: NotificationManager;
const START = Date.UTC(2026, 2, 12, 9);
const seconds = () => shell.shown.map(([at, title]) => [title, (at - START) / 1000]);

beforeEach(() => {
  vi.useFakeTimers({ now: START });
  shell.shown.length = 0;
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  manager = new NotificationManager(systemClock, new URL('file:///nowhere.js'));
});

// `broken` gets its turn at 3 s and throws, but still uses up its slot, so `third` follows at 6 s.
// `quick` neither waits nor delays the others.
it('keeps three seconds between notifications, and goes on after one that cannot be shown', async () => {
  manager.show('first', '');
  await vi.advanceTimersByTimeAsync(1000);
  manager.show('broken', '');
  manager.showQuick('quick', '');
  await vi.advanceTimersByTimeAsync(1000);
  manager.success('third', '');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(seconds()).toEqual([
    ['first', 0],
    ['quick', 1],
    ['third', 6],
  ]);
  expect(manager.getHistory().map(({ title }) => title)).toEqual(['first', 'quick', 'third']);
});

it('starts its thread with the first queued notification, and tells it when the queue is empty', async () => {
  shell.workers = 0;
  manager.showQuick('quick', '');
  expect(shell.workers).toBe(0);
  manager.show('first', '');
  manager.show('second', '');
  // Still 2, as the loop takes its first entry only after an `await`, when both calls have
  // returned.
  expect(shell.queueSize).toBe(2);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(shell.queueSize).toBe(0);
  expect(shell.workers).toBe(1);
});

// The time elapsed is now about minus one hour. Taken as it is, it would make a pause of 3,603 s
// instead of 3 s.
it('does not wait for the hour by which the clock was set back', async () => {
  manager.show('before', '');
  await vi.advanceTimersByTimeAsync(0);
  vi.setSystemTime(START - 3_600_000);
  manager.show('after', '');
  await vi.advanceTimersByTimeAsync(3000);
  expect(shell.shown).toHaveLength(2);
});

// The 51st call finds 50 entries and drops `0`. `1` is shown at once and `2` after 3 s. Clearing
// then hits the loop during its pause, and it has to end without showing anything.
it('drops the oldest of more than fifty, and all when it is cleared', async () => {
  for (let n = 0; n < 51; n++) manager.show(`${n}`, '');
  await vi.advanceTimersByTimeAsync(3000);
  expect(shell.shown.map(([, title]) => title)).toEqual(['1', '2']);
  manager.clearQueue();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(shell.shown).toHaveLength(2);
  expect(manager.getStats()).toMatchObject({ queueSize: 0, isProcessingQueue: false, totalNotifications: 2 });
});

// Closing the reminder must not detach its click handler.
it('a click on the reminder ends the break', () => {
  const back = vi.fn();
  manager.showBRBReminder('Still on BRB', 'Click to resume', back);
  manager.closeBRBReminder();
  shell.last?.emit('click');
  expect(back).toHaveBeenCalledOnce();
});

// `question` is passed on as `info`. The box that fails must close its host window too, hence two
// calls, but it leaves no entry in the history.
it('asks in a message box, and takes a box that fails for a no', async () => {
  expect(await manager.showDialog('Update', 'It is ready', 'question')).toBe(true);
  expect(shell.showMessageBox.mock.calls[0]?.[1]).toMatchObject({
    type: 'info',
    message: 'Update',
    buttons: ['OK'],
  });
  shell.showMessageBox.mockRejectedValueOnce(new Error('No display'));
  expect(await manager.errorDialog('Update', 'It failed')).toBe(false);
  expect(shell.closeHost).toHaveBeenCalledTimes(2);
  expect(manager.getHistory()).toEqual([
    { title: 'Update', body: 'It is ready', isDialog: true, timestamp: START },
  ]);
});
