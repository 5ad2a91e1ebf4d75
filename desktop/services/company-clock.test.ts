/*
 * Puts the machine's clock wrong in several ways, lets an hour pass and checks which time the
 * company clock gives. `hours` is the shift expected on top of that hour, counted from noon.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { CompanyClock } from './company-clock';

const HOUR = 3_600_000;
const NOON = Date.parse('2026-03-02T12:00:00Z');
let clock: CompanyClock;

/** Sets this machine's clock, which the steady one does not notice. */
const turn = (hours: number) => vi.setSystemTime(Date.now() + hours * HOUR);

beforeEach(() => {
  vi.useFakeTimers({ now: NOON });
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Made after the time is faked, because it notes the current time when it is created.
  clock = new CompanyClock();
});
afterEach(() => vi.useRealTimers());

it.each<[what: string, happens: () => void, hours: number]>([
  ['this machine is right', () => clock.sync(new Date(NOON - 2000).toUTCString()), 0],
  ['it has always been wrong', () => clock.sync(new Date(NOON + 3 * HOUR).toUTCString()), 3],
  ['it is set back', () => turn(-2), 0],
  ['it slept', () => turn(8), 8],
  [
    'it was set forward and a server has answered since',
    () => {
      turn(2);
      // The jump has put `now()` two hours ahead, far beyond the tolerance of 5 s, so this answer
      // sets it back to noon.
      clock.sync(new Date(NOON).toUTCString());
    },
    0,
  ],
  ['an answer has no date', () => clock.sync(null), 0],
])('knows the time when %s', (_, happens, hours) => {
  happens();
  vi.advanceTimersByTime(HOUR);
  expect(clock.now()).toBe(NOON + (hours + 1) * HOUR);
  expect(clock.fromMachine(Date.now())).toBe(clock.now());
});
