import { useMemo } from 'react';
import { useCalendarEvents } from '../../calendar';
import { invalidate, useAnswer } from '../../core/data/queries';
import { listen } from '../../core/events';
import { CalendarDay } from '../../core/time';
import { activityOf, TASK_NEWS, taskService } from '../../tasks';
import { useShiftZone } from '../state/work-date';
import { meetingsOfDay } from './meetings';
import { latestTaskEntries } from './tasks';

const TASKS = 'home tasks';

for (const event of TASK_NEWS) listen(event, () => invalidate(TASKS));

// Of some changes only the employee's own activity tells.
listen('pusher:new_activity', (event) => {
  if (activityOf(event).type.startsWith('task')) invalidate(TASKS);
});

/** The employee's tasks; `list` is there once they were loaded. */
export function useLatestTasks(now: number) {
  const zone = useShiftZone();
  const {
    value: tasks,
    error,
    reload,
  } = useAnswer({
    queryKey: [TASKS],
    queryFn: () => taskService.getOwnTasks(),
    staleTime: 15_000,
  });
  const list = useMemo(() => tasks && latestTaskEntries(tasks, zone, now), [tasks, zone, now]);
  return { list, failed: error !== null, reload };
}

/** The meetings and events of today; `list` is there once they were loaded. */
export function useTodayMeetings(today: CalendarDay) {
  const {
    value: events,
    error,
    reload,
  } = useCalendarEvents(CalendarDay.addDays(today, -1), CalendarDay.addDays(today, 1));
  const list = useMemo(() => events && meetingsOfDay(events, today), [events, today]);
  return { list, failed: error !== null, reload };
}
