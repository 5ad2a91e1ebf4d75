/** The server's own reading of clocks and calendars, so that it never shares a mistake with the interface it answers. */

const clocks = new Map<string, Intl.DateTimeFormat>();

/** What a clock on the wall of this zone shows: `2026-03-12` and `08:02:14`. */
export function wallClock(at: Date, zone: string): { date: string; time: string } {
  let clock = clocks.get(zone);
  if (!clock) {
    // Swedish writes dates and times as the employee API does.
    clock = new Intl.DateTimeFormat('sv-SE', { timeZone: zone, dateStyle: 'short', timeStyle: 'medium' });
    clocks.set(zone, clock);
  }
  const [date = '', time = ''] = clock.format(at).split(' ');
  return { date, time };
}

/** The instant at which a clock of this zone shows this date and time. */
export function instantOf(date: string, time: string, zone: string): Date {
  const wanted = Date.parse(`${date}T${time}Z`);
  const offsetAt = (instant: number) => {
    const shown = wallClock(new Date(instant), zone);
    return Date.parse(`${shown.date}T${shown.time}Z`) - instant;
  };
  // The second look settles the hours around a clock change.
  return new Date(wanted - offsetAt(wanted - offsetAt(wanted)));
}

/** A point in time as the employee API writes it: `2026-03-12 08:02:14`, in UTC. */
export const serverTime = (at: Date) => at.toISOString().slice(0, 19).replace('T', ' ');

const DAY = 86_400_000;
export const minutesAfter = (at: Date, minutes: number) => new Date(at.getTime() + minutes * 60_000);
export const minutesBetween = (from: Date, to: Date) => Math.floor((to.getTime() - from.getTime()) / 60_000);

/** Calendar days are texts such as `2026-03-12`; they compare as texts do. */
export const dayAfter = (date: string, days: number) =>
  new Date(Date.parse(date) + days * DAY).toISOString().slice(0, 10);
/** 1 for Monday to 7 for Sunday. */
export const weekday = (date: string) => new Date(date).getUTCDay() || 7;
export const mondayOf = (date: string) => dayAfter(date, 1 - weekday(date));
export const weeksSinceEpoch = (date: string) => Math.floor((Date.parse(mondayOf(date)) / DAY + 3) / 7);

export const WEEKDAYS = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday'];

export function datesBetween(from: string, to: string): string[] {
  const dates: string[] = [];
  for (let date = from; date <= to; date = dayAfter(date, 1)) dates.push(date);
  return dates;
}

export const monthName = (date: string) =>
  new Date(date).toLocaleDateString('en-US', { month: 'long', timeZone: 'UTC' });

/** 188 minutes as `3h 8m`. */
export const duration = (minutes: number) => `${Math.floor(minutes / 60)}h ${minutes % 60}m`;
