/*
 * Checks how a planner card's wall-clock times become moments and back, and what a card sends to
 * the server. Cards are built by hand, made through the functions for new items, or opened from
 * raw events by way of `readEvent` and `openedItem`. `spanOf` then gives their moments, or
 * `payloadOf` the fields that are sent. The functions that choose a start, end or type return only
 * the changed fields, so the tests spread these over the card before measuring it. The current
 * moment is passed in as a number, so no result hangs on the machine's clock.
 */
import { describe, expect, it, test } from 'vitest';
import type { CalendarDay } from '../../../core/time';
import { readEvent } from '../../data/read-answers';
import {
  chooseEnd,
  chooseStart,
  chooseType,
  isUnsaved,
  mayChange,
  newItemAtHour,
  newItemOnDay,
  openedItem,
  type PlannerCard,
  type Refusal,
  spanOf,
} from './card';
import { payloadOf } from './payload';

const day = (text: string) => text as CalendarDay;
const iso = (moment: number) => new Date(moment).toISOString().slice(0, 16);
/**
 * Splits at the blank. A text that ends in the blank, such as `2026-03-10 `, gives an empty clock,
 * which on a card means that there is no end.
 */
const wall = (text: string) => {
  const [date = '', clock = ''] = text.split(' ');
  return { day: day(date), clock };
};

/**
 * Without an `item` in `more` this is a new item, so `spanOf` works from the wall times. The
 * blanks in the title are there to be trimmed by `payloadOf`.
 */
const aCard = (zone: string, start: string, end: string, more: Partial<PlannerCard> = {}): PlannerCard => ({
  type: 'meeting',
  title: ' Tea ',
  zone,
  start: wall(start),
  end: wall(end),
  participants: [],
  description: '',
  location: '',
  meetingLink: '',
  reminders: [],
  ...more,
});

describe('a day and a clock time of the display zone reach the server in the zone of the shift', () => {
  // The columns are display zone, chosen start, zone of the shift, expected start and the zone it
  // is written in. Midnight in Kathmandu, at UTC+5:45, is 18:15 UTC of the day before and so 10:15
  // in Los Angeles.
  it.each([
    ['Asia/Dubai', '2026-03-10 09:00', 'Asia/Dubai', '2026-03-10 09:00:00', 'Asia/Dubai'],
    ['Asia/Dubai', '2026-03-10 09:00', 'UTC', '2026-03-10 05:00:00', 'UTC'],
    ['America/New_York', '2026-07-01 00:00', 'Asia/Karachi', '2026-07-01 09:00:00', 'Asia/Karachi'],
    ['America/New_York', '2026-07-01 23:45', 'Asia/Karachi', '2026-07-02 08:45:00', 'Asia/Karachi'],
    ['Pacific/Auckland', '2026-07-01 00:15', 'America/New_York', '2026-06-30 08:15:00', 'America/New_York'],
    [
      'Asia/Kathmandu',
      '2026-01-01 00:00',
      'America/Los_Angeles',
      '2025-12-31 10:15:00',
      'America/Los_Angeles',
    ],
    // New York changes its clocks three weeks before London.
    ['America/New_York', '2026-03-07 09:00', 'Europe/London', '2026-03-07 14:00:00', 'Europe/London'],
    ['America/New_York', '2026-03-09 09:00', 'Europe/London', '2026-03-09 13:00:00', 'Europe/London'],
    // London shows the hour from 1 to 2 twice: only UTC says which one is meant.
    ['America/New_York', '2026-10-24 20:30', 'Europe/London', '2026-10-25 00:30:00', 'UTC'],
    ['America/New_York', '2026-10-24 21:30', 'Europe/London', '2026-10-25 01:30:00', 'UTC'],
    ['America/New_York', '2026-10-24 22:30', 'Europe/London', '2026-10-25 02:30:00', 'Europe/London'],
  ])('%s %s for %s', (display, start, shift, start_time, timezone) => {
    // The end has a day but no clock, so `spanOf` lets it fall on the start and all three times
    // sent must be equal.
    const payload = payloadOf(aCard(display, start, `${start.slice(0, 10)} `), shift);
    expect(payload).toMatchObject({ start_time, end_time: start_time, scheduled_at: start_time, timezone });
  });
});

