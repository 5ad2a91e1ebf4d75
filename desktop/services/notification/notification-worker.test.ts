/*
 * Runs the worker's script inside the test, with a plain event emitter as its port. Messages are
 * emitted on the port by hand, and the types of the answers are collected in `heard`.
 */
import { EventEmitter } from 'node:events';
import { expect, it, vi } from 'vitest';

const manager = vi.hoisted(() => ({ port: undefined as unknown as EventEmitter, heard: [] as string[] }));
vi.mock('node:worker_threads', () => {
  manager.port = Object.assign(new EventEmitter(), {
    postMessage: ({ type }: { type: string }) => manager.heard.push(type),
  });
  return { parentPort: manager.port };
});

it('reminds of the queue every two seconds while there is one', async () => {
  vi.useFakeTimers();
  // The import runs the script, so it has to follow the faking of the timers.
  await import('./notification-worker');
  vi.advanceTimersByTime(10_000);
  expect(manager.heard).toEqual(['READY']);
  manager.port.emit('message', { type: 'QUEUE_SIZE', size: 1 });
  // A second size must neither add a timer nor restart the first: the reminders come at 2 s and 4
  // s.
  manager.port.emit('message', { type: 'QUEUE_SIZE', size: 2 });
  vi.advanceTimersByTime(4000);
  manager.port.emit('message', { type: 'QUEUE_CLEARED' });
  vi.advanceTimersByTime(10_000);
  expect(manager.heard).toEqual(['READY', 'PROCESS_QUEUE', 'PROCESS_QUEUE']);
});
