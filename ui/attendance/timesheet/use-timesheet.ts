import { useMemo, useState } from 'react';
import { CalendarDay, useNow } from '../../core/time';
import { useCached } from '../../core/use-cached';
import { onAttendanceChange } from '../state/summary';
import { fetchTimesheetMonth } from './client';
import { allEntriesOf, countDaysLeftInYear, MONTH_NAMES, weekEntriesOf, weeksOf } from './month';
import { monthKey, timesheetMonthStore } from './stores';

interface Selection {
  /** Any day of the month. */
  day: CalendarDay;
  week?: string;
}

/** The employee's days at work in one month, at first the current one. */
export function useTimesheet() {
  const [{ day, week }, select] = useState<Selection>(() => ({ day: CalendarDay.today() }));
  const key = monthKey(day);
  const [year, month] = key.split('-').map(Number) as [number, number];

  const today = CalendarDay.at(useNow());
  const isToCome = key > monthKey(today);
  const ask = useMemo(
    () => (isToCome ? null : () => fetchTimesheetMonth(month, year)),
    [isToCome, month, year],
  );
  const { value, loading, error, reload } = useCached(timesheetMonthStore, key, ask, onAttendanceChange);

  const record = value?.[year]?.[MONTH_NAMES[month - 1] ?? ''];
  const weeks = weeksOf(record);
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
    monthlySummary: record?.__monthly_summary,
    daysLeftInYear: countDaysLeftInYear(year, today),
    changeMonth: (direction: 'next' | 'prev') =>
      select({ day: CalendarDay.addMonths(day, direction === 'next' ? 1 : -1) }),
    changeWeek: (key: string) => select({ day, week: key }),
    refetch: reload,
    clearCache: () => timesheetMonthStore.clear(),
  };
}
