/** Days and clock times as people write them, and the moments that are meant. */
import { CalendarDay, parseZonedWallTime, wallTimeAt } from '../../../core/time';

/** What a calendar and a clock of one place show. */
export interface WallTime {
  day: CalendarDay;
  /** "09:30"; the empty text while none is chosen. */
  clock: string;
}

export interface Span {
  start: number;
  end: number;
}

const HOUR = 3_600_000;

export function wallTimeOf(moment: number, zone: string): WallTime {
  const [day = '', time = ''] = wallTimeAt(moment, zone).split(' ');
  return { day: day as CalendarDay, clock: time.slice(0, 'HH:MM'.length) };
}

export const momentOf = ({ day, clock }: WallTime, zone: string): number =>
  parseZonedWallTime(`${day} ${clock || '00:00'}`, zone)?.getTime() ?? Number.NaN;

/** Counted on the clock, which never changes there. */
export const minutesLater = (time: WallTime, minutes: number): WallTime =>
  wallTimeOf(momentOf(time, 'UTC') + minutes * 60_000, 'UTC');

/** How much later the second is by the clock. */
export const minutesBetween = (one: WallTime, other: WallTime): number =>
  (momentOf(other, 'UTC') - momentOf(one, 'UTC')) / 60_000;

export const isSameTime = (one: WallTime, other: WallTime): boolean =>
  one.day === other.day && one.clock === other.clock;

/** An end at or before its start is meant for the next day. */
export function endAfter(start: WallTime, { day, clock }: WallTime): WallTime {
  if (day > start.day || !clock) return { day, clock };
  return { day: clock > start.clock ? start.day : CalendarDay.addDays(start.day, 1), clock };
}

/** When clocks go back, they show an hour twice: then a wall time does not say which one is meant. */
const isShownTwice = (moment: number, zone: string): boolean =>
  [moment - HOUR, moment + HOUR].some((other) => wallTimeAt(other, zone) === wallTimeAt(moment, zone));

/** Both moments as wall times of the zone, or of UTC where the zone's own would be misread. */
export function writeSpan({ start, end }: Span, zone: string) {
  const timezone = [start, end].some((moment) => isShownTwice(moment, zone)) ? 'UTC' : zone;
  return { start_time: wallTimeAt(start, timezone), end_time: wallTimeAt(end, timezone), timezone };
}
