/*
 * Plays a working day through the attendance endpoints on a moved clock, and checks how a past
 * month is split into weeks. The clock's offsets count from the real time and not from each other,
 * so each step is given as the morning plus some hours.
 */
import { expect, test } from 'vitest';
import { testCompany } from '../testing';
import { dayAfter, instantOf, wallClock } from '../time';

const server = testCompany();
const { ask, signIn } = server;
const HOUR = 3_600_000;

test('a day from check-in to check-out, as the summary tells it', async () => {
  // Tomorrow at 08:00 in London is a day on which nothing has been recorded yet, whatever the hour
  // at which the test runs.
  const tomorrow = dayAfter(wallClock(new Date(), 'Europe/London').date, 1);
  const morning = instantOf(tomorrow, '08:00:00', 'Europe/London').getTime() - Date.now();
  await server.controls.moveClock(morning);
  const token = await signIn();
  const summary = async () => (await ask('GET', '/current-summary', undefined, token)).body.data;
  const act = async (path: string) => (await ask('POST', path, undefined, token)).status;

  expect(await summary()).toMatchObject({ is_checkedout: true, active_time: '-', check_in: null });
  expect(await act('/break/start')).toBe(422);
  expect(await act('/check-in')).toBe(200);
  expect(await act('/check-in')).toBe(422);
  await server.controls.moveClock(morning + 2 * HOUR);
  expect(await act('/break/start')).toBe(200);
  await server.controls.moveClock(morning + 2.5 * HOUR);
  // Two and a half hours after check-in, the running break of 30 minutes is already taken off.
  expect(await summary()).toMatchObject({ is_break: true, active_time: '2h 0m', total_break_minutes: 30 });
  expect(await act('/break/end')).toBe(200);
  await server.controls.moveClock(morning + 4 * HOUR);
  expect(await act('/check-out')).toBe(200);
  // Four hours passed between check-in and check-out; the active time is that less the break of
  // half an hour.
  expect(await summary()).toMatchObject({
    is_checkedout: true,
    is_break: false,
    check_in: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
    active_time: '3h 30m',
    session_time: '4h 0m',
  });
});

test('the timesheet of a past month has its weeks from the first working day on', async () => {
  const path = '/get-yearly-summary?month=3&year=2026';
  const { March } = (await ask('GET', path, undefined, await signIn())).body['2026'];
  // The month begins on a Sunday.
  expect(Object.keys(March)).toEqual(['week1', 'week2', 'week3', 'week4', 'week5', '__monthly_summary']);
  expect(March.week1.Monday).toMatchObject({ date: '2 Mar', status: 'Present' });
  expect(March.week5.Tuesday.date).toBe('31 Mar');
  // London keeps winter time on the 27th and summer time on the 30th; the timeline is written in UTC.
  const checkIns = [March.week4.Wednesday, March.week5.Monday].map((day) =>
    day.timeline[0].time.slice(0, 13),
  );
  expect(checkIns).toEqual(['2026-03-25 08', '2026-03-30 07']);
  // March 2026 has 22 days from Monday to Friday, and 22 times 8 hours make 176.
  expect(March.__monthly_summary.required_time).toBe('176h 0m');
});
