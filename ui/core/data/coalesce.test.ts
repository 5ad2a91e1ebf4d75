/*
 * Checks when a coalesced task starts and when its calls end, on a fake clock that moves only as
 * the tests advance it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sleep } from '../request';
import { coalesce } from './coalesce';

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('runs once for calls that come together, after the last of them', async () => {
  const task = vi.fn(async () => {});
  const call = coalesce(task);
  for (let calls = 0; calls < 10; calls++) {
    void call();
    await pass(100);
  }
  // The last call came at 900 ms. The pause that ends at 1000 still finds new calls, so the run
  // starts at 1250.
  expect(task).not.toHaveBeenCalled();
  await pass(1000);
  expect(task).toHaveBeenCalledOnce();
});

test('runs also while calls do not end, and never twice at a time', async () => {
  let [underWay, most, runs] = [0, 0, 0];
  const call = coalesce(async () => {
    most = Math.max(most, ++underWay);
    runs++;
    await sleep(3000);
    underWay--;
  });
  for (let calls = 0; calls < 200; calls++) {
    void call();
    await pass(100);
  }
  // Calls without end hold the first run back for 8 pauses of 250 ms. Runs then start at 2000,
  // 5000 and so on up to 20000, which makes seven.
  expect([most, runs]).toEqual([1, 7]);
});

test('each call ends with a run that began after it, also when that fails', async () => {
  const begun: number[] = [];
  const call = coalesce(async () => {
    begun.push(Date.now());
    await sleep(1000);
    throw new Error();
  });
  const first = call();
  await pass(500);
  const calledAt = Date.now();
  const second = call();
  await pass(5000);
  await Promise.all([first, second]);
  expect(begun).toHaveLength(2);
  expect(begun[1]).toBeGreaterThan(calledAt);
});
