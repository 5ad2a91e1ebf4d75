import { CalendarDay } from '../../core/time';
import { formatDuration, minutesOf, plusMinutes } from '../state/work-time';

export const MONTH_NAMES = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
];

/** Work at the weekend counts in the month's sums, but has no row. */
const WEEKDAYS = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday'];

export interface TimelineEntry {
  type: string;
  /** UTC: a clock time, or one with its date. */
  time?: string | null;
}

export interface TimesheetDay {
  /** Begins with the day of the month. */
  date: string;
  status?: string;
  /** Percent. */
  performance_percentage?: number;
  net_minutes?: number;
  break_minutes?: number;
  break_duration?: string;
  net_work_time?: string;
  timeline?: TimelineEntry[];
}

/** By the English name of the weekday. */
export type TimesheetWeek = Partial<Record<string, TimesheetDay>>;

export interface TimesheetMonthlySummary {
  total_work_time?: string;
  required_time?: string;
  overtime?: string;
}

interface MonthRecord {
  [week: `week${number}`]: TimesheetWeek;
  __monthly_summary?: TimesheetMonthlySummary;
}

/** The server's answer for a month: by year, then by the English name of the month. */
export type TimesheetMonth = Partial<Record<string, Partial<Record<string, MonthRecord>>>>;

export interface TimesheetEntry extends TimesheetDay {
  /** The name of the weekday. */
  day: string;
}

const leadingNumber = (text: string): number => Number.parseInt(text, 10) || 0;

export const dayOfMonth = ({ date }: TimesheetDay): number => leadingNumber(date);

export function weeksOf(month: MonthRecord | undefined) {
  return Object.entries((month ?? {}) as Record<string, TimesheetWeek | undefined>)
    .filter(([key]) => key.startsWith('week'))
    .map(([key, data = {}]) => ({ key, number: leadingNumber(key.slice('week'.length)), data }));
}

/** The work of a day that still goes on. */
export interface WorkToday {
  date: CalendarDay;
  minutes: number;
  /** How long a day at work is to be. */
  expectedMinutes: number;
}

/** A month with today's work as it is by now: the server counts it as it was when the month was requested. */
export function countedOn(month: MonthRecord, { date, minutes, expectedMinutes }: WorkToday): MonthRecord {
  const weekday = CalendarDay.format(date, { weekday: 'long' });
  const week = weeksOf(month).findLast(
    ({ data }) => dayOfMonth(data[weekday] ?? { date: '' }) === Number(date.slice(8)),
  );
  const today = week?.data[weekday];
  if (!week || !today) return month;
  const told = minutesOf(today.net_work_time);
  const { total_work_time, overtime, ...others } = month.__monthly_summary ?? {};
  const overtimeOf = (worked: number) => Math.max(0, worked - expectedMinutes);
  return {
    ...month,
    [week.key]: {
      ...week.data,
      [weekday]: { ...today, net_minutes: minutes, net_work_time: formatDuration(minutes * 60) },
    },
    __monthly_summary: {
      ...others,
      total_work_time: total_work_time && plusMinutes(total_work_time, minutes - told),
      overtime: overtime && plusMinutes(overtime, overtimeOf(minutes) - overtimeOf(told)),
    },
  };
}

/** Monday to Friday, as far as they are there. */
export const weekEntriesOf = (week: TimesheetWeek | undefined): TimesheetEntry[] =>
  WEEKDAYS.flatMap((day) => (week?.[day] ? { day, ...week[day] } : []));

/** The later day comes first. In a week that two months share, the 31st lies before the 1st. */
function byLatest(a: TimesheetDay, b: TimesheetDay): number {
  const later = dayOfMonth(b) - dayOfMonth(a);
  return Math.abs(later) > 20 ? -later : later;
}

/** All weeks with a day to show, the latest week and in it the latest day first. */
export const allEntriesOf = (month: MonthRecord | undefined) =>
  weeksOf(month)
    .map(({ key, number, data }) => ({
      weekKey: key,
      weekNumber: number,
      entries: weekEntriesOf(data).sort(byLatest),
    }))
    .filter(({ entries }) => entries.length > 0)
    .sort((a, b) => b.weekNumber - a.weekNumber);

/** How many days each week of a month has to show until a day, the latest week first. */
export function daysOfWeeks(month: CalendarDay, until: CalendarDay): number[] {
  const first = `${month.slice(0, 8)}01` as CalendarDay;
  const last = CalendarDay.addDays(CalendarDay.addMonths(first, 1), -1);
  const weeks = [0];
  for (let day = last < until ? last : until; day >= first; day = CalendarDay.addDays(day, -1)) {
    const weekday = new Date(day).getUTCDay();
    if (weekday === 0) weeks.unshift(0);
    else if (weekday < 6) weeks[0] = (weeks[0] ?? 0) + 1;
  }
  return weeks.reverse().filter(Boolean);
}

export function countDaysLeftInYear(year: number, today: CalendarDay): number {
  const last = `${year}-12-31` as CalendarDay;
  return Math.max(0, CalendarDay.compare(last, today) / 86_400_000);
}
