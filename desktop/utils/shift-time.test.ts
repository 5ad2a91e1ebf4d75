/*
 * Checks the wall-clock text for fixed instants in named zones, and the fall back to this
 * machine's clock where the zone is missing or not known.
 */
import { expect, test, vi } from 'vitest';
import { formatLocal, formatWallClock } from './shift-time';

// The second row guards midnight, which must read 00 and not 24. The London rows lie one second
// apart across the start of summer time, where 00:59:59 is followed by 02:00:00.
test.each([
  ['2026-08-24T09:00:00Z', 'Asia/Karachi', '2026-08-24 14:00:00'],
  ['2026-08-23T19:00:00Z', 'Asia/Karachi', '2026-08-24 00:00:00'],
  ['2026-03-29T00:59:59Z', 'Europe/London', '2026-03-29 00:59:59'],
  ['2026-03-29T01:00:00Z', 'Europe/London', '2026-03-29 02:00:00'],
  ['2026-01-05T18:10:09Z', 'Asia/Kathmandu', '2026-01-05 23:55:09'],
])('%s in %s is %s', (instant, zone, wallClock) => {
  expect(formatWallClock(new Date(instant), zone)).toBe(wallClock);
});

test('without a zone that is known, the clock of this machine holds', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Built from local parts, so the expected text holds in whatever zone the tests run.
  const instant = new Date(2026, 0, 5, 23, 59, 55);
  expect(formatLocal(instant)).toBe('2026-01-05 23:59:55');
  expect(formatWallClock(instant)).toBe('2026-01-05 23:59:55');
  expect(warn).not.toHaveBeenCalled();
  expect(formatWallClock(instant, 'Mars/Olympus')).toBe('2026-01-05 23:59:55');
  expect(warn).toHaveBeenCalledOnce();
});
