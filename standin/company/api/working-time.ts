/** The days that an employee worked: the demo's past, and what was really checked in since the start. */
import { pastDay, type WorkDay } from '../demo/work-days';
import type { EmployeeContext } from '../server/endpoints';
import { datesBetween, dayAfter, minutesBetween, mondayOf, wallClock, weekday } from '../time';

export const EXPECTED_MINUTES = 480;

type Sender = Pick<EmployeeContext, 'records' | 'me' | 'now'>;

/** The date at the employee's shift. */
export const today = ({ me, now }: Sender) => wallClock(now, me.shift.time_zone).date;

export const breakMinutes = (day: WorkDay, now: Date) =>
  day.breaks.reduce((total, { from, to }) => total + minutesBetween(from, to ?? now), 0);

export const workedMinutes = (day: WorkDay, now: Date) =>
  minutesBetween(day.checkIn, day.checkOut ?? now) - breakMinutes(day, now);

export const overtimeMinutes = (day: WorkDay, now: Date) =>
  Math.max(0, workedMinutes(day, now) - EXPECTED_MINUTES);

/**
 * Monday to Friday of a period up to today, and every other day that was worked. Without a `day` it was a day off, or
 * the check-in of today is still to come.
 */
export function workDays(sender: Sender, from: string, to: string): { date: string; day: WorkDay | null }[] {
  const { records, me } = sender;
  const present = today(sender);
  return datesBetween(from, to < present ? to : present).flatMap((date) => {
    const worked = records.workDays.get(me.id)?.find((day) => day.date === date);
    if (worked) return { date, day: worked };
    if (weekday(date) > 5) return [];
    return { date, day: date < present ? pastDay(date, me.shift.time_zone) : null };
  });
}

export const weekOf = (sender: Sender, date: string) =>
  workDays(sender, mondayOf(date), dayAfter(mondayOf(date), 6));

/** First and last day of a date's month. */
export function monthOf(date: string) {
  const first = `${date.slice(0, 7)}-01`;
  return { first, last: dayAfter(`${dayAfter(first, 31).slice(0, 7)}-01`, -1) };
}

export const total = (numbers: number[]) => numbers.reduce((sum, number) => sum + number, 0);
