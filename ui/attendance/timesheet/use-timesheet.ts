/*
 * Gives one month of the timesheet, worked out anew on each render. The selected day, or today's
 * work date while nothing is selected, yields the month's key, which picks the request and the
 * part of the answer to read. If there is an anchor and today's month is on view, today's live
 * minutes are put into the record first, so rows and sums are read from the same figures.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { useAnswer } from '../../core/data/queries';
import { CalendarDay, useNow } from '../../core/time';
import { attendance } from '../state/attendance';
import { monthKey, TIMESHEET } from '../state/reports';
import { useWorkedMinutes } from '../state/use-work-time-timer';
import { useShiftZone, workDate } from '../state/work-date';
import { minutesOf } from '../state/work-time';
import { fetchTimesheetMonth } from './client';
import {
  allEntriesOf,
  countDaysLeftInYear,
  countedOn,
  daysOfWeeks,
  MONTH_NAMES,
  weekEntriesOf,
  weeksOf,
} from './month';

interface Selection {
  /** Any day of the month. */
  day: CalendarDay;
  week?: string;
}

/** The employee's days at work in one month: the current one until another is chosen. */
export function useTimesheet() {
  const { currentSummary, anchor } = useStore(attendance);
  const minutes = useWorkedMinutes();
  const today = workDate(currentSummary, useShiftZone(), useNow());
  const [selection, select] = useState<Selection>();
  const { day, week } = selection ?? { day: today };
  const key = monthKey(day);
  const [year, month] = key.split('-').map(Number) as [number, number];

  // A month to come is not asked for. The keys compare as texts: "2026-04" is greater than
  // "2026-03", so April stays disabled in March.
  const { value, loading, error, reload } = useAnswer({
    queryKey: [TIMESHEET, key],
    queryFn: () => fetchTimesheetMonth(month, year),
    enabled: key <= monthKey(today),
  });

  const answered = value?.[year]?.[MONTH_NAMES[month - 1] ?? ''];
  const isGrowing = anchor && key === monthKey(today);
  // With no expected time the limit is infinite, so the overtime stays as told; a limit of 0 would
  // count all new minutes as overtime.
  const expectedMinutes = minutesOf(currentSummary?.expected_shift_time) || Number.POSITIVE_INFINITY;
  const record =
    answered && isGrowing ? countedOn(answered, { date: today, minutes, expectedMinutes }) : answered;
  const weeks = weeksOf(record);
  // A change of month drops the week, so the first listed one is taken.
  const selectedWeekKey = week ?? weeks[0]?.key ?? 'week1';
  const currentWeekData = weeks.find((each) => each.key === selectedWeekKey)?.data;

  return {
    loading,
    error,
    /** Counts from 1. */
    selectedMonth: month,
    selectedYear: year,
    selectedWeekKey,
    weeks,
    currentWeekData,
    weekEntries: weekEntriesOf(currentWeekData),
    allMonthEntries: allEntriesOf(record),
    /** How many days are to come of each week while they are loaded. */
    comingDays: daysOfWeeks(day, anchor ? today : CalendarDay.addDays(today, -1)),
    monthlySummary: record?.__monthly_summary,
    daysLeftInYear: countDaysLeftInYear(year, today),
    changeMonth: (direction: 'next' | 'prev') =>
      select({ day: CalendarDay.addMonths(day, direction === 'next' ? 1 : -1) }),
    changeWeek: (key: string) => select({ day, week: key }),
    refetch: reload,
  };
}
