/*
 * Checks the arithmetic of the work time count without any timer: durations read and written, the
 * choice between the running count and a new summary, and the anchor kept in sessionStorage.
 * Moments are passed in as numbers around a fixed ten o'clock, so the results do not depend on
 * when the tests run.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { AttendanceStatus, AttendanceSummary } from './records';
import {
  anchorAfter,
  formatWorkTime,
  heldSeconds,
  keepAnchor,
  parseActiveTime,
  readAnchor,
  type WorkTimeAnchor,
} from './work-time';

const TEN = new Date(2026, 2, 2, 10).getTime();

/**
 * `age` is how many seconds ago the summary arrived. While the status stays Working, anchorAfter
 * adds them to the server's figure before it judges the count to be ahead.
 */
const summary = (current_status: AttendanceStatus, active_time?: string, age = 0) =>
  ({ current_status, active_time, received_at: TEN - age * 1000 }) as AttendanceSummary;

/** An anchor that stands for these seconds at ten o'clock. */
const holding = (seconds: number, status: WorkTimeAnchor['status'] = 'Working'): WorkTimeAnchor => ({
  baseSeconds: status === 'Working' ? seconds - 60 : seconds,
  anchorMs: TEN - 60_000,
  status,
  activeTimeKey: '',
});

it.each([
  ['7h 32m', 27_120],
  ['5m', 300],
  ['1h 2m 3s', 3723],
  ['-', 0],
  ['', 0],
])('reads %j as %i seconds', (text, seconds) => expect(parseActiveTime(text)).toBe(seconds));

it.each([
  [0, '00:00:00'],
  [3725, '01:02:05'],
  [360_000, '100:00:00'],
])('writes %i seconds as %s', (seconds, text) => expect(formatWorkTime(seconds)).toBe(text));

describe('a new summary', () => {
  // The limits are exact. At 7600 the count is 150 s ahead of 7440 plus 10 s of age, so it drops
  // to 7450; at 7570 it is just 120 s ahead and stays. On a change of status a lead under 60 s is
  // kept: 7520 stands against 7500 but yields to 7460.
  it.each([
    ['begins the count', null, summary('Working', '2h 5m'), 7500],
    ['moves up a count that lags', holding(7430), summary('Working', '2h 5m'), 7500],
    ['leaves a count that is 60 s behind', holding(7440), summary('Working', '2h 5m'), 7440],
    ['moves down a count that ran ahead, to now', holding(7600), summary('Working', '2h 4m', 10), 7450],
    ['leaves a count that is 120 s ahead', holding(7570), summary('Working', '2h 4m', 10), 7570],
    ['moves down the count of a break', holding(7600, 'On Break'), summary('On Break', '2h 4m', 10), 7440],
    ['without a figure moves nothing', holding(7600), summary('Working', '-'), 7600],
    ['keeps the seconds when a break begins', holding(7520), summary('On Break', '2h 5m'), 7520],
    ['is believed when a break begins a minute ahead', holding(7520), summary('On Break', '2h 4m 20s'), 7460],
    ['is believed when it is ahead at a break', holding(7520), summary('On Break', '2h 5m 30s'), 7530],
    ['without a figure keeps the count at a break', holding(900), summary('On Break', '-'), 900],
    ['ends the count', holding(900), summary('Not Checked In', '8h 1m'), 0],
  ])('%s', (_, anchor, news, seconds) => {
    expect(heldSeconds(anchorAfter(anchor, news, TEN), TEN)).toBe(seconds);
  });
});

describe('the kept anchor', () => {
  beforeEach(() => sessionStorage.clear());

  it('goes on counting after the page was loaded again', () => {
    keepAnchor({ ...holding(3600), baseSeconds: 3600, anchorMs: TEN - 30 * 60_000 });
    expect(heldSeconds(readAnchor(TEN), TEN)).toBe(5400);
  });

  // Eleven hours before ten is 23:00 of the day before: the calendar day decides, not the age of
  // the anchor.
  it.each([
    ['of yesterday', JSON.stringify({ ...holding(3600), anchorMs: TEN - 11 * 3_600_000 })],
    ['that is damaged', '{"baseSeconds":'],
    ['without a time', '{"baseSeconds":3600,"status":"Working"}'],
  ])('is not believed when it is one %s', (_, text) => {
    sessionStorage.setItem('timer_anchor', text);
    expect(readAnchor(TEN)).toBeNull();
  });
});