describe('an item that is opened and saved again stays where it is', () => {
  // These run from UTC-10 to UTC+14, so one moment can fall on different days.
  const zones = [
    'Pacific/Honolulu',
    'America/New_York',
    'Europe/London',
    'Asia/Karachi',
    'Pacific/Kiritimati',
  ];
  it.each([
    '2026-03-12 00:00:00',
    '2026-03-12 23:59:00',
    // Around the changes of the clock in New York and in London, within the hours that are shown twice as well.
    '2026-03-08 06:59:00',
    '2026-03-08 07:00:00',
    '2026-03-29 00:59:00',
    '2026-03-29 01:00:00',
    '2026-10-25 00:30:00',
    '2026-10-25 01:30:00',
    '2026-11-01 05:30:00',
    '2026-11-01 06:30:00',
  ])('%s', (start_time) => {
    // The appended Z makes the text count as UTC. Without it the machine's own zone would decide.
    const start = Date.parse(`${start_time.replace(' ', 'T')}Z`);
    // 0 gives an item without an end, 3000 one that lasts two days and two hours.
    for (const zone of zones)
      for (const minutes of [0, 15, 90, 3000]) {
        const end = start + minutes * 60_000;
        const event = { id: 1, title: 'Tea', start_time, end_time: new Date(end).toISOString() };
        // Nobody has touched the times, so `spanOf` returns the stored moments. Worked out from
        // the clock, 01:30 in London on 2026-10-25 could be either 00:30 or 01:30 UTC.
        expect(spanOf(openedItem(readEvent(event), zone))).toMatchObject({ start, end });
      }
  });
});

test('a whole day is the same day in every zone', () => {
  const event = { id: 1, all_day: true, start_time: '2026-03-12 00:00:00', end_time: '2026-03-13 00:00:00' };
  // Taken as a moment, midnight UTC would be 14:00 on 2026-03-11 in Honolulu.
  for (const zone of ['Pacific/Honolulu', 'Pacific/Kiritimati'])
    expect(openedItem(readEvent(event), zone).start.day).toBe('2026-03-12');
});

