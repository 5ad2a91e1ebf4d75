/** The past days that this window has loaded. They stay until the workspace or today's attendance changes. */
import { ModuleCache } from '../../core/module-cache';
import { CalendarDay } from '../../core/time';
import { onAttendanceChange } from '../state/summary';
import type { DailySummaryEntry } from './client';
import type { TimesheetMonth } from './month';

/** The month of a day, as in "2026-03". Months compare as texts do. */
export const monthKey = (day: CalendarDay): string => day.slice(0, 7);

export const timesheetMonthStore = new ModuleCache<string, TimesheetMonth>();
export const summariesStore = new ModuleCache<'summaries', DailySummaryEntry[]>();

onAttendanceChange(() => {
  summariesStore.outdate('summaries');
  // The day at work may have begun yesterday, and the shift's zone may be a day ahead.
  const today = CalendarDay.today();
  for (const days of [-1, 0, 1]) timesheetMonthStore.outdate(monthKey(CalendarDay.addDays(today, days)));
});
