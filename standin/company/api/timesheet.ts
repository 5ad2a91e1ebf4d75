/*
 * Turns an employee's work days into monthly sheets, with the days under their week and weekday
 * beside a summary of the month. The endpoint picks the months that have begun, timesheetMonth
 * gathers and sums the days of one, and timesheetDay describes a single day. Dates travel as
 * year-month-day text, which sorts and compares in order of time.
 */
import type { WorkDay } from '../demo/work-days';
import type { EmployeeContext, Endpoints } from '../server/endpoints';
import { datesBetween, duration, mondayOf, monthName, serverTime, weekday, weeksSinceEpoch } from '../time';
import {
  breakMinutes,
  EXPECTED_MINUTES,
  monthOf,
  overtimeMinutes,
  today,
  total,
  workDays,
  workedMinutes,
} from './working-time';

const DAYS = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday'];

/**
 * A date without a time is read as midnight UTC; shown in a zone west of it, 1 May would become 30
 * April.
 */
const shortDate = (date: string) =>
  new Date(date).toLocaleDateString('en-GB', { day: 'numeric', month: 'short', timeZone: 'UTC' });

function timesheetDay(date: string, day: WorkDay | null, now: Date): object {
  const worked = day ? workedMinutes(day, now) : 0;
  const pause = day ? breakMinutes(day, now) : 0;
  return {
    date: shortDate(date),
    status: day ? 'Present' : 'Leave',
    performance_percentage: day?.productivity ?? 0,
    net_minutes: worked,
    break_minutes: pause,
    break_duration: pause < 60 ? `${pause}m` : duration(pause),
    net_work_time: duration(worked),
    timeline: [
      ...(day ? [{ type: 'Check-in', time: serverTime(day.checkIn) }] : []),
      ...(day?.checkOut ? [{ type: 'Check-out', time: serverTime(day.checkOut) }] : []),
    ],
  };
}

function timesheetMonth(context: EmployeeContext, date: string): object {
  const { now } = context;
  const { first, last } = monthOf(date);
  const workingDates = datesBetween(first, last).filter((day) => weekday(day) <= 5);
  // Weeks count from the Monday of the first working date, so a month that opens on a weekend has
  // its first full week as week1.
  const firstWeek = weeksSinceEpoch(mondayOf(workingDates[0] ?? first));
  // Before today's check-in there is nothing to show, and no day off either.
  const days = workDays(context, first, last).filter(({ date, day }) => day || date < today(context));

  const weeks: Record<string, Record<string, object>> = {};
  for (const { date, day } of days) {
    const key = `week${1 + Math.max(0, weeksSinceEpoch(date) - firstWeek)}`;
    weeks[key] = { ...weeks[key], [DAYS[weekday(date) - 1] ?? '']: timesheetDay(date, day, now) };
  }
  // Days off have no work day and drop out here.
  const worked = days.flatMap(({ day }) => day ?? []);
  const minutes = total(worked.map((day) => workedMinutes(day, now)));
  return {
    ...weeks,
    __monthly_summary: {
      total_work_time: `${Math.floor(minutes / 60)} H ${minutes % 60} Min`,
      required_time: duration(workingDates.length * EXPECTED_MINUTES),
      overtime: duration(total(worked.map((day) => overtimeMinutes(day, now)))),
    },
  };
}

export const timesheet: Endpoints<EmployeeContext> = {
  // The one answer without an envelope: months by year and name.
  'GET /get-yearly-summary': (context) => {
    const present = today(context);
    const year = context.query.year ?? present.slice(0, 4);
    const months = context.query.month
      ? [context.query.month]
      : Array.from({ length: 12 }, (_, month) => `${month + 1}`);
    // Month 5 becomes 05, without which the comparison as text would fail. On 14 May the months
    // from January to May remain.
    const firsts = months
      .map((month) => `${year}-${month.padStart(2, '0')}-01`)
      .filter((date) => date <= present);
    return {
      [year]: Object.fromEntries(firsts.map((date) => [monthName(date), timesheetMonth(context, date)])),
    };
  },
};
