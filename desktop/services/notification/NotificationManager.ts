/*
 * Passes notifications from `show` through a queue in memory to one loop in `processQueue`, which
 * waits, shows and records them one by one. Quick notifications, the reminder and dialogs go round
 * the queue and leave its timing alone. A worker thread is told the size of the queue and asks for
 * processing while there are entries. Since `show` starts the loop as well, the thread is only a
 * second trigger. What was shown goes into a history of limited length, from which the statistics
 * are taken.
 */
import { Worker } from 'node:worker_threads';
import { Notification } from 'electron';
import { bringForward, firstWindow } from '../../pages/windows';
import type { Clock } from '../../utils/clock';
import { getApplicationIcon, showNotification } from '../../utils/show-notification';
import { showMessageBox } from './message-box';
import type { ToManager, ToWorker } from './messages';

const PRODUCT = 'Rivive';
/**
 * Counted from the last attempt to show a queued notification, even one that failed.
 */
const INTERVAL_MS = 3000;
const MAX_QUEUE_SIZE = 50;
const MAX_HISTORY_SIZE = 100;

/**
 * `title` is the caller's heading. It is shown as the subtitle, below the product's name.
 */
interface QueuedNotification {
  title: string;
  body: string;
  silent: boolean;
}

interface HistoryEntry {
  title: string;
  body: string;
  timestamp: number;
  /** Shown at once, not from the queue. */
  quick?: true;
  isDialog?: true;
}

/**
 * Shows notifications from a queue with pauses between them, quick notifications and message boxes. Today only
 * `closeBRBReminder` is used, so everything else starts with its first use.
 */
export class NotificationManager {
  /**
   * Gives both the time and the delays, which must agree for the pauses to come out right.
   */
  readonly #clock: Clock;
  readonly #workerScript: URL;
  /**
   * Undefined before the first use, when the thread could not be created and after `cleanup`.
   * Messages are then dropped.
   */
  #worker: Worker | undefined;
  /** Oldest first, as the history. */
  readonly #queue: QueuedNotification[] = [];
  readonly #history: HistoryEntry[] = [];
  /**
   * Keeps the loop single. Otherwise a request from the worker during a pause would start a second
   * loop, and two notifications could appear together.
   */
  #isProcessingQueue = false;
  /**
   * Starts at 0, so by the system's clock the interval is long over and the first notification
   * does not wait.
   */
  #lastNotificationTime = 0;

  constructor(clock: Clock, workerScript: URL) {
    this.#clock = clock;
    this.#workerScript = workerScript;
  }

