/*
 * Runs the pool with real threads, whose script comes from a data URL and needs no file. The tests
 * cover the order of tasks, the counts, failures that a task reports itself, and threads that end
 * in the middle of a task.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WorkerPool } from './WorkerPool';

/** A thread that does what the type of its task says. */
const script = `
  import { parentPort, threadId } from 'node:worker_threads';
  const acts = {
    echo: (data) => ({ status: 'success', result: data }),
    thread: () => ({ status: 'success', result: threadId }),
    refuse: () => ({ status: 'error', error: 'No, thank you' }),
    exit: () => process.exit(3),
    crash: () => void setImmediate(() => { throw new RangeError('Out of range'); }),
  };
  parentPort.on('message', ({ type, data }) => {
    const reply = acts[type](data);
    if (reply) parentPort.postMessage(reply);
  });`;

let pool: WorkerPool;
function open(size: number): void {
  pool = new WorkerPool(new URL(`data:text/javascript,${encodeURIComponent(script)}`), size);
}

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(async () => {
  await pool.terminate();
  vi.restoreAllMocks();
});

test('tasks start in the order in which they came, as many at a time as there are workers', async () => {
  open(2);
  const done: unknown[] = [];
  const tasks = [1, 2, 3, 4, 5].map((n) => pool.execute('echo', n).then((result) => done.push(result)));
  // Read before anything is awaited: execute hands out tasks at once, so two of the five run and 5
  // - 2 = 3 wait.
  expect(pool.getStats()).toMatchObject({
    totalWorkers: 2,
    availableWorkers: 0,
    activeWorkers: 2,
    queuedTasks: 3,
  });
  await Promise.all(tasks);
  // Two threads may finish in either order, so the answers are sorted first.
  expect(done.toSorted()).toEqual([1, 2, 3, 4, 5]);
  // A worker is released before the promise of its task resolves, so both are free by now.
  expect(pool.getStats()).toMatchObject({ availableWorkers: 2, activeWorkers: 0, queuedTasks: 0 });
});

test('a list is answered in its order, and fails with its first failure', async () => {
  open(3);
  expect(await pool.executeParallel('echo', [3, 1, 2])).toEqual([3, 1, 2]);
  expect(await pool.executeParallel('echo', [])).toEqual([]);
  await expect(pool.executeParallel('refuse', [1, 2])).rejects.toThrow('No, thank you');
});

test('a worker that dies fails its own task only, and another takes its place', async () => {
  open(1);
  const before = await pool.execute('thread', null);
  // The one worker takes these in turn. The first two each end its thread, so the third runs in a
  // new one, with another id than before.
  const waiting = [pool.execute('exit', null), pool.execute('crash', null), pool.execute('thread', null)];
  const [left, crashed, after] = await Promise.allSettled(waiting);
  expect(left).toMatchObject({ reason: { message: 'The worker stopped before it had finished' } });
  expect(crashed).toMatchObject({ reason: { message: 'Out of range' } });
  expect(after).toMatchObject({ status: 'fulfilled' });
  expect(after).not.toMatchObject({ value: before });
});

test('what cannot be handed to a thread fails, and its worker stays in use', async () => {
  open(1);
  // postMessage throws for a function, so the thread gets nothing and sends no reply. The worker
  // must still be released, or the next task would wait forever.
  await expect(pool.execute('echo', () => {})).rejects.toThrow('could not be cloned');
  expect(await pool.execute('echo', 'next')).toBe('next');
});
