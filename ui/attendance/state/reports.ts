/** The reports of the month and the company, and the announcements. */

import { invalidate, useAnswer } from '../../core/data/queries';
import { listen } from '../../core/events';
import { CalendarDay, normalizeServerTimestamp } from '../../core/time';
import { attendanceApi } from './client';
import type { Announcement } from './records';

const OVERVIEW = 'attendance overview';
const PERFORMER = 'top performer';
const ANNOUNCEMENTS = 'announcements';
export const SUMMARIES = 'daily summaries';
export const TIMESHEET = 'timesheet';

/** The month of a day, as in "2026-03". Months compare as texts do. */
export const monthKey = (day: CalendarDay): string => day.slice(0, 7);

/** To be called when today's attendance has changed: these count it. */
export function invalidateReports(): void {
  invalidate(OVERVIEW);
  invalidate(SUMMARIES);
  // The day at work may have begun yesterday, and the shift's zone may be a day ahead.
  const today = CalendarDay.today();
  const months = [-1, 0, 1].map((days) => monthKey(CalendarDay.addDays(today, days)));
  for (const month of new Set(months)) invalidate(TIMESHEET, month);
}

for (const event of ['profile-updated', 'profile:picture-updated'] as const)
  listen(event, () => invalidate(PERFORMER));
listen('pusher:announcement_created', () => invalidate(ANNOUNCEMENTS));

export const useAttendanceOverview = () =>
  useAnswer({ queryKey: [OVERVIEW], queryFn: () => attendanceApi.getAttendanceOverview() });

export const useTopPerformer = () =>
  useAnswer({ queryKey: [PERFORMER], queryFn: attendanceApi.getTopPerformers });

/** Each visit to the screen brings it up to date. */
export const useProductivity = () =>
  useAnswer({
    queryKey: ['productivity'],
    queryFn: () => attendanceApi.getProductivityStatus(),
    staleTime: 0,
  });

const writtenAt = ({ created_at, time_ago }: Announcement) =>
  Date.parse(normalizeServerTimestamp(created_at || time_ago)) || 0;

/** The latest ones, newest first. Each visit to the screen brings them up to date. */
export const useAnnouncements = () =>
  useAnswer({
    queryKey: [ANNOUNCEMENTS],
    async queryFn() {
      const latest = await attendanceApi.getAnnouncements(1, 5);
      return latest.toSorted((one, other) => writtenAt(other) - writtenAt(one));
    },
    staleTime: 0,
  });
