/*
 * Labels a moment by its distance from `now` for the first 48 hours, and after that by its date in
 * the active time zone.
 */
import {
  CalendarDay,
  formatInZone,
  getActiveTimezone,
  isPlausibleTimestamp,
  normalizeServerTimestamp,
} from '../../../core/time';

const MINUTE = 60_000;

const ago = (count: number, unit: string): string => `${count} ${unit}${count === 1 ? '' : 's'} ago`;

/** When a picture was sent: "5 minutes ago", "Yesterday", "Mar 5". */
export function formatMediaTime(timestamp: string | null | undefined, now = Date.now()): string {
  if (!isPlausibleTimestamp(timestamp)) return '';
  const instant = new Date(normalizeServerTimestamp(timestamp));
  // Rounded down: 119 seconds make 1 minute. A time ahead of `now` gives a negative count and also
  // reads "Just now".
  const minutes = Math.floor((now - instant.getTime()) / MINUTE);
  const hours = Math.floor(minutes / 60);
  if (minutes < 1) return 'Just now';
  if (minutes < 60) return ago(minutes, 'minute');
  if (hours < 24) return ago(hours, 'hour');
  if (hours < 48) return 'Yesterday';
  const zone = getActiveTimezone();
  // Both years are read in the same zone, as the two instants can straddle New Year there.
  const isThisYear =
    CalendarDay.at(instant, zone).slice(0, 4) === CalendarDay.at(new Date(now), zone).slice(0, 4);
  return formatInZone(instant, zone, {
    month: 'short',
    day: 'numeric',
    ...(!isThisYear && { year: 'numeric' }),
  });
}
