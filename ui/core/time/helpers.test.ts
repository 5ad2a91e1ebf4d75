/*
 * Checks the time helpers through their public index, with the clock held at 18:00 UTC on
 * Wednesday, 15 January 2025, and London as the display zone. Tests that need another moment or
 * zone set it first. The helpers read the zone from storage at each call, so no provider is
 * rendered. Most cases sit on an edge: midnight, a change of clocks, a year's end or unreadable
 * text.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  CalendarDay,
  convertShiftTime,
  convertWallTime,
  formatClockTime,
  formatDayDivider,
  formatMessageTime,
  formatTimezoneLabel,
  formatZonedWallTime,
  isPlausibleTimestamp,
  isSameDay,
  normalizeServerTimestamp,
  parseServerTimestamp,
  parseZonedWallTime,
  TIMEZONE_STORAGE_KEY,
  toDayKey,
} from './index';

/**
 * Written as JSON, quotes included, since `getActiveTimezone` parses what it finds.
 */
const displayIn = (zone: string) => localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify(zone));
const at = (now: string) => vi.setSystemTime(new Date(now));
/** Some versions of the locale data put a narrow space before AM and PM. */
const plain = (text: string) => text.replaceAll('\u202f', ' ');

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2025-01-15T18:00:00Z') });
  displayIn('Europe/London');
});
afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
  vi.restoreAllMocks();
});

describe('server timestamps', () => {
  // The blank becomes a T only when seconds follow, so "2025-01-05 15:04" comes back untouched. A
  // text with an offset keeps it, and a missing value gives the frozen present.
  it.each([
    ['2025-01-05 15:04:05', '2025-01-05T15:04:05Z'],
    [' 2025-01-05 15:04:05.123 ', '2025-01-05T15:04:05.123Z'],
    ['2025-01-05T15:04:05', '2025-01-05T15:04:05Z'],
    ['2025-01-05T15:04:05+02:00', '2025-01-05T15:04:05+02:00'],
    ['2025-01-05T15:04:05-0200', '2025-01-05T15:04:05-0200'],
    ['2025-01-05 15:04', '2025-01-05 15:04'],
    [undefined, '2025-01-15T18:00:00.000Z'],
  ])('%j reads as %j', (value, iso) => {
    expect(normalizeServerTimestamp(value)).toBe(iso);
  });

  it('without a value are none, and only those of a living company are believed', () => {
    expect(parseServerTimestamp('')).toBeNull();
    // The year must lie strictly between 1970 and 2100, so June 1970 is already out. "soon" and
    // null give NaN, which fails both comparisons.
    const believed = ['2025-01-05 15:04:05', '1970-06-01 00:00:00', '2100-06-01 00:00:00', 'soon', null];
    expect(believed.map(isPlausibleTimestamp)).toEqual([true, false, false, false, false]);
  });
});

describe('the time of a message', () => {
  // Sent times are UTC. A minute ahead counts as "Just now", and exactly 60 minutes turns to the
  // clock time. 04:59 UTC is 23:59 of the day before in New York; 18:20 UTC is 00:05 of the next
  // day in Kathmandu, the day it still is there at 17:00 UTC.
  it.each([
    ['America/New_York', '2025-01-15 17:59:30', 'Just now'],
    ['America/New_York', '2025-01-15 18:01:00', 'Just now'],
    ['America/New_York', '2025-01-15 17:01:00', '59m ago'],
    ['America/New_York', '2025-01-15 17:00:00', '12:00 PM'],
    ['America/New_York', '2025-01-15 04:59:00', 'Yesterday 11:59 PM'],
    ['America/New_York', '2025-01-12 20:05:00', 'Sun 3:05 PM'],
    ['America/New_York', '2025-01-05 20:05:00', 'Jan 5, 3:05 PM'],
    ['America/New_York', '2025-01-01 04:00:00', 'Dec 31, 2024, 11:00 PM'],
    ['Asia/Kathmandu', '2025-01-14 18:20:00', '12:05 AM'],
  ])('in %s of %s is %s', (zone, sent, text) => {
    displayIn(zone);
    at(zone === 'Asia/Kathmandu' ? '2025-01-15T17:00:00Z' : '2025-01-15T18:00:00Z');
    expect(plain(formatMessageTime(sent))).toBe(text);
  });

  // The minutes are tested before the day, so 23:50 seen at 00:10 is not "Yesterday".
  it('counts minutes across midnight', () => {
    at('2025-01-15T00:10:00Z');
    expect(formatMessageTime('2025-01-14 23:50:00')).toBe('20m ago');
  });

  it('calls yesterday what was yesterday in the first hour after a day of 23 hours', () => {
    displayIn('America/New_York');
    // It is 00:30 on 11 March in New York. Going back 24 hours would reach 23:30 on 9 March and
    // skip the short day, so yesterday has to be found by calendar day.
    at('2024-03-11T04:30:00Z');
    expect(plain(formatMessageTime('2024-03-10 19:05:00'))).toBe('Yesterday 3:05 PM');
    expect(formatDayDivider('2024-03-10 04:45:00')).toBe('Saturday, Mar 9');
  });

  it('is empty and told to the console when it cannot be read', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    expect(formatMessageTime('1970-01-01 00:00:00')).toBe('');
    expect(formatDayDivider('soon')).toBe('');
    expect(warn.mock.calls).toEqual([
      ['[timezone] Invalid date string:', '1970-01-01 00:00:00'],
      ['[timezone] Invalid date string for divider:', 'soon'],
    ]);
  });
});

