/*
 * Checks how submitted summaries are grouped by their displayed date, and how a shift's wall-clock
 * time is turned into the display zone, which is set to UTC before each test.
 */
import { beforeEach, expect, it } from 'vitest';
import { TIMEZONE_STORAGE_KEY } from '../../core/time';
import type { DailySummaryEntry } from '../timesheet/client';
import { byDate, timeOfEntry } from './entries';

const entry = (more: Partial<DailySummaryEntry>): DailySummaryEntry => ({
  id: 1,
  summary_text: '<p>Done</p>',
  submitted_at: '2026-03-11 13:30:00',
  submitted_at_formatted: 'Wednesday, March 11, 2026',
  ...more,
});

beforeEach(() => localStorage.setItem(TIMEZONE_STORAGE_KEY, '"UTC"'));

// B comes again after A, yet its group stays first: a Map keeps a key at the place of its first
// insertion.
it('groups the summaries of a date in the order in which they came', () => {
  const list = ['B', 'A', 'B'].map((date, id) => entry({ id, submitted_at_formatted: date }));
  const ids = byDate(list).map(([date, entries]) => [date, ...entries.map(({ id }) => id)]);
  expect(ids).toEqual([
    ['B', 0, 2],
    ['A', 1],
  ]);
});

// 18:30 in Karachi, five hours ahead of UTC, is 13:30 UTC; 09:30 in New York is the same time of
// day only with the summer offset of four hours.
it.each([
  ['18:30:00', 'Asia/Karachi', '1:30 PM'],
  ['2026-03-11 6:30 pm', 'Asia/Karachi', '1:30 PM'],
  // Summer time began in New York on 8 March 2026.
  ['09:30', 'America/New_York', '1:30 PM'],
  ['18:30:00', undefined, '18:30:00'],
  ['18:30:00', 'Nowhere/Land', '18:30:00'],
  [undefined, 'Asia/Karachi', ''],
])('the time %j of the shift in %s is shown as %j', (submitted_at_time, zone, shown) => {
  expect(timeOfEntry(entry({ submitted_at_time }), zone)).toBe(shown);
});

it('shows the time also where nobody knows the date', () => {
  const undated = entry({ submitted_at: 'yesterday', submitted_at_time: '18:30' });
  expect(timeOfEntry(undated, 'Asia/Karachi')).toBe('1:30 PM');
});