  /** The manager also works without its thread. */
  initializeWorker(): void {
    if (this.#worker) return;
    try {
      const worker = new Worker(this.#workerScript);
      worker.on('message', ({ type }: ToManager) => {
        if (type === 'READY') console.log('✅ [NOTIFICATION] Worker ready');
        else void this.processQueue();
      });
      // Without a listener, an `error` event of the thread would be thrown as an uncaught
      // exception.
      worker.on('error', (error) => console.error('❌ [NOTIFICATION] Worker error:', error));
      worker.on('exit', (code) => {
        if (code !== 0) console.warn('[NOTIFICATION] Worker stopped with exit code', code);
      });
      this.#worker = worker;
    } catch (error) {
      console.warn('[NOTIFICATION] No worker, notifications are shown directly:', error);
    }
  }

  /** Queues a notification. */
  show(title: string, body: string, { silent = false } = {}): void {
    // Comes before the message about the size, which would otherwise find no thread on the first
    // call.
    this.initializeWorker();
    // Checked before adding, and entries are added only here, so the queue never exceeds 50.
    if (this.#queue.length === MAX_QUEUE_SIZE) {
      this.#queue.shift();
      console.warn('[NOTIFICATION] The queue was full, the oldest notification is dropped');
    }
    this.#queue.push({ title, body, silent });
    this.#postToWorker({ type: 'QUEUE_SIZE', size: this.#queue.length });
    void this.processQueue();
  }

  /**
   * An arrow function keeps `this` when it is passed on by itself. It must stand above its four
   * aliases, because fields are initialised in order. The aliases show the same notification,
   * without any sign of the level.
   */
  showNative = (title: string, body: string): void => this.show(title, body);
  success = this.showNative;
  info = this.showNative;
  warning = this.showNative;
  error = this.showNative;

  async processQueue(): Promise<void> {
    // A call during a running loop can return at once: that loop checks the length again after
    // each entry and finds new ones itself.
    if (this.#isProcessingQueue) return;
    this.#isProcessingQueue = true;
    while (this.#queue.length > 0) {
      // Waits before it takes the entry out, so that a waiting notification still counts in the
      // queue and can be cleared.
      await this.#pause();
      // The queue may have been cleared meanwhile.
      const next = this.#queue.shift();
      if (!next) break;
      this.#showBranded(next);
      // Reached after a failure too, as `#attempt` catches the error. The next entry then waits
      // the full interval.
      this.#lastNotificationTime = this.#clock.now();
    }
    // There is no `await` between the last look at the queue and this line, so no entry can slip
    // in and be left behind.
    this.#isProcessingQueue = false;
    // Otherwise the worker would keep asking for the empty queue.
    this.#postToWorker({ type: 'QUEUE_SIZE', size: 0 });
  }

  async #pause(): Promise<void> {
    // Negative after the clock was set back.
    const elapsed = Math.max(0, this.#clock.now() - this.#lastNotificationTime);
    // If the last one was tried 1,000 ms ago, this waits 2,000 ms; from 3,000 ms on, it does not
    // wait.
    if (elapsed < INTERVAL_MS)
      await new Promise<void>((resolve) => this.#clock.after(INTERVAL_MS - elapsed, resolve));
  }

  /** Shows a notification at once. */
  showQuick(title: string, body: string): void {
    if (!Notification.isSupported()) {
      console.warn('[NOTIFICATION] This system shows no notifications');
      return;
    }
    this.#attempt(() => {
      // Shows the caller's title itself, without the product's name and icon that `#showBranded`
      // adds.
      showNotification({ title, body, silent: false, urgency: 'critical' });
      this.#remember({ title, body, quick: true });
    });
  }

  /** Reminds of a running break. A click calls `onBack`. */
  showBRBReminder(title: string, body: string, onBack?: () => void): void {
    const click = () => {
      console.log('[NOTIFICATION] Back from the break by a click');
      // The callback is optional. Without it, a click just brings the window forward.
      onBack?.();
      bringForward(firstWindow());
    };
    this.#showBranded({ title, body, silent: false }, { quick: true }, click);
  }

  /** The reminder is a notification, which closes by itself. */
  closeBRBReminder(): void {}

  async showDialog(title: string, message: string, type = 'info'): Promise<boolean> {
    try {
      const isConfirmed = await showMessageBox(title, message, type);
      // Runs once the box is answered, so the timestamp is that of the answer, and a box that
      // failed is not recorded.
      this.#remember({ title, body: message, isDialog: true });
      return isConfirmed;
    } catch (error) {
      console.error('❌ [NOTIFICATION] Dialog error:', error);
      return false;
    }
  }

  infoDialog = (title: string, message: string) => this.showDialog(title, message, 'info');
  warningDialog = (title: string, message: string) => this.showDialog(title, message, 'warning');
  errorDialog = (title: string, message: string) => this.showDialog(title, message, 'error');

  clearQueue(): void {
    // Empties the array in place and returns what was in it. A loop in its pause is not
    // interrupted: it wakes, finds nothing and ends.
    const cleared = this.#queue.splice(0).length;
    console.log(`[NOTIFICATION] Cleared ${cleared} queued notifications`);
    this.#postToWorker({ type: 'QUEUE_CLEARED' });
  }

  getQueueSize(): number {
    return this.#queue.length;
  }

  getHistory(): HistoryEntry[] {
    // A copy of the list, so that callers cannot add to or reorder the history itself. The entries
    // are shared.
    return [...this.#history];
  }

  getStats() {
    return {
      queueSize: this.#queue.length,
      historySize: this.#history.length,
      isProcessingQueue: this.#isProcessingQueue,
      lastNotificationTime: this.#lastNotificationTime,
      totalNotifications: this.#history.length,
    };
  }

  async cleanup(): Promise<void> {
    this.clearQueue();
    await this.#worker?.terminate();
    // Lets a later `show` start a new thread.
    this.#worker = undefined;
  }

  #showBranded(
    { title, body, silent }: QueuedNotification,
    kind?: { quick: true },
    click?: () => void,
  ): void {
    this.#attempt(() => {
      const options = { title: PRODUCT, subtitle: title, body, silent, icon: getApplicationIcon() };
      showNotification(options, { click });
      // Comes after the showing, so that an error thrown there skips the record. For queued
      // entries `kind` is undefined, and spreading it adds nothing.
      this.#remember({ title, body, ...kind });
      console.log('[NOTIFICATION] Shown:', title);
    });
  }

  #postToWorker(message: ToWorker): void {
    this.#worker?.postMessage(message);
  }

  #remember(entry: Omit<HistoryEntry, 'timestamp'>): void {
    this.#history.push({ ...entry, timestamp: this.#clock.now() });
    // Removes the oldest entry as soon as there are 101, so the length reported by `getStats` is
    // at most 100.
    if (this.#history.length > MAX_HISTORY_SIZE) this.#history.shift();
  }

  /** A notification that cannot be shown is dropped. */
  #attempt(show: () => void): void {
    try {
      show();
    } catch (error) {
      console.error('❌ [NOTIFICATION] Not shown:', error);
    }
  }
}
