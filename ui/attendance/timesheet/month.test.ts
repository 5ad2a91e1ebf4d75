import { expect, it } from 'vitest';
import type { CalendarDay } from '../../core/time';
import { allEntriesOf, countDaysLeftInYear } from './month';

const days = (dates: Record<string, string>) =>
  Object.fromEntries(Object.entries(dates).map(([day, date]) => [day, { date }]));

it('lists the latest week and day first, and no weekend', () => {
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

it.each([
  [2026, '2026-01-01', 364],
  [2026, '2026-12-30', 1],
  [2026, '2026-12-31', 0],
  [2025, '2026-03-12', 0],
  [2027, '2026-12-31', 365],
])('the last day of %i is this many days after %s', (year, today, left) => {
  expect(countDaysLeftInYear(year, today as CalendarDay)).toBe(left);
});
