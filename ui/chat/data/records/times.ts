import { formatInZone, formatTimeOfDay, getActiveTimezone, parseServerTimestamp } from '../../../core/time';

const KEPT = 10_000;

/** The moments of the texts that were read last: lists compare the same few again and again. */
const moments = new Map<string, number>();

/** The moment that a server's time names, in milliseconds; NaN when it names none. A time without a zone is UTC. */
export function instantOf(timestamp: string | null | undefined): number {
  if (!timestamp) return Number.NaN;
  const known = moments.get(timestamp);
  if (known !== undefined) return known;
  const moment = Date.parse(parseServerTimestamp(timestamp) ?? '');
  if (moments.size >= KEPT) moments.clear();
  moments.set(timestamp, moment);
  return moment;
}

/** The time of day in the display zone, "3:05 PM"; the empty text for no time. */
export function formatTime(timestamp: string | null | undefined): string {
  const instant = instantOf(timestamp);
  return Number.isNaN(instant) ? '' : formatTimeOfDay(instant);
}

/** The day in the display zone, "Monday, March 04, 2024"; the empty text for no time. */
export function formatLongDate(timestamp: string | null | undefined): string {
  const instant = instantOf(timestamp);
  if (Number.isNaN(instant)) return '';
  return formatInZone(instant, getActiveTimezone(), {
    weekday: 'long',
    month: 'long',
    day: '2-digit',
    year: 'numeric',
  });
}

/** Minutes and seconds, "1:05". */
export function formatDuration(seconds: number | undefined): string {
  const whole = Math.floor(seconds ?? 0);
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

/** Whole seconds, or nothing for what is no length. */
export const wholeSeconds = (length: unknown): number | undefined =>
  typeof length === 'number' && Number.isFinite(length) && length >= 0 ? Math.floor(length) : undefined;

/** As the server writes times. */
export const inUtc = (milliseconds: number): string =>
  new Date(milliseconds).toISOString().slice(0, 19).replace('T', ' ');
