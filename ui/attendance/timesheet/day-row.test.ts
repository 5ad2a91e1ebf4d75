/*
 * Checks how a day of the server's timesheet becomes the texts and percentages of a row, with
 * clock times given in the display zone kept in localStorage.
 */
import { beforeEach, expect, it } from 'vitest';
import { TIMEZONE_STORAGE_KEY } from '../../core/time';
import { dayRowOf } from './day-row';
import type { TimesheetDay } from './month';

const showTimesOf = (zone: string) => localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify(zone));
const rowOf = (day: Partial<TimesheetDay>) => dayRowOf({ day: 'Monday', date: '02', ...day }, 3, 2026);

beforeEach(() => showTimesOf('UTC'));

it('says how a day was spent', () => {
  const day = {
    performance_percentage: 81,
    net_minutes: 300,
    break_minutes: 60,
    break_duration: '1h 0m',
    net_work_time: '5h 0m',
    timeline: [
      { type: 'Check-in', time: '2026-03-02 08:11:54' },
      { type: 'Check-in', time: '2026-03-02 10:00:00' },
      { type: 'Check-out', time: null },
    ],
  };
  // The break is 60 of 360 minutes, work and break together, which rounds to 17. Of the two
  // check-ins the first gives the clock-in.
  expect(rowOf(day)).toMatchObject({
    date: 'Monday 02',
    workingPercent: 81,
    breakPercent: 17,
    clockIn: '8:11 AM',
    breakTime: '1h 0m',
    clockOut: 'N/A',
    duration: '5h 0m',
    productivity: '81%',
    isDayOff: false,
  });
});

it('knows a day off, and a day without any figures', () => {
  expect(rowOf({ status: 'Leave' })).toMatchObject({ isDayOff: true, breakPercent: 0, productivity: '0%' });
});

// 13:00 UTC is 8:00 in New York on 6 March, five hours behind, and 9:00 on 9 March, four hours
// behind.
it.each([
  // Summer time began in New York on 8 March 2026.
  ['06', '8:00 AM'],
  ['9 Mar', '9:00 AM'],
])('reads a bare clock time on the day %s, which it belongs to', (date, clockIn) => {
  showTimesOf('America/New_York');
  expect(rowOf({ date, timeline: [{ type: 'Check-in', time: '13:00' }] }).clockIn).toBe(clockIn);
});
