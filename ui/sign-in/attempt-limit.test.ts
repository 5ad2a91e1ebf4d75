/*
 * Drives AttemptLimit with made-up times, so no test has to wait; tried turns each attempt into
 * the wait it was given.
 */
import { expect, it } from 'vitest';
import { AttemptLimit } from './attempt-limit';

/**
 * Starts far from 0, the initial time of the last attempt, so the first try begins a new run.
 */
const seconds = (n: number) => 1_000_000 + n * 1000;

/** Tries at each of these seconds; gives the waits that were asked for, and 0 where the attempt went ahead. */
function tried(limit: AttemptLimit, ...at: number[]): number[] {
  return at.map((second) => {
    try {
      limit.count(seconds(second));
      return 0;
    } catch (refusal) {
      const text = (refusal as Error).message;
      const [, wait] = /^Too many login attempts\. Please wait (\d+) seconds\.$/.exec(text) ?? [];
      // A message of another form gives NaN, which matches no expected wait.
      return Number(wait);
    }
  });
}

// In the first row the attempt at 50 locks until 80, so at 67.7 there are 12.3 s left, rounded up
// to 13. A refusal during the lock is not counted.
it.each([
  ['the sixth close attempt locks for 30 s', [0, 10, 20, 30, 40, 50, 67.7], [0, 0, 0, 0, 0, 30, 13]],
  ['soon after the lock the next one locks again', [0, 1, 2, 3, 4, 5, 36], [0, 0, 0, 0, 0, 30, 30]],
  ['a minute of rest starts a new run', [0, 1, 2, 3, 4, 5, 66, 67], [0, 0, 0, 0, 0, 30, 0, 0]],
])('%s', (_, at, waits) => expect(tried(new AttemptLimit(), ...at)).toEqual(waits));

it('does not hold against anyone what was given back or ended in success', () => {
  const limit = new AttemptLimit();
  tried(limit, 0, 1, 2, 3, 4);
  limit.giveBack();
  // Giving one back leaves four: the attempt at 5 is the fifth again, and the one at 6 locks.
  expect(tried(limit, 5, 6)).toEqual([0, 30]);
  limit.end();
  expect(tried(limit, 7)).toEqual([0]);
});
