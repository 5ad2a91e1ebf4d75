import { useState } from 'react';
import { useAnswer } from '../../core/queries';
import { CalendarDay, useNow } from '../../core/time';
import { monthKey, TIMESHEET } from '../state/reports';
import { fetchTimesheetMonth } from './client';
import { allEntriesOf, countDaysLeftInYear, MONTH_NAMES, weekEntriesOf, weeksOf } from './month';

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
  const { value, loading, error, reload } = useAnswer({
    queryKey: [TIMESHEET, key],
    queryFn: () => fetchTimesheetMonth(month, year),
    enabled: key <= monthKey(today),
  });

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
  };
}
