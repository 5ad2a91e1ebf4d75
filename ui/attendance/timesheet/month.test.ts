/*
 * Checks how a month's entries are ordered, how today's work is added to its sums, and how days
 * are counted for weeks and years. The months are small literals, so nothing is requested or
 * rendered.
 */
import { expect, it } from 'vitest';
import type { CalendarDay } from '../../core/time';
import { allEntriesOf, countDaysLeftInYear, countedOn, daysOfWeeks } from './month';

const days = (dates: Record<string, string>) =>
  Object.fromEntries(Object.entries(dates).map(([day, date]) => [day, { date }]));

it('lists the latest week and day first, and no weekend', () => {
  // Week 10 must come before week 2, which fails if the keys are compared as texts. Week 3 has
  // only a Sunday and drops out. In week 1 the 31st and the 1st lie 30 apart, more than 20, which
  // turns their order round.
  const month = {
    week1: days({ Thursday: '1 Jan', Friday: '2 Jan', Wednesday: '31 Dec' }),
    week2: days({ Monday: '05', Friday: '09', Saturday: '10' }),
    week3: days({ Sunday: '18' }),
    week10: days({ Tuesday: '12' }),
    __monthly_summary: {},
  };
  const listed = allEntriesOf(month).map(({ weekNumber, entries }) => [
    weekNumber,
    ...entries.map(({ day, date }) => `${day} ${date}`),
  ]);
  expect(listed).toEqual([
    [10, 'Tuesday 12'],
    [2, 'Friday 09', 'Monday 05'],
    [1, 'Friday 2 Jan', 'Thursday 1 Jan', 'Wednesday 31 Dec'],
  ]);
  expect(allEntriesOf(undefined)).toEqual([]);
});

// The second case stops at Tuesday the 8th: 2 days in that week, and 4 from Tuesday the 1st to
// Friday the 4th.
it.each([
  // It ends on a Monday.
  ['2026-11-12', '2026-12-30', [1, 5, 5, 5, 5]],
  ['2026-12-30', '2026-12-08', [2, 4]],
])('in the month of %s there are until %s days to show of each week: %j', (month, until, days) => {
  expect(daysOfWeeks(month as CalendarDay, until as CalendarDay)).toEqual(days);
});

it('counts today’s work as it is by now, and nothing else', () => {
  const monday = { date: '02 Mar', net_work_time: '2h 5m', break_duration: '10m' };
  const month = {
    week1: { Monday: monday },
    // The week that two months share.
    week5: { Monday: { date: '30 Mar' }, Thursday: { date: '2 Apr', net_work_time: '1h 0m' } },
    __monthly_summary: { total_work_time: '60 H 55 Min', overtime: '0h 59m', required_time: '176h 0m' },
  };
  // The server told 125 minutes for Monday, so 482 adds 357 to the total, but only the 2 minutes
  // beyond 480 to the overtime.
  const today = { date: '2026-03-02' as CalendarDay, minutes: 482, expectedMinutes: 480 };
  expect(countedOn(month, today)).toEqual({
    ...month,
    week1: { Monday: { ...monday, net_work_time: '8h 2m', net_minutes: 482 } },
    __monthly_summary: { total_work_time: '66 H 52 Min', overtime: '1h 1m', required_time: '176h 0m' },
  });
  // The 3rd is a Tuesday that no week holds, so the very same object comes back.
  expect(countedOn(month, { ...today, date: '2026-03-03' as CalendarDay })).toBe(month);
});

it.each([
  [2026, '2026-01-01', 364],
  [2026, '2026-12-30', 1],
  [2026, '2026-12-31', 0],
  [2025, '2026-03-12', 0],
  [2027, '2026-12-31', 365],
])('the last day of %i is this many days after %s', (year, today, left) => {
  expect(countDaysLeftInYear(year, today as CalendarDay)).toBe(left);
});
