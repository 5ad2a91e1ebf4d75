/*
 * Builds the props of one day's row from its entry, putting zero, an empty text or 'N/A' where the
 * entry has no value.
 */
import { formatClockTime } from '../../core/time';
import { dayOfMonth, type TimesheetEntry } from './month';
import type { TimesheetDayRowProps } from './TimesheetDayRow';

/** How a day of this month appears; `month` counts from 1. */
export function dayRowOf(entry: TimesheetEntry, month: number, year: number): TimesheetDayRowProps {
  const progress = entry.performance_percentage ?? 0;
  const workTime = entry.net_work_time ?? '';
  const paused = entry.break_minutes ?? 0;
  // The break is measured against work and break together: 30 paused and 450 net minutes make 480,
  // so the break takes 6 percent.
  const present = paused + (entry.net_minutes ?? 0);
  const day = dayOfMonth(entry);
  // An entry whose date has no leading number gives day 0, and then no date is passed along.
  const date = day ? { year, month: month - 1, day } : undefined;
  const timeOf = (type: string) =>
    formatClockTime(entry.timeline?.find((event) => event.type === type)?.time, date) || 'N/A';
  return {
    date: `${entry.day} ${entry.date}`,
    workingPercent: progress,
    breakPercent: present > 0 ? Math.round((paused / present) * 100) : 0,
    latePercent: 0,
    clockIn: timeOf('Check-in'),
    breakTime: entry.break_duration ?? '',
    clockOut: timeOf('Check-out'),
    duration: workTime,
    productivity: `${progress}%`,
    progress,
    isDayOff: entry.status === 'Leave',
    isApproved: false,
    workTime,
  };
}
