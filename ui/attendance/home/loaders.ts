import { useCallback, useMemo } from 'react';
import { type CalendarEvent, calendarApi } from '../../calendar';
import { listen } from '../../core/events';
import { ModuleCache } from '../../core/module-cache';
import { useAuthContext } from '../../core/session';
import { CalendarDay } from '../../core/time';
import { useCached } from '../../core/use-cached';
import { type TaskBoardResponse, taskService } from '../../tasks';
import { meetingsOfDay } from './meetings';
import { latestTaskEntries } from './tasks';

const TASKS_FRESH_MS = 15_000;
const MEETINGS_FRESH_MS = 300_000;

/** What Home itself asks for. */
const dashboardCache = {
  tasks: new ModuleCache<'board', TaskBoardResponse>({ maxAge: TASKS_FRESH_MS }),
  meetings: new ModuleCache<CalendarDay, CalendarEvent[]>({ maxAge: MEETINGS_FRESH_MS }),
};

for (const event of [
  'pusher:task_assigned',
  'pusher:task_created',
  'pusher:task_updated',
  'pusher:task_deleted',
  'pusher:task_member_changed',
] as const)
  listen(event, () => dashboardCache.tasks.outdate('board'));

const askForTasks = () => taskService.getTaskBoard({ per_page: 100 });

/** The employee's tasks; `list` is there once they were loaded. */
export function useLatestTasks(now: number) {
  const zone = useAuthContext().profileData?.shifts?.[0]?.time_zone;
  const { value: board, error, reload } = useCached(dashboardCache.tasks, 'board', askForTasks);
  const list = useMemo(() => board && latestTaskEntries(board, zone, now), [board, zone, now]);
  return { list, failed: error !== null, reload };
}

async function askForMeetings(day: CalendarDay): Promise<CalendarEvent[]> {
  const reply = await calendarApi.getEvents(day, CalendarDay.addDays(day, 1));
  return meetingsOfDay((Array.isArray(reply) ? reply : reply.data) ?? [], day);
}

/** The meetings and events of today; `list` is there once they were loaded. */
export function useTodayMeetings(today: CalendarDay) {
  const ask = useCallback(() => askForMeetings(today), [today]);
  const { value: list, error, reload } = useCached(dashboardCache.meetings, today, ask);
  return { list, failed: error !== null, reload };
}