// 00:30 on the 16th is tomorrow in London and still reads "Today". Three days back gets the long
// weekday, ten days the short one, and the year appears only when it differs.
it.each([
  ['2025-01-15 00:00:00', 'Today'],
  ['2025-01-16 00:30:00', 'Today'],
  ['2025-01-14 23:59:00', 'Yesterday'],
  ['2025-01-12 09:00:00', 'Sunday, Jan 12'],
  ['2025-01-05 09:00:00', 'Sun, Jan 5'],
  ['2023-01-05 09:00:00', 'Thu, Jan 5, 2023'],
])('the divider over messages of %s says %s', (sent, label) => {
  expect(formatDayDivider(sent)).toBe(label);
});

// Kolkata is 5:30 ahead of UTC. A bare "09:00" is read as UTC and becomes 2:30 PM; text that is no
// time comes back trimmed.
it.each([
  ['2025-01-05 15:04:05', '8:34 PM'],
  ['2025-01-05T15:04:05+02:00', '6:34 PM'],
  ['09:00', '2:30 PM'],
  ['12:30 am', '6:00 AM'],
  ['1:15 PM', '6:45 PM'],
  [' late ', 'late'],
  ['', ''],
])('the clock time %j is %j in Kolkata', (value, text) => {
  displayIn('Asia/Kolkata');
  expect(plain(formatClockTime(value))).toBe(text);
});

// Months count from 0, so month 6 is July: 09:00 in Karachi is 04:00 UTC, which London's summer
// time shows as 5:00 AM. The text ending in Z is no readable shift clock, so it is taken as a
// server time and the shift zone plays no part.
it.each([
  ['09:00', 'Asia/Karachi', undefined, '4:00 AM'],
  ['09:00', 'Asia/Karachi', { year: 2025, month: 6, day: 1 }, '5:00 AM'],
  ['2025-07-01 09:00:00 pm', 'Asia/Kathmandu', undefined, '4:15 PM'],
  ['2025-07-01T09:00:00Z', 'Asia/Karachi', undefined, '10:00 AM'],
  ['flexible', 'Asia/Karachi', undefined, 'flexible'],
  ['09:00', null, undefined, '09:00'],
])('the shift time %j of %s is shown in London as %s', (value, zone, date, text) => {
  expect(plain(convertShiftTime(value, zone, date))).toBe(text);
});

describe('wall times', () => {
  // "noon" does not match the clock pattern and counts as midnight in London, which is 20:30 of
  // the day before in St. John's.
  it.each([
    ['9:30', 'Asia/Kolkata', '2025-01-15 15:00:00'],
    ['0:00', 'Europe/London', '2025-01-15 00:00:00'],
    ['noon', 'America/St_Johns', '2025-01-14 20:30:00'],
  ])('%s in London is %s time %s', (clock, zone, wall) => {
    expect(convertWallTime(new Date('2025-01-15T12:00:00Z'), clock, zone)).toBe(wall);
  });

  // Seconds are dropped from a wall time, and an offset in the text outweighs the zone given. The
  // fraction in "09:00:00.5" keeps it from being a wall time, so it is read as server UTC.
  it.each([
    ['2025-07-01 09:00', 'Asia/Kolkata', '2025-07-01T03:30:00.000Z'],
    ['2025-07-01T09:00:59', undefined, '2025-07-01T08:00:00.000Z'],
    ['2025-07-01 09:00:00+0530', 'America/New_York', '2025-07-01T03:30:00.000Z'],
    ['2025-07-01T09:00:00.5', 'America/New_York', '2025-07-01T09:00:00.500Z'],
    ['2025-13-01 09:00', undefined, undefined],
    ['2025-07-01 24:00', undefined, undefined],
    ['1969-07-01 09:00', undefined, undefined],
    ['tomorrow', undefined, undefined],
    ['  ', undefined, undefined],
  ])('%j of zone %s is the moment %s', (text, zone, iso) => {
    expect(parseZonedWallTime(text, zone)?.toISOString()).toBe(iso);
  });

  it('are written in the display zone', () => {
    expect(plain(formatZonedWallTime('2025-01-05 20:35', 'Asia/Kolkata'))).toBe('January 5, 2025 at 3:05 PM');
    expect(formatZonedWallTime('never')).toBe('');
    // Naming a month brings in the year rule, so only the day in 2026 carries its year. The
    // default styles name no month and are left alone.
    const day = { month: 'short', day: 'numeric' } as const;
    const days = ['2025-12-31 23:59', '2026-01-01 00:00'].map((text) =>
      formatZonedWallTime(text, 'UTC', day),
    );
    expect(days).toEqual(['Dec 31', 'Jan 1, 2026']);
  });
});

