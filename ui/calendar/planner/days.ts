/** Which days the planner shows, and what stands on each. */
import { monthWeeks } from '../../core/controls';
import { CalendarDay } from '../../core/time';
import type { CalendarEvent } from '../data/records';
import { wallTimeOf } from './card/times';

export const monthOf = (day: CalendarDay) => `${day.slice(0, 7)}-01` as CalendarDay;

/** The days from Sunday on. */
export function weekOf(day: CalendarDay): CalendarDay[] {
  const sunday = CalendarDay.addDays(day, -new Date(day).getUTCDay());
  return [0, 1, 2, 3, 4, 5, 6].map((n) => CalendarDay.addDays(sunday, n));
}

/** The weeks of a month with those of its neighbours. A week that two months share stands there once. */
export function buildThreeMonthWeeks(month: CalendarDay) {
  const center = monthWeeks(month);
  const weeks = new Map(
    [-1, 0, 1]
      .flatMap((months) => monthWeeks(CalendarDay.addMonths(monthOf(month), months)))
      .map((week) => [week[0], week]),
  );
  const centerStartIdx = [...weeks.keys()].indexOf(center[0]?.[0]);
  return { weeks: [...weeks.values()], centerStartIdx, centerEndIdx: centerStartIdx + center.length };
}

/** What is to be known while a month is shown. The server's days may be others than those of the display zone. */
export function loadPeriod(month: CalendarDay): [from: CalendarDay, to: CalendarDay] {
  const days = buildThreeMonthWeeks(month).weeks.flat();
  return [CalendarDay.addDays(days[0] ?? month, -1), CalendarDay.addDays(days.at(-1) ?? month, 1)];
}

/** The day on which it begins. */
export const dayOf = ({ start, zone }: CalendarEvent, displayZone: string): CalendarDay =>
  wallTimeOf(start, zone ?? displayZone).day;

export const hourOf = (moment: number, zone: string): number =>
  Number(wallTimeOf(moment, zone).clock.slice(0, 2));

const DAY = 86_400_000;
/** No calendar shows more of one entry. */
const MOST_DAYS = 366;

/** A holiday, or a fair from one noon to another: it stands on each of its days, and above their hours. */
export const takesDays = ({ isAllDay, start, end }: CalendarEvent): boolean => isAllDay || end - start >= DAY;

export type EventsByDay = ReadonlyMap<CalendarDay, readonly CalendarEvent[]>;

/** The day on which it begins, or all of them. What ends at midnight is over with the day before. */
function daysOf(event: CalendarEvent, displayZone: string): CalendarDay[] {
  const first = dayOf(event, displayZone);
  if (!takesDays(event)) return [first];
  const last = dayOf({ ...event, start: Math.max(event.start, event.end - 1) }, displayZone);
  const length = Math.min(MOST_DAYS, 1 + CalendarDay.compare(last, first) / DAY);
  return Array.from({ length }, (_, n) => CalendarDay.addDays(first, n));
}

/** Each day's events, what takes whole days first, then by their time. */
export function eventsByDay(events: readonly CalendarEvent[], displayZone: string): EventsByDay {
  const days = new Map<CalendarDay, CalendarEvent[]>();
  const inOrder = events
    .filter(({ start }) => !Number.isNaN(start))
    .toSorted((a, b) => Number(takesDays(b)) - Number(takesDays(a)) || a.start - b.start);
  for (const event of inOrder)
    for (const day of daysOf(event, displayZone)) days.set(day, [...(days.get(day) ?? []), event]);
  return days;
}

/** A day's title where it is written out: "Saturday, December 26". */
export const dayTitle = (day: CalendarDay): string =>
  CalendarDay.format(day, { weekday: 'long', month: 'long', day: 'numeric' });