describe('an end at or before its start is on the next day', () => {
  // Gives the start in UTC and the length in minutes.
  const span = (card: PlannerCard) => {
    const { start, end } = spanOf(card);
    return [iso(start), (end - start) / 60_000];
  };
  const evening = aCard('Europe/London', '2026-03-12 23:00', '2026-03-12 23:45');
  // A new start carries the end along: from 23:00 to 23:45 the end goes from 23:45 to 00:30 of the
  // next day, still 45 minutes.
  it.each<[string, Partial<PlannerCard>, string, number]>([
    ['ends at midnight', chooseEnd.clock(evening, '00:00'), '2026-03-12T23:00', 60],
    ['ends as it begins', chooseEnd.clock(evening, '23:00'), '2026-03-12T23:00', 1440],
    ['begins in the last quarter', chooseStart.clock(evening, '23:45'), '2026-03-12T23:45', 45],
    ['begins in the morning', chooseStart.clock(evening, '08:00'), '2026-03-12T08:00', 45],
    // The night in which London loses an hour.
    ['is moved', chooseStart.dayOfMeeting(evening, day('2026-03-28')), '2026-03-28T23:00', 45],
  ])('when it %s', (_, change, start, minutes) => {
    expect(span({ ...evening, ...change })).toEqual([start, minutes]);
  });

  it('but not where the clocks skip its start', () => {
    // 02:30 does not exist that night and is taken as 07:30 UTC, which is 03:30 there. The end at
    // 03:00 is 07:00 UTC, before it, so the 30 minutes read off the clocks are added to the start.
    const night = aCard('America/New_York', '2026-03-08 02:30', '2026-03-08 03:00');
    expect(span(night)).toEqual(['2026-03-08T07:30', 30]);
  });

  it.each([
    // The night in which New York shows the hour from 1 to 2 twice.
    ['00:45', '01:45', 60],
    ['01:15', '01:45', 30],
    ['00:45', '02:15', 150],
  ])('and where the clocks go back it lasts from %s to %s %i minutes', (from, to, minutes) => {
    // From 00:45, 90 minutes as read lead to the second 01:15, not to 02:15, so the real moment of
    // the end counts: 150 minutes. To 01:45 the 60 minutes as read fit, and the first 01:45 is
    // meant.
    const night = aCard('America/New_York', `2026-11-01 ${from}`, `2026-11-01 ${to}`);
    expect(span(night)[1]).toBe(minutes);
  });

  it('also for a night that is moved, and for an event whose start passes its end', () => {
    // The end at 01:00 falls on 13 March. Moving the start back 12 days takes the end to 1 March,
    // across the end of the month.
    const night = { ...evening, ...chooseEnd.clock(evening, '01:00') };
    expect(span({ ...night, ...chooseStart.dayOfMeeting(night, day('2026-02-28')) })).toEqual([
      '2026-02-28T23:00',
      120,
    ]);
    const event = { ...evening, type: 'event' } as const;
    expect(span({ ...event, ...chooseStart.dayOfEvent(event, day('2026-03-20')) })).toEqual([
      '2026-03-20T23:00',
      45,
    ]);
    // From the 12th at 23:00 to the 14th at 23:45 are 2925 minutes. As a meeting it keeps the
    // clock 23:45 but on the day of its start, which leaves 45.
    const days = { ...event, ...chooseEnd.day(event, day('2026-03-14')) };
    expect(span({ ...days, ...chooseStart.clock(days, '10:00') })).toEqual(['2026-03-12T10:00', 2925]);
    expect(span({ ...days, ...chooseType(days, 'meeting') })).toEqual(['2026-03-12T23:00', 45]);
    const moved = { ...days, ...chooseStart.dayOfEvent(days, day('2026-03-20')) };
    expect(span(moved)).toEqual(['2026-03-20T23:00', 2925]);
  });
});

describe('a new item', () => {
  const NOW = Date.parse('2026-03-12T10:40:00Z');
  const [today, yesterday] = [day('2026-03-12'), day('2026-03-11')];
  // A refusal is an array without `start`, and its first entry is the title.
  const begun = (made: PlannerCard | Refusal) =>
    'start' in made ? [made.start, made.end].map((time) => `${time.day} ${time.clock}`) : made[0];
  // 790 minutes after 10:40 it is 23:50, so the next quarter is already on the 13th. At 10:45
  // sharp the quarter is not skipped.
  it.each([
    [newItemAtHour(today, 10, 'Europe/London', NOW), ['2026-03-12 10:45', '2026-03-12 11:45']],
    [newItemAtHour(today, 9, 'Europe/London', NOW), 'Cannot create past event'],
    // In New York it is 6:40.
    [newItemAtHour(today, 9, 'America/New_York', NOW), ['2026-03-12 09:00', '2026-03-12 10:00']],
    [newItemAtHour(yesterday, 23, 'Europe/London', NOW), 'Cannot create event'],
    [newItemAtHour(today, 23, 'Europe/London', NOW), ['2026-03-12 23:00', '2026-03-13 00:00']],
    // In Honolulu it is still yesterday.
    [newItemOnDay(yesterday, 'Pacific/Honolulu', NOW - 3_600_000), ['2026-03-11 23:45', '2026-03-12 00:00']],
    [newItemOnDay(yesterday, 'Europe/London', NOW), 'Cannot create event'],
    [newItemOnDay(today, 'Europe/London', NOW), ['2026-03-12 10:45', '2026-03-12 11:00']],
    [newItemOnDay(today, 'Europe/London', NOW + 5 * 60_000), ['2026-03-12 10:45', '2026-03-12 11:00']],
    [newItemOnDay(today, 'Europe/London', NOW + 790 * 60_000), ['2026-03-13 00:00', '2026-03-13 00:15']],
    [newItemOnDay(day('2026-03-20'), 'Europe/London', NOW), ['2026-03-20 10:45', '2026-03-20 11:00']],
  ])('%#', (made, expected) => expect(begun(made)).toEqual(expected));
});

