/** When something was written or sent, in the words of the panels. */
import {
  formatInZone,
  getActiveTimezone,
  isPlausibleTimestamp,
  isTodayInZone,
  isYesterdayInZone,
  normalizeServerTimestamp,
  yearUnlessThisYear,
} from '../../../core/time';

/** "Mar 5", and with its year when that is not this one. */
export function formatShortDate(timestamp: string | undefined): string {
  if (!isPlausibleTimestamp(timestamp)) return '';
  const zone = getActiveTimezone();
  const instant = new Date(normalizeServerTimestamp(timestamp));
  return formatInZone(instant, zone, {
    month: 'short',
    day: 'numeric',
    ...yearUnlessThisYear(instant, zone),
  });
}

/** "Today at 9:05 AM", "Mar 5 at 3:07 PM". */
export function formatDayLabel(timestamp: string | undefined): string {
  if (!isPlausibleTimestamp(timestamp)) return '';
  const instant = new Date(normalizeServerTimestamp(timestamp));
  const zone = getActiveTimezone();
  const time = formatInZone(instant, zone, { hour: 'numeric', minute: '2-digit' });
  if (isTodayInZone(instant, zone)) return `Today at ${time}`;
  return `${isYesterdayInZone(instant, zone) ? 'Yesterday' : formatShortDate(timestamp)} at ${time}`;
}
