import { useMemo } from 'react';
import { type CalendarEvent, calendarApi } from '../../calendar';
import { listen } from '../../core/events';
import { outdate, useAnswer } from '../../core/queries';
import { useAuthContext } from '../../core/session';
import { CalendarDay } from '../../core/time';
import { taskService } from '../../tasks';
import { meetingsOfDay } from './meetings';
import { latestTaskEntries } from './tasks';

const TASKS = 'home tasks';

for (const event of [
  'pusher:task_assigned',
  'pusher:task_created',
  'pusher:task_updated',
  'pusher:task_deleted',
  'pusher:task_member_changed',
] as const)
  listen(event, () => outdate(TASKS));

/** The employee's tasks; `list` is there once they were loaded. */
export function useLatestTasks(now: number) {
  const zone = useAuthContext().profileData?.shifts?.[0]?.time_zone;
  const {
    value: board,
    error,
    reload,
  } = useAnswer({
    queryKey: [TASKS],
    queryFn: () => taskService.getTaskBoard({ per_page: 100 }),
    staleTime: 15_000,
  });
  const list = useMemo(() => board && latestTaskEntries(board, zone, now), [board, zone, now]);
  return { list, failed: error !== null, reload };
}

async function fetchMeetings(day: CalendarDay): Promise<CalendarEvent[]> {
  const reply = await calendarApi.getEvents(day, CalendarDay.addDays(day, 1));
  return meetingsOfDay((Array.isArray(reply) ? reply : reply.data) ?? [], day);
}

/** The meetings and events of today; `list` is there once they were loaded. */
export function useTodayMeetings(today: CalendarDay) {
  const {
    value: list,
    error,
    reload,
  } = useAnswer({
    queryKey: ['home meetings', today],
    queryFn: () => fetchMeetings(today),
    staleTime: 300_000,
  });
  return { list, failed: error !== null, reload };
}
