import { sleep } from '../request/retry';
import { watchWorkspace } from './workspace';

/** Calls that are no further apart than this come together. */
const PAUSE = 250;
/** However long they go on, the task runs after so many pauses. */
const MOST_PAUSES = 8;

/**
 * Makes a function of `task` that runs it once for all calls that come together: after the last of them, and never while
 * it runs already. Each call ends with a run that began after it, also when that run fails.
 */
export function coalesce(task: () => Promise<unknown>): () => Promise<void> {
  let calls = 0;
  let next: Promise<void> | undefined;
  let running: Promise<unknown> = Promise.resolve();
  let isOfFormerWorkspace = watchWorkspace();

  async function run(): Promise<void> {
    let heard = 0;
    for (let pauses = 0; pauses < MOST_PAUSES && heard !== calls; pauses++) {
      heard = calls;
      await sleep(PAUSE);
    }
    if (!isOfFormerWorkspace()) await running;
    next = undefined;
    isOfFormerWorkspace = watchWorkspace();
    running = task().catch(() => {});
    await running;
  }

  return () => {
    calls++;
    next ??= run();
    return next;
  };
}
