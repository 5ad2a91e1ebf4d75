import { CalendarDay } from '../../core/time';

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
  return Object.entries((month ?? {}) as Record<string, TimesheetWeek>)
    .filter(([key]) => key.startsWith('week'))
    .map(([key, data]) => ({ key, number: leadingNumber(key.slice('week'.length)), data }));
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

export function countDaysLeftInYear(year: number, today: CalendarDay): number {
  const last = `${year}-12-31` as CalendarDay;
  return Math.max(0, CalendarDay.compare(last, today) / 86_400_000);
}
