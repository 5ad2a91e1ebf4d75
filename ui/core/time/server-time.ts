import { getActiveTimezone } from './active-zone';
import { CalendarDay, isTodayInZone, isYesterdayInZone, yearUnlessThisYear } from './calendar-day';
import type { FormatOptions } from './formatters';
import { formatInZone, type Instant } from './zoned';

const MINUTE = 60_000;
const DAY = 86_400_000;

export const TIME_OF_DAY = { hour: 'numeric', minute: '2-digit' } as const;

/** The time of day in the display zone, such as "3:05 PM". */
export function formatTimeOfDay(instant: Instant, options: FormatOptions = TIME_OF_DAY): string {
  return formatInZone(instant, getActiveTimezone(), options);
}

export function nowIso(): string {
  return new Date().toISOString();
}

/** The server writes UTC as "YYYY-MM-DD HH:MM:SS"; this makes it ISO text that every reader takes for UTC. */
export function normalizeServerTimestamp(value: string | null | undefined): string {
  return parseServerTimestamp(value) ?? nowIso();
}

/** As `normalizeServerTimestamp`, with null in place of the current time when there is no value. */
export function parseServerTimestamp(value: string | null | undefined): string | null {
  if (!value) return null;
  const iso = value.trim().replace(/^(\d{4}-\d{2}-\d{2}) (?=\d{2}:\d{2}:\d{2})/, '$1T');
  const hasZone = iso.endsWith('Z') || iso.includes('+') || iso.includes('-', 10);
  return iso.includes('T') && !hasZone ? `${iso}Z` : iso;
}

export function isPlausibleTimestamp(value: string | null | undefined): boolean {
  const iso = parseServerTimestamp(value);
  const year = iso === null ? Number.NaN : new Date(iso).getFullYear();
  return year > 1970 && year < 2100;
}

/** How long ago a message was sent, or when: "5m ago", "Yesterday 3:05 PM", "Jan 5, 3:05 PM". */
export function formatMessageTime(value: string | null | undefined): string {
  try {
    if (!isPlausibleTimestamp(value)) {
      console.warn('[timezone] Invalid date string:', value);
      return '';
    }
    const instant = new Date(normalizeServerTimestamp(value));
    const zone = getActiveTimezone();
    const age = Date.now() - instant.getTime();
    const minutes = Math.floor(age / MINUTE);
    if (minutes < 1) return 'Just now';
    if (minutes < 60) return `${minutes}m ago`;
    const written = (date: FormatOptions) => formatInZone(instant, zone, { ...date, ...TIME_OF_DAY });
    if (isTodayInZone(instant, zone)) return written({});
    if (isYesterdayInZone(instant, zone)) return `Yesterday ${written({})}`;
    if (Math.floor(age / DAY) < 7) return written({ weekday: 'short' });
    return written({ month: 'short', day: 'numeric', ...yearUnlessThisYear(instant, zone) });
  } catch (error) {
    console.error('[timezone] Error formatting message time:', error, value);
    return '';
  }
}

/** The heading over the messages of one day: "Today", "Monday, Jan 5". */
export function formatDayDivider(value: string | null | undefined): string {
  try {
    if (!isPlausibleTimestamp(value)) {
      console.warn('[timezone] Invalid date string for divider:', value);
      return '';
    }
    const instant = new Date(normalizeServerTimestamp(value));
    const zone = getActiveTimezone();
    // A server whose clock runs ahead stamps with tomorrow what was sent today.
    const tomorrow = CalendarDay.addDays(CalendarDay.today(zone), 1);
    if (isTodayInZone(instant, zone) || CalendarDay.at(instant, zone) === tomorrow) return 'Today';
    if (isYesterdayInZone(instant, zone)) return 'Yesterday';
    const thisWeek = Math.abs(Math.floor((Date.now() - instant.getTime()) / DAY)) < 7;
    return formatInZone(instant, zone, {
      weekday: thisWeek ? 'long' : 'short',
      month: 'short',
      day: 'numeric',
      ...(thisWeek ? {} : yearUnlessThisYear(instant, zone)),
    });
  } catch (error) {
    console.error('[timezone] Error formatting date divider:', error);
    return '';
  }
}
