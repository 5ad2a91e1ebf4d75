/*
 * Checks the planner's calendar arithmetic on small worked examples: which weeks and days a month
 * needs, on which days an event stands, how high month rows are, and how overlapping items share a
 * column. Events go through `readEvent` first, so the day cases also depend on how stored times
 * are parsed.
 */
import { expect, it, test } from 'vitest';
import type { CalendarDay } from '../../core/time';
import { readEvent } from '../data/read-answers';
import { buildThreeMonthWeeks, eventsByDay, loadPeriod } from './days';
import { placeSideBySide } from './lanes';
import { monthRowHeight } from './MonthView';

const day = (text: string) => text as CalendarDay;

it('lists the weeks of three months, those that two share once', () => {
  // The 31st is deliberate input: months are counted from the first of the month, so a missing 31
  // February cannot shift the result.
  const { weeks, centerStartIdx, centerEndIdx } = buildThreeMonthWeeks(day('2026-03-31'));
  // February fills 4 weeks, March 5 and April 5; the week of 29 March is shared, so 14 - 1 = 13.
  expect(weeks).toHaveLength(13);
  expect([weeks[0]?.[0], weeks.at(-1)?.[6]]).toEqual(['2026-02-01', '2026-05-02']);
  // March 2026 begins on a Sunday; its last week is also the first one of April.
  expect([weeks[centerStartIdx]?.[0], weeks[centerEndIdx - 1]?.[0]]).toEqual(['2026-03-01', '2026-03-29']);
  // One day more on either side of the weeks shown, 1 February to 2 May.
  expect(loadPeriod(day('2026-03-01'))).toEqual(['2026-01-31', '2026-05-03']);
});

it('puts each event on the day on which it begins in the display zone, in the order of time, and what takes days on all of them', () => {
  const at = (id: number, start_time?: string, end_time?: string, all_day = false) => ({
    id,
    start_time,
    end_time,
    all_day,
  });
  // New York is four hours behind UTC here, so 03:59 is still 23:59 on the 12th, while 04:00 is
  // midnight of the 13th. Event 5 has no start and is left out.
  const events = [
    at(1, '2026-03-13 03:59:00'),
    at(2, '2026-03-12 15:00:00'),
    at(3, '2026-03-13 04:00:00'),
    at(4, '2026-03-13 00:00:00', '2026-03-15 00:00:00', true),
    at(5),
    // From 8 in the evening to noon two days later, and over a single midnight.
    at(6, '2026-03-14 00:00:00', '2026-03-15 16:00:00'),
    at(7, '2026-03-15 03:30:00', '2026-03-15 04:30:00'),
  ];
  const days = [...eventsByDay(events.map(readEvent), 'America/New_York')].map(([on, all]) => [
    on,
    all.map(({ id }) => id),
  ]);
  // Days stand in the order in which they were first filled. Events 4 and 6 take whole days and
  // are sorted first, so the 12th comes last. Event 7 crosses midnight but lasts one hour, so it
  // stays on the 14th.
  expect(days).toEqual([
    ['2026-03-13', [4, 6, 3]],
    ['2026-03-14', [4, 6, 7]],
    ['2026-03-15', [6]],
    ['2026-03-12', [2, 1]],
  ]);
});

test.each([
  [900, 5, 131],
  [700, 6, 100],
])('in a window of %i px the %i weeks are %i px high', (height, weeks, row) =>
  expect(monthRowHeight(height, weeks)).toBe(row),
);

it('places items side by side where they meet, and counts those for which there is no room', () => {
  const at = (item: string, start: number, end: number) => ({ item, start, end });
  const { placed, hidden } = placeSideBySide(
    [
      at('alone', 0, 60),
      at('long', 60, 240),
      at('first', 60, 90),
      at('after first', 90, 120),
      ...Array.from({ length: 40 }, (_, n) => at(`${n}`, 600, 630)),
    ],
    3,
  );
  // "alone" ends at 60, just where "long" starts, so they do not share a group. "after first"
  // takes over lane 1, free from 90 on.
  expect(placed.map(({ item, lane, lanes }) => [item, lane, lanes])).toEqual([
    ['alone', 0, 1],
    ['long', 0, 2],
    ['first', 1, 2],
    ['after first', 1, 2],
    ['0', 0, 3],
    ['1', 1, 3],
  ]);
  // Forty items exceed three lanes, so the last lane is kept free and two are placed. The other 38
  // start in the same hour and form one entry.
  expect(hidden).toMatchObject([{ start: 600, items: { length: 38 } }]);
});
