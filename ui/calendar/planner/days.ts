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

export type EventsByDay = ReadonlyMap<CalendarDay, readonly CalendarEvent[]>;

/** Each event on the day on which it begins, in the server's order. */
export function eventsByDay(events: readonly CalendarEvent[], displayZone: string): EventsByDay {
  const days = new Map<CalendarDay, CalendarEvent[]>();
  for (const event of events) {
    if (Number.isNaN(event.start)) continue;
    const day = dayOf(event, displayZone);
    days.set(day, [...(days.get(day) ?? []), event]);
  }
  return days;
}

/** A day's title where it is written out: "Saturday, December 26". */
export const dayTitle = (day: CalendarDay): string =>
  CalendarDay.format(day, { weekday: 'long', month: 'long', day: 'numeric' });
