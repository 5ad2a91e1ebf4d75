/*
 * Pins the clock and the employee's time zone, then checks that labels and range starts follow the
 * day there and not the day in UTC.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TIMEZONE_STORAGE_KEY } from '../../../core/time';
import { startOf } from '../jump-to-date';
import { formatDayLabel, formatShortDate } from './dates';

beforeEach(() => {
  // Half past midnight in Tokyo.
  vi.useFakeTimers({ now: Date.parse('2025-03-07T15:30:00Z') });
  localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('Asia/Tokyo'));
});
afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

// In Tokyo, nine hours ahead, 15:05 is already 12:05 AM on Mar 8, while 14:30 is still 11:30 PM
// the day before.
test.each([
  ['2025-03-07 15:05:00', 'Today at 12:05 AM', 'Mar 8'],
  ['2025-03-07 14:30:00', 'Yesterday at 11:30 PM', 'Mar 7'],
  ['2023-03-05 00:07:00', 'Mar 5, 2023 at 9:07 AM', 'Mar 5, 2023'],
  ['nonsense', '', ''],
])('%s is %j, or shorter %j', (timestamp, label, date) => {
  expect([formatDayLabel(timestamp), formatShortDate(timestamp)]).toEqual([label, date]);
});

// Midnight of Mar 8 in Tokyo is 15:00 UTC on Mar 7; "week" goes seven days back from it, "month"
// one calendar month.
test.each([
  ['today', '2025-03-07 15:00:00'],
  ['yesterday', '2025-03-06 15:00:00'],
  ['week', '2025-02-28 15:00:00'],
  ['month', '2025-02-07 15:00:00'],
  ['beginning', '2000-01-01 00:00:00'],
] as const)('"%s" begins for the employee at %s', (target, start) => {
  expect(startOf(target)).toBe(start);
});
