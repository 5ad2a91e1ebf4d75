import { getActiveTimezone } from './active-zone';
import { type FormatOptions, formatterFor } from './formatters';
import type { Instant } from './zoned';

declare const day: unique symbol;

/**
 * A day of the calendar without a time, such as a due date: "2025-01-05". It is the same day in every zone, so it is
 * never made a `Date`. Equal days are equal texts.
 */
export type CalendarDay = string & { readonly [day]: true };

const midnightUtc = (day: CalendarDay) => Date.parse(`${day}T00:00:00Z`);
const fromMidnightUtc = (milliseconds: number) =>
  new Date(milliseconds).toISOString().slice(0, 10) as CalendarDay;

export const CalendarDay = {
  /** Reads YYYY-MM-DD; any other text and a day that no calendar has give null. */
  parse(text: string | null | undefined): CalendarDay | null {
    if (!text || !/^\d{4}-\d{2}-\d{2}$/.test(text)) return null;
    const milliseconds = midnightUtc(text as CalendarDay);
    // 30 February would quietly become a day in March.
    return !Number.isNaN(milliseconds) && fromMidnightUtc(milliseconds) === text
      ? (text as CalendarDay)
      : null;
  },

  /** The day that a moment falls on in a zone, the display zone unless another is given. */
  at(instant: Instant, zone = getActiveTimezone()): CalendarDay {
    const numeric = { year: 'numeric', month: '2-digit', day: '2-digit' } as const;
    return formatterFor(zone, numeric, 'en-CA').format(instant) as CalendarDay;
  },

  today(zone = getActiveTimezone()): CalendarDay {
    return CalendarDay.at(Date.now(), zone);
  },

  addDays(day: CalendarDay, days: number): CalendarDay {
    return fromMidnightUtc(midnightUtc(day) + days * 86_400_000);
  },

  /** The same day of another month, or that month's last day when it is shorter. */
  addMonths(day: CalendarDay, months: number): CalendarDay {
    const [year, month, date] = day.split('-').map(Number) as [number, number, number];
    const daysInMonth = new Date(Date.UTC(year, month + months, 0)).getUTCDate();
    return fromMidnightUtc(Date.UTC(year, month - 1 + months, Math.min(date, daysInMonth)));
  },

  /** Negative when `a` is the earlier day, 0 for the same day; sorts a list from the earliest on. */
  compare(a: CalendarDay, b: CalendarDay): number {
    return midnightUtc(a) - midnightUtc(b);
  },

  /** en-US text, such as "Jan 5, 2025". */
  format(day: CalendarDay, options: FormatOptions = { dateStyle: 'medium' }): string {
    return formatterFor('UTC', options).format(midnightUtc(day));
  },
};

/** True when both moments fall on the same day in the display zone. */
export function isSameDay(a: Instant, b: Instant): boolean {
  return toDayKey(a) === toDayKey(b);
}

export function toDayKey(instant: Instant): CalendarDay {
  return CalendarDay.at(instant);
}

/** For a day written by its month: the year belongs to it when it is not the present one. */
export function yearUnlessThisYear(instant: Instant, zone = getActiveTimezone()): FormatOptions {
  const isThisYear = CalendarDay.at(instant, zone).slice(0, 4) === CalendarDay.today(zone).slice(0, 4);
  return isThisYear ? {} : { year: 'numeric' };
}

export function isTodayInZone(instant: Instant, zone: string): boolean {
  return CalendarDay.at(instant, zone) === CalendarDay.today(zone);
}

export function isYesterdayInZone(instant: Instant, zone: string): boolean {
  return CalendarDay.at(instant, zone) === CalendarDay.addDays(CalendarDay.today(zone), -1);
}
