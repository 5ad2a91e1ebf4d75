/** Asks the manager every two seconds to process its queue, while there is something in it. */
import { parentPort } from 'node:worker_threads';
import type { ToManager, ToWorker } from './messages';

const PERIOD_MS = 2000;
/**
 * Set exactly while the interval is running.
 */
let timer: NodeJS.Timeout | undefined;

const post = (type: ToManager['type']) =>
  parentPort?.postMessage({ type, timestamp: Date.now() } satisfies ToManager);

function watch(size: number): void {
  if (size > 0) {
    // `??=` keeps a running interval, so that frequent messages do not push the next reminder
    // back.
    timer ??= setInterval(() => post('PROCESS_QUEUE'), PERIOD_MS);
  } else {
    // Does nothing when no interval is running, so an empty queue may be reported repeatedly.
    clearInterval(timer);
    timer = undefined;
  }
}

parentPort?.on('message', (message: ToWorker) => {
  switch (message.type) {
    case 'QUEUE_SIZE':
      return watch(message.size);
    case 'QUEUE_CLEARED':
      return watch(0);
    case 'SHUTDOWN':
      return process.exit(0);
    default:
      console.warn('Unrecognised message to the notification worker:', message);
  }
});
// Comes last, when the listener for the manager's messages is already in place.
post('READY');
