import { useCallback, useMemo } from 'react';
import { type CalendarEvent, calendarApi } from '../../calendar';
import { useAuthContext } from '../../core/session';
import { CalendarDay } from '../../core/time';
import { taskService } from '../../tasks';
import { useDashboard } from './dashboard';
import { meetingsOfDay } from './meetings';
import { latestTaskEntries } from './tasks';

const TASKS_FRESH_MS = 15_000;
const MEETINGS_FRESH_MS = 300_000;

const askForTasks = () => taskService.getTaskBoard({ per_page: 100 });

/** The employee's tasks; `list` is there once they were loaded. */
export function useLatestTasks(now: number) {
  const zone = useAuthContext().profileData?.shifts?.[0]?.time_zone;
  const { data: board, failed, reload } = useDashboard('tasks', TASKS_FRESH_MS, askForTasks);
  const list = useMemo(() => board && latestTaskEntries(board, zone, now), [board, zone, now]);
  return { list, failed, reload };
}

async function askForMeetings(day: CalendarDay): Promise<CalendarEvent[]> {
  const reply = await calendarApi.getEvents(day, CalendarDay.addDays(day, 1));
  return meetingsOfDay((Array.isArray(reply) ? reply : reply.data) ?? [], day);
}

/** The meetings and events of today; `list` is there once they were loaded. */
export function useTodayMeetings(today: CalendarDay) {
  const ask = useCallback(() => askForMeetings(today), [today]);
  const { data: list, failed, reload } = useDashboard(`meetings:${today}`, MEETINGS_FRESH_MS, ask);
  return { list, failed, reload };
}
