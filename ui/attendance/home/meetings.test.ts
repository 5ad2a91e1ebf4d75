/*
 * Checks which meetings belong to a day, which of them lead at a given time, and the words made
 * from them. Times are written in UTC but judged in New York, four hours behind on that date, so
 * 13:00 is expected as 9:00 AM.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { CalendarEvent } from '../../calendar';
import { type CalendarDay, TIMEZONE_STORAGE_KEY } from '../../core/time';
import { meetingsAt, meetingsOfDay, meetingsTitle, summaryPrompt } from './meetings';

/** Some versions of the locale data put a narrow space before AM and PM. */
const plain = (text: string) => text.replaceAll('\u202f', ' ');

// The zone is stored as JSON, hence the quotes that stringify adds.
beforeEach(() => localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('America/New_York')));

/** A meeting of 12 March, by the clocks of UTC. */
const meeting = (
  id: number,
  start: string,
  end: string,
  more: Partial<CalendarEvent> = {},
): CalendarEvent => ({
  id,
  title: `Meeting ${id}`,
  description: '',
  location: '',
  start: Date.parse(`2026-03-12T${start}:00Z`),
  end: Date.parse(`2026-03-12T${end}:00Z`),
  kind: 'meeting',
  isAllDay: false,
  isOwn: false,
  participants: [],
  reminders: [],
  ...more,
});

it('keeps the meetings that take place on the day in the display zone, in their order', () => {
  // The day runs from 04:00 UTC to 04:00 on the 13th. Meeting 6 ends just as it begins and is out,
  // while 10 reaches into it from the evening before. Number 11 also began earlier, but takes 49
  // hours and so belongs to its first day.
  const events = [
    meeting(1, '16:00', '17:00'),
    meeting(2, '14:00', '15:00', { kind: 'event' }),
    meeting(3, '14:00', '14:30'),
    meeting(4, '14:00', '15:00', { kind: 'other' }),
    meeting(5, '14:00', '15:00', { isAllDay: true }),
    meeting(6, '03:59', '04:00'),
    meeting(10, '03:30', '04:30'),
    meeting(11, '03:30', '15:00', { start: Date.parse('2026-03-10T14:00:00Z') }),
    meeting(7, '04:00', '15:00'),
    meeting(8, '00:00', '01:00', { start: Date.parse('2026-03-13T03:59:00Z') }),
    meeting(9, '14:00', '15:00', { start: Number.NaN }),
  ];
  const day = '2026-03-12' as CalendarDay;
  // Numbers 2 and 3 start together and keep the order they came in, as sorting is stable.
  expect(meetingsOfDay(events, day).map(({ id }) => id)).toEqual([10, 7, 2, 3, 1, 8]);
});

describe('the meetings of a day', () => {
  // Meetings 2 and 3 overlap from 16:30 to 16:45, when both have to lead.
  const events = [
    meeting(1, '13:00', '13:30'),
    meeting(2, '16:00', '16:45'),
    meeting(3, '16:30', '17:00'),
    meeting(4, '18:00', '19:00'),
    meeting(5, '19:00', '20:00'),
  ];
  // A start counts as running and an end no longer does. At 12:00:00 a full 60 minutes are left,
  // so the clock time is shown; at 12:59:40 a third of a minute rounds to 0 and is raised to 1.
  it.each([
    ['12:00:00', [1], 'Next meeting · 9:00 AM', [2, 3]],
    ['12:00:40', [1], 'Next meeting · in 59 min', [2, 3]],
    ['12:59:40', [1], 'Next meeting · in 1 min', [2, 3]],
    ['13:00:00', [1], 'Happening now', [2, 3]],
    ['13:30:00', [2], 'Next meeting · 12:00 PM', [3, 4]],
    ['16:29:00', [2], 'Happening now', [3, 4]],
    ['16:30:00', [2, 3], 'Happening now', [4, 5]],
    ['16:45:00', [3], 'Happening now', [4, 5]],
    ['19:30:00', [5], 'Happening now', []],
    ['20:00:00', [5], 'Summarize your last meeting', []],
  ])('at %s begin with %j: %s', (clock, ids, title, later) => {
    const now = Date.parse(`2026-03-12T${clock}Z`);
    const today = meetingsAt(events, now);
    expect(today.featured.map(({ id }) => id)).toEqual(ids);
    expect(plain(meetingsTitle(today, now))).toBe(title);
    expect(today.later.map((event) => event.id)).toEqual(later);
  });

  it('may be none', () => {
    const now = Date.parse('2026-03-12T12:00:00Z');
    // An empty day has the stage 'over', so the title must look for a meeting first.
    expect(meetingsTitle(meetingsAt([], now), now)).toBe('Meetings');
  });
});

// Without notes, the blanks on both sides of their place remain, hence the two in a row.
it.each([
  ['Who takes the van?', 'today). Agenda/notes: Who takes the van? List decisions'],
  ['', 'today).  List decisions'],
])('asks the assistant about a meeting with the notes %j', (description, part) => {
  const prompt = plain(summaryPrompt(meeting(1, '13:00', '13:30', { description })));
  expect(prompt).toContain('Summarize my meeting "Meeting 1" (9:00 AM–9:30 AM today). ');
  expect(prompt).toContain(`${part} and my action items.`);
});
