import { type FormatOptions, formatterFor } from './formatters';

export type Instant = Date | number;

const MINUTE = 60_000;

export interface ZonedDateParts {
  year: number;
  /** 1 to 12. */
  month: number;
  day: number;
  /** 0 to 23. */
  hour: number;
  minute: number;
  second: number;
  /** "Monday" to "Sunday". */
  weekday: string;
}

export function getZonedDateParts(instant: Instant, zone: string): ZonedDateParts {
  const parts = formatterFor(zone, {
    weekday: 'long',
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
    hourCycle: 'h23',
  }).formatToParts(instant);
  const named = Object.fromEntries(parts.map(({ type, value }) => [type, value]));
  return {
    year: Number(named.year),
    month: Number(named.month),
    day: Number(named.day),
    hour: Number(named.hour),
    minute: Number(named.minute),
    second: Number(named.second),
    weekday: named.weekday ?? '',
  };
}

/** The zone's distance from UTC at a moment, in minutes, east positive. */
export function getZoneOffsetMinutesAt(zone: string, milliseconds: number): number {
  const { year, month, day, hour, minute, second } = getZonedDateParts(milliseconds, zone);
  return Math.round((Date.UTC(year, month - 1, day, hour, minute, second) - milliseconds) / MINUTE);
}

/** The zone's distance from UTC now; 0 for an unknown zone. */
export function getTimezoneOffsetMinutes(zone: string): number {
  try {
    return getZoneOffsetMinutesAt(zone, Date.now());
  } catch {
    return 0;
  }
}

/** The moment at which the clocks of a zone show a time, in milliseconds since 1970 UTC. `month` is 1 to 12. */
export function zonedWallTimeToUtc(
  year: number,
  month: number,
  day: number,
  hour: number,
  minute: number,
  zone: string,
): number {
  const asIfUtc = Date.UTC(year, month - 1, day, hour, minute);
  const withOffset = (offset: number) => asIfUtc - offset * MINUTE;
  const near = getZoneOffsetMinutesAt(zone, asIfUtc);
  const result = withOffset(near);
  // Between the two moments the clocks may have changed. The offset at the result is the right one, unless the time
  // was skipped by the change: then no offset leads back to itself, and it is as long after the change.
  const there = getZoneOffsetMinutesAt(zone, result);
  const corrected = withOffset(there);
  return getZoneOffsetMinutesAt(zone, corrected) === there ? corrected : Math.max(result, corrected);
}

export function formatInZone(instant: Instant, zone: string, options: FormatOptions): string {
  return formatterFor(zone, options).format(instant);
}
