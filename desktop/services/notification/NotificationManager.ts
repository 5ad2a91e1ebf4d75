import { Worker } from 'node:worker_threads';
import { Notification } from 'electron';
import { bringForward, firstWindow } from '../../pages/windows';
import type { Clock } from '../../utils/clock';
import { getApplicationIcon, showNotification } from '../../utils/show-notification';
import { showMessageBox } from './message-box';
import type { ToManager, ToWorker } from './messages';

const PRODUCT = 'Rivive';
const INTERVAL_MS = 3000;
const MAX_QUEUE_SIZE = 50;
const MAX_HISTORY_SIZE = 100;

interface QueuedNotification {
  title: string;
  body: string;
  silent: boolean;
}

interface HistoryEntry {
  title: string;
  body: string;
  timestamp: number;
  /** It was shown at once, not from the queue. */
  quick?: true;
  isDialog?: true;
}

/** Shows the application's own notices: one after the other with a pause between them, or at once. */
export class NotificationManager {
  readonly #clock: Clock;
  readonly #workerScript: URL;
  #worker: Worker | undefined;
  /** Oldest first, as the history. */
  readonly #queue: QueuedNotification[] = [];
  readonly #history: HistoryEntry[] = [];
  #isProcessingQueue = false;
  #lastNotificationTime = 0;

  constructor(clock: Clock, workerScript: URL) {
    this.#clock = clock;
    this.#workerScript = workerScript;
  }

  /** Without its thread the manager does its work all the same. */
  initializeWorker(): void {
    if (this.#worker) return;
    try {
      const worker = new Worker(this.#workerScript);
      worker.on('message', ({ type }: ToManager) => {
        if (type === 'READY') console.log('✅ [NOTIFICATION] Worker ready');
        else void this.processQueue();
      });
      worker.on('error', (error) => console.error('❌ [NOTIFICATION] Worker error:', error));
      worker.on('exit', (code) => {
        if (code !== 0) console.warn('[NOTIFICATION] Worker stopped with exit code', code);
      });
      this.#worker = worker;
    } catch (error) {
      console.warn('[NOTIFICATION] No worker, notifications are shown directly:', error);
    }
  }

  /** Shows a notification in its turn. */
  show(title: string, body: string, { silent = false } = {}): void {
    if (this.#queue.length === MAX_QUEUE_SIZE) {
      this.#queue.shift();
      console.warn('[NOTIFICATION] The queue was full, the oldest notification is dropped');
    }
    this.#queue.push({ title, body, silent });
    this.#tellWorker({ type: 'QUEUE_SIZE', size: this.#queue.length });
    void this.processQueue();
  }

  showNative(title: string, body: string): void {
    this.show(title, body);
  }

  success(title: string, body: string): void {
    this.show(title, body);
  }

  info(title: string, body: string): void {
    this.show(title, body);
  }

  warning(title: string, body: string): void {
    this.show(title, body);
  }

  error(title: string, body: string): void {
    this.show(title, body);
  }

  /** Empties the queue, unless that is being done already. */
  async processQueue(): Promise<void> {
    if (this.#isProcessingQueue) return;
    this.#isProcessingQueue = true;
    while (this.#queue.length > 0) {
      await this.#pause();
      // It may have been cleared in the meantime.
      const next = this.#queue.shift();
      if (next) this.#showNext(next);
    }
    this.#isProcessingQueue = false;
    // It would remind of the empty queue until the application ends.
    this.#tellWorker({ type: 'QUEUE_SIZE', size: 0 });
  }

  async #pause(): Promise<void> {
    const elapsed = this.#clock.now() - this.#lastNotificationTime;
    // A clock that was set back is no reason to wait for longer.
    if (elapsed < INTERVAL_MS)
      await new Promise<void>((over) => this.#clock.after(INTERVAL_MS - Math.max(0, elapsed), over));
  }

  #showNext({ title, body, silent }: QueuedNotification): void {
    this.#attempt(() => {
      showNotification({ title: PRODUCT, subtitle: title, body, silent, icon: getApplicationIcon() });
      this.#remember({ title, body });
      console.log('[NOTIFICATION] Shown:', title);
    });
    this.#lastNotificationTime = this.#clock.now();
  }

  /** Shows a notification at once. */
  showQuick(title: string, body: string): void {
    if (!Notification.isSupported()) {
      console.warn('[NOTIFICATION] This system shows no notifications');
      return;
    }
    this.#attempt(() => {
      showNotification({ title, body, silent: false, urgency: 'critical' });
      this.#remember({ title, body, quick: true });
    });
  }

  /** Reminds of a break that goes on; a click ends it. */
  showBRBReminder(title: string, body: string, onBack?: () => void): void {
    const click = () => {
      console.log('[NOTIFICATION] Back from the break by a click');
      onBack?.();
      bringForward(firstWindow());
    };
    this.#attempt(() => {
      showNotification(
        { title: PRODUCT, subtitle: title, body, silent: false, icon: getApplicationIcon() },
        { click },
      );
      this.#remember({ title, body, quick: true });
    });
  }

  /** The reminder is a notification, which closes by itself. */
  closeBRBReminder(): void {}

  async showDialog(title: string, message: string, type = 'info'): Promise<boolean> {
    try {
      const isConfirmed = await showMessageBox(title, message, type);
      this.#remember({ title, body: message, isDialog: true });
      return isConfirmed;
    } catch (error) {
      console.error('❌ [NOTIFICATION] Dialog error:', error);
      return false;
    }
  }

  infoDialog(title: string, message: string): Promise<boolean> {
    return this.showDialog(title, message, 'info');
  }

  warningDialog(title: string, message: string): Promise<boolean> {
    return this.showDialog(title, message, 'warning');
  }

  errorDialog(title: string, message: string): Promise<boolean> {
    return this.showDialog(title, message, 'error');
  }

  clearQueue(): void {
    const cleared = this.#queue.splice(0).length;
    console.log(`[NOTIFICATION] Cleared ${cleared} queued notifications`);
    this.#tellWorker({ type: 'QUEUE_CLEARED' });
  }

  getQueueSize(): number {
    return this.#queue.length;
  }

  getHistory(): HistoryEntry[] {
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
    this.#worker = undefined;
  }

  #tellWorker(message: ToWorker): void {
    this.#worker?.postMessage(message);
  }

  #remember(entry: Omit<HistoryEntry, 'timestamp'>): void {
    this.#history.push({ ...entry, timestamp: this.#clock.now() });
    if (this.#history.length > MAX_HISTORY_SIZE) this.#history.shift();
  }

  /** What cannot be shown is lost, and holds nothing else up. */
  #attempt(show: () => void): void {
    try {
      show();
    } catch (error) {
      console.error('❌ [NOTIFICATION] Not shown:', error);
    }
  }
}
