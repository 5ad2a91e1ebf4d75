/*
 * Checks the conversion from wall time to UTC, and the list of zones, against real zone rules. The
 * first suite feeds zone, wall time and expected UTC minute through one helper, mostly around
 * clock changes, where a single offset lookup can give the wrong hour. The second suite pins the
 * clock to a winter and a summer day and reads the order of the zones, which shifts with daylight
 * saving.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { getTimezoneOptions, zonedWallTimeToUtc } from './index';

/**
 * Takes "2024-03-10 02:30" and gives back "2024-03-10T07:30": the slice to 16 characters drops
 * seconds, milliseconds and the Z, so rows compare to the minute.
 */
const instant = (wall: string, zone: string) => {
  // Splitting at each non-digit yields the five numbers in argument order. The month stays 1 to
  // 12, as zonedWallTimeToUtc subtracts the 1 itself.
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = wall.split(/\D/).map(Number);
  return new Date(zonedWallTimeToUtc(year, month, day, hour, minute, zone)).toISOString().slice(0, 16);
};

describe('a wall time becomes the moment at which the clocks of the zone show it', () => {
  it.each([
    // Forward on 10 March, back on 3 November.
    ['America/New_York', '2024-03-10 01:59', '2024-03-10T06:59'],
    ['America/New_York', '2024-03-10 02:30', '2024-03-10T07:30'], // never shown: an hour later on the new clocks
    ['America/New_York', '2024-03-10 03:30', '2024-03-10T07:30'],
    ['America/New_York', '2024-03-10 06:59', '2024-03-10T10:59'],
    ['America/New_York', '2024-03-10 07:00', '2024-03-10T11:00'],
    ['America/New_York', '2024-11-03 01:30', '2024-11-03T05:30'], // shown twice: the first
    ['America/New_York', '2024-11-03 02:00', '2024-11-03T07:00'],
    ['America/New_York', '2024-11-03 05:30', '2024-11-03T10:30'],
    ['Europe/London', '2024-03-31 00:59', '2024-03-31T00:59'],
    ['Europe/London', '2024-03-31 01:15', '2024-03-31T01:15'], // never shown
    ['Europe/London', '2024-03-31 02:00', '2024-03-31T01:00'],
    ['Europe/London', '2024-10-27 00:59', '2024-10-26T23:59'],
    ['Europe/London', '2024-10-27 02:00', '2024-10-27T02:00'],
    // East of UTC the doubtful hours lie before the change.
    ['Pacific/Auckland', '2024-09-28 20:00', '2024-09-28T08:00'],
    ['Pacific/Auckland', '2024-09-29 03:00', '2024-09-28T14:00'],
    ['Pacific/Auckland', '2024-04-06 20:00', '2024-04-06T07:00'],
    // Half an hour forward on 6 October, back on 7 April.
    ['Australia/Lord_Howe', '2024-10-06 01:59', '2024-10-05T15:29'],
    ['Australia/Lord_Howe', '2024-10-06 02:30', '2024-10-05T15:30'],
    ['Australia/Lord_Howe', '2024-04-07 01:15', '2024-04-06T14:15'],
    ['Australia/Lord_Howe', '2024-04-07 02:00', '2024-04-06T15:30'],
    ['America/St_Johns', '2024-03-10 03:00', '2024-03-10T05:30'],
    ['America/St_Johns', '2024-11-03 02:30', '2024-11-03T06:00'],
    ['Asia/Kathmandu', '2024-03-10 00:00', '2024-03-09T18:15'],
  ])('%s %s', (zone, wall, utc) => {
    // For New York 02:30 on 10 March, the first offset, -300, gives 07:30Z. There it is -240,
    // which gives 06:30Z, where it is -300 again. No offset leads back to itself, so the later
    // 07:30Z wins.
    expect(instant(wall, zone)).toBe(utc);
  });
});

describe('the zones to choose from', () => {
  // Runs after a failed expectation too, so that the pinned clock does not leak into another test.
  afterEach(() => vi.useRealTimers());

  const ordered = (now: string) => {
    // The clock has to be set before the list is asked for, since the order depends on the current
    // offsets.
    vi.useFakeTimers({ now: new Date(now) });
    return getTimezoneOptions();
  };

  it('are sorted by their offsets of the season', () => {
    const winter = ordered('2025-01-15T12:00Z');
    expect(winter).toHaveLength(119);
    expect(winter.slice(0, 4)).toEqual([
      'Pacific/Pago_Pago',
      'Pacific/Midway',
      'Pacific/Honolulu',
      'America/Anchorage',
    ]);
    expect(winter.slice(-3)).toEqual(['Pacific/Auckland', 'Pacific/Tongatapu', 'Pacific/Chatham']);
    // The end of a slice is exclusive, hence the + 1 that keeps Africa/Abidjan in.
    const atZero = winter.slice(winter.indexOf('UTC'), winter.indexOf('Africa/Abidjan') + 1);
    expect(atZero).toEqual([
      'UTC',
      'Atlantic/Reykjavik',
      'Europe/London',
      'Europe/Dublin',
      'Europe/Lisbon',
      'Africa/Accra',
      'Africa/Abidjan',
    ]);

    const summer = ordered('2025-07-15T12:00Z');
    // In July London stands at +60 minutes while Abidjan stays at 0, so London moves behind it.
    expect(summer.indexOf('Europe/London')).toBeGreaterThan(summer.indexOf('Africa/Abidjan'));
  });
});
