/*
 * Moves a mocked resource entry against a fake clock, so that the rest `whenAtRest` measures is
 * exact to the millisecond.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { whenAtRest } from './at-rest';

/** When the page has fetched something last. */
let fetchedAt: number;
let start: number;
const atRest = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  start = performance.now();
  fetchedAt = start;
  vi.spyOn(performance, 'getEntriesByType').mockImplementation(
    () => [{ responseEnd: fetchedAt }] as unknown as PerformanceEntryList,
  );
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  atRest.mockReset();
});

test('what can wait begins a second after the page has fetched something last', () => {
  whenAtRest(atRest);
  // The first look, at 1000, finds only 300 ms of rest and waits the 700 that are left: 1700 in
  // all.
  fetchedAt = start + 700;
  vi.advanceTimersByTime(1699);
  expect(atRest).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(atRest).toHaveBeenCalledOnce();
});

test('a page that never rests delays it for ten seconds, and anyone who gives up hears nothing', () => {
  vi.mocked(performance.getEntriesByType).mockImplementation(
    () => [{ responseEnd: performance.now() - 100 }] as unknown as PerformanceEntryList,
  );
  whenAtRest(atRest);
  const giveUp = whenAtRest(atRest);
  // Each look finds 100 ms of rest and waits 900 more, so looks come at 1000, 1900 and so on to
  // 9100, then at 10,000, where the limit ends it.
  vi.advanceTimersByTime(9000);
  giveUp();
  expect(atRest).not.toHaveBeenCalled();
  vi.advanceTimersByTime(3000);
  expect(atRest).toHaveBeenCalledOnce();
});
