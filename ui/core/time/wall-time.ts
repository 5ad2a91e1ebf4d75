import { getActiveTimezone } from './active-zone';
import { yearUnlessThisYear } from './calendar-day';
import type { FormatOptions } from './formatters';
import { formatTimeOfDay, normalizeServerTimestamp } from './server-time';
import { formatInZone, getZonedDateParts, type Instant, zonedWallTimeToUtc } from './zoned';

/** A date to read a bare clock time on; what is missing is taken from today's UTC date. */
export interface CalendarDate {
  year?: number;
  /** Counted from 0: January is 0. */
  month?: number;
  day?: number;
}

function dateOrToday({ year, month, day }: CalendarDate = {}): Required<CalendarDate> {
  const now = new Date();
  return {
    year: year ?? now.getUTCFullYear(),
    month: month ?? now.getUTCMonth(),
    day: day ?? now.getUTCDate(),
  };
}

/** Reads "9:05", "09:05:30" and "9:05 pm". */
function readClock(text: string): { hour: number; minute: number; second: number } | null {
  const [, hours, minutes, seconds = 0, half] =
    /^(\d{1,2}):(\d{2})(?::(\d{2}))?\s*(am|pm)?$/i.exec(text) ?? [];
  if (hours === undefined) return null;
  let hour = Number(hours);
  if (half?.toLowerCase() === 'pm' && hour < 12) hour += 12;
  if (half?.toLowerCase() === 'am' && hour === 12) hour = 0;
  return { hour, minute: Number(minutes), second: Number(seconds) };
}

const holdsDate = (text: string) => /\d{4}-\d{2}-\d{2}/.test(text);

/** A server time, or a clock time in UTC, as time of day in the display zone. */
export function formatClockTime(value: string | null | undefined, date?: CalendarDate): string {
  if (!value) return '';
  const text = value.trim();
  if (holdsDate(text)) {
    const instant = new Date(normalizeServerTimestamp(text));
    if (!Number.isNaN(instant.getTime())) return formatTimeOfDay(instant);
  }
  const clock = readClock(text);
  if (!clock) return text;
  const { year, month, day } = dateOrToday(date);
  return formatTimeOfDay(Date.UTC(year, month, day, clock.hour, clock.minute, clock.second));
}

/** A time on the clocks of the employee's shift, as time of day in the display zone. */
export function convertShiftTime(
  value: string | null | undefined,
  shiftZone: string | null | undefined,
  date?: CalendarDate,
  options?: FormatOptions,
): string {
  if (!value) return '';
  const text = value.trim();
  if (!shiftZone) return text;
  const dated = /^(\d{4})-(\d{2})-(\d{2})[ T](.+)$/.exec(text);
  const clock = readClock(dated?.[4] ?? text);
  if (!clock) return holdsDate(text) ? formatClockTime(text, date) : text;
  const { year, month, day } = dated
    ? { year: Number(dated[1]), month: Number(dated[2]) - 1, day: Number(dated[3]) }
    : dateOrToday(date);
  const minute = zonedWallTimeToUtc(year, month + 1, day, clock.hour, clock.minute, shiftZone);
  return formatTimeOfDay(minute + clock.second * 1000, options);
}

/** What the clocks of a zone show at a moment, as the employee API writes it: YYYY-MM-DD HH:MM:SS. */
export function wallTimeAt(instant: Instant, zone = getActiveTimezone()): string {
  const { year, month, day, hour, minute, second } = getZonedDateParts(instant, zone);
  const two = (value: number) => String(value).padStart(2, '0');
  const date = `${String(year).padStart(4, '0')}-${two(month)}-${two(day)}`;
  return `${date} ${two(hour)}:${two(minute)}:${two(second)}`;
}

/**
 * The wall time in the target zone, as YYYY-MM-DD HH:MM:SS, when the clocks of the source zone show `clock` on the
 * day of `date`: its day in the source zone, or with `useLocalDate` on this machine. An unreadable clock is midnight.
 */
export function convertWallTime(
  date: Date,
  clock: string | null | undefined,
  targetZone?: string,
  sourceZone = getActiveTimezone(),
  useLocalDate = false,
): string {
  const { year, month, day } = useLocalDate
    ? { year: date.getFullYear(), month: date.getMonth() + 1, day: date.getDate() }
    : getZonedDateParts(date, sourceZone);
  const [, hour = 0, minute = 0] = /^(\d{1,2}):(\d{2})$/.exec(clock ?? '') ?? [];
  const instant = zonedWallTimeToUtc(year, month, day, Number(hour), Number(minute), sourceZone);
  return wallTimeAt(instant, targetZone ?? sourceZone);
}

/** Reads a wall time of a zone, the display zone unless one is given. A text with its own offset keeps it. */
export function parseZonedWallTime(value: string | null | undefined, zone?: string): Date | null {
  const text = value?.trim();
  if (!text) return null;
  const valid = (instant: Date) => (Number.isNaN(instant.getTime()) ? null : instant);
  if (/(Z|[+-]\d{2}:?\d{2})$/.test(text)) return valid(new Date(text));
  const wall = /^(\d{4})-(\d{2})-(\d{2})[ T](\d{1,2}):(\d{2})(?::\d{2})?$/.exec(text);
  if (!wall) return valid(new Date(normalizeServerTimestamp(text)));
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = wall.slice(1).map(Number);
  const exists =
    year >= 1970 && month >= 1 && month <= 12 && day >= 1 && day <= 31 && hour <= 23 && minute <= 59;
  if (!exists) return null;
  return new Date(zonedWallTimeToUtc(year, month, day, hour, minute, zone ?? getActiveTimezone()));
}

/**
 * The wall time, read as `parseZonedWallTime` does, as text in the display zone: "January 5, 2025 at 3:05 PM". A month
 * without a year is one of this year.
 */
export function formatZonedWallTime(
  value: string | null | undefined,
  zone?: string,
  options: FormatOptions = { dateStyle: 'long', timeStyle: 'short' },
): string {
  const instant = parseZonedWallTime(value, zone);
  if (!instant) return '';
  const year = options.month && yearUnlessThisYear(instant);
  return formatInZone(instant, getActiveTimezone(), { ...year, ...options });
}