// In January New York stands at GMT-5. A zone that does not exist is returned as it was given.
it('names zones with their offset of the season', () => {
  const zones = [
    'America/New_York',
    'Asia/Kolkata',
    'America/St_Johns',
    'America/Indiana/Knox',
    'Mars/Olympus',
  ];
  expect(zones.map(formatTimezoneLabel)).toEqual([
    'New York, USA (GMT-5)',
    'Mumbai / Delhi, India (GMT+5:30)',
    "St. John's, Canada (GMT-3:30)",
    'Knox (GMT-6)',
    'Mars/Olympus',
  ]);
});

describe('a calendar day', () => {
  // The cast only satisfies the type checker: a text that `parse` refuses would still be null
  // here.
  const day = (text: string) => CalendarDay.parse(text) as CalendarDay;

  it('is read only from a day that exists, never from a moment', () => {
    const texts = ['2024-02-29', '2025-02-29', '2025-13-01', '2025-1-5', '2025-01-05T00:00:00Z', '', null];
    expect(texts.map(CalendarDay.parse)).toEqual(['2024-02-29', null, null, null, null, null, null]);
  });

  // London's clocks change on 2024-03-31, yet one day later is 1 April, because days are added in
  // UTC. Thirteen months before March 2025 is February 2024, where the 31st is cut to the leap
  // day.
  it('moves across clock changes, months and leap days by whole days', () => {
    expect(CalendarDay.addDays(day('2024-02-28'), 2)).toBe('2024-03-01');
    expect(CalendarDay.addDays(day('2024-03-31'), 1)).toBe('2024-04-01');
    expect(CalendarDay.addDays(day('2025-01-01'), -1)).toBe('2024-12-31');
    expect(CalendarDay.addMonths(day('2025-01-31'), 1)).toBe('2025-02-28');
    expect(CalendarDay.addMonths(day('2025-12-05'), 1)).toBe('2026-01-05');
    expect(CalendarDay.addMonths(day('2025-03-31'), -13)).toBe('2024-02-29');
  });

  // At 18:00 UTC it is 07:00 on the 15th in Pago Pago and 07:00 on the 16th in Auckland.
  // Formatting a calendar day uses UTC, so neither zone shifts it.
  it('is the same day in every zone, and today is the display zone’s', () => {
    for (const [zone, today] of [
      ['Pacific/Pago_Pago', '2025-01-15'],
      ['Pacific/Auckland', '2025-01-16'],
    ] as const) {
      displayIn(zone);
      expect(CalendarDay.today()).toBe(today);
      expect(CalendarDay.format(day('2025-01-05'))).toBe('Jan 5, 2025');
    }
  });

  it('sorts from the earliest on', () => {
    const days = ['2025-01-10', '2024-12-31', '2025-01-09'].map(day);
    expect(days.sort(CalendarDay.compare)).toEqual(['2024-12-31', '2025-01-09', '2025-01-10']);
  });

  it('keys moments by their day in the display zone', () => {
    displayIn('Australia/Lord_Howe');
    // Lord Howe is 11 hours ahead in January, so 13:00 UTC is its midnight and one second parts
    // two days.
    const [before, after] = [new Date('2025-01-05T12:59:59Z'), new Date('2025-01-05T13:00:00Z')];
    expect([toDayKey(before), toDayKey(after)]).toEqual(['2025-01-05', '2025-01-06']);
    expect(isSameDay(before, after)).toBe(false);
  });
});