describe('what the server is told', () => {
  const at = ['Europe/London', '2026-03-12 09:00', '2026-03-12 09:30'] as const;
  it('of a new meeting leaves out what is empty', () => {
    const card = aCard(...at, { meetingLink: '  ', reminders: [15, 1] });
    expect(payloadOf(card, 'Europe/London')).toEqual({
      title: 'Tea',
      event_type: 'meeting',
      start_time: '2026-03-12 09:00:00',
      end_time: '2026-03-12 09:30:00',
      scheduled_at: '2026-03-12 09:00:00',
      timezone: 'Europe/London',
      duration: 30,
      platform: 'manual',
      has_reminder: true,
      reminder_minutes_before: [15, 1],
    });
  });

  it('of an event has nothing of a meeting, and what was emptied is told', () => {
    // The stored moments differ from the card's times, so those of the card are sent. Having an
    // item is what makes `payloadOf` send empty fields.
    const item = { id: 7, start: 0, end: 0 };
    const payload = payloadOf(aCard(...at, { type: 'event', callProvider: 'zoom', item }), 'Europe/London');
    expect(payload).toMatchObject({
      description: '',
      location: '',
      participant_ids: [],
      has_reminder: false,
    });
    // The list asks for one match, so its negation holds only if no key matches.
    expect(Object.keys(payload)).not.toEqual(
      expect.arrayContaining([expect.stringMatching(/platform|duration|scheduled_at/)]),
    );
  });
});

describe('an event', () => {
  const OWEN = { id: 103, name: 'Owen' };
  // There is no end time, one participant has no id, and the reminders are a JSON text that mixes
  // numbers and strings.
  const event = readEvent({
    id: 7,
    start_time: '2026-03-12 09:00:00',
    is_meeting: true,
    meeting: { id: 77, platform: 'zoom', join_url: 'https://zoom.test/1', host: OWEN },
    participants: [{ id: 9, employee: { id: 101, name: 'Ines' } }, { name: 'Nobody' }],
    reminder_minutes_before: '[10, "45", 0, 3, 120]',
  });

  it('is read with its host first and the nearest reminders', () => {
    const card = openedItem(event, 'Europe/London');
    // On a tie the smaller choice wins: 10 becomes 5 and 45 becomes 30. Both 0 and 3 become 1,
    // which is kept once, and 120 becomes 60.
    expect(card).toMatchObject({
      type: 'meeting',
      callProvider: 'zoom',
      item: { id: 7, meetingId: 77, meetingLink: 'https://zoom.test/1' },
      end: { clock: '' },
      reminders: [5, 30, 1, 60],
    });
    expect(card.participants.map(({ id, isHost }) => [id, isHost])).toEqual([
      [103, true],
      [101, false],
    ]);
    expect([mayChange(card, 103), mayChange(card, 101)]).toEqual([true, false]);
    // An id below 1 shuts out even the host.
    const outside = openedItem({ ...event, id: -3 }, 'Europe/London');
    expect(mayChange(outside, 103)).toBe(false);
  });

  it('is unsaved once something is changed, a new one once something is written', () => {
    const card = openedItem(event, 'Europe/London');
    expect([isUnsaved(card, card), isUnsaved({ ...card, reminders: [] }, card)]).toEqual([false, true]);
    // The title has to be empty here, as any written text already makes a new card unsaved. A
    // changed type alone does not.
    const fresh = aCard('Europe/London', '2026-03-12 09:00', '2026-03-12 09:30', { title: '' });
    expect([
      isUnsaved({ ...fresh, type: 'event' }, fresh),
      isUnsaved({ ...fresh, location: 'Hall' }, fresh),
    ]).toEqual([false, true]);
  });
});
