import { useMemo } from 'react';
import { invalidate, queryClient, useAnswer } from '../../core/data/queries';
import { listen } from '../../core/events';
import type { CalendarDay } from '../../core/time';
import { calendarApi } from './client';
import type { CalendarEvent } from './records';

/** Begins the keys of everything that is remembered of events and meetings. */
export const CALENDAR = 'calendar';
const EVENTS = [CALENDAR, 'events'];

/** Every view that shows events or meetings requests them again. */
export const invalidateCalendar = (): void => invalidate(CALENDAR);

// The server tells of changes by others only so.
listen('pusher:new_activity', (event) => {
  const activity = event.activity ?? event;
  const type = activity.data?.type ?? activity.type ?? '';
  if (type.startsWith('meeting') || type.startsWith('event')) invalidate(CALENDAR);
});

/** An event that is listed twice, once for its meeting, stands once: where it says who takes part. */
export function dedupeCalendarEvents(events: readonly CalendarEvent[]): CalendarEvent[] {
  const kept = new Map<string, CalendarEvent>();
  for (const event of events) {
    const key = event.meetingId ? `m:${event.meetingId}` : `e:${event.id}`;
    const former = kept.get(key);
    if (!former || (event.participants.length > 0 && former.participants.length === 0)) kept.set(key, event);
  }
  return [...kept.values()];
}

/** What the server has now, past all that is remembered. */
export const loadEvents = async (from: CalendarDay, to: CalendarDay): Promise<CalendarEvent[]> =>
  dedupeCalendarEvents(await calendarApi.getEvents(from, to));

const question = (from: CalendarDay, to: CalendarDay) => ({
  queryKey: [...EVENTS, from, to],
  queryFn: () => loadEvents(from, to),
  staleTime: 5 * 60_000,
});

/**
 * The events from one day to another, as the server counts days. Ask for a day more on each side than you show, and choose
 * by the display zone's days. While another range loads, `value` holds what is known of the former one.
 */
export function useCalendarEvents(from: CalendarDay, to: CalendarDay) {
  const options = useMemo(() => question(from, to), [from, to]);
  return useAnswer({ ...options, keepsFormer: true });
}

/** Shows at once what the server has accepted, wherever events are shown, and has them requested again. */
export function changeEvents(change: (events: CalendarEvent[]) => CalendarEvent[]): void {
  // An answer that is under way does not know of it: whoever writes on would do so in the text as it was before.
  void queryClient.cancelQueries({ queryKey: EVENTS, predicate: ({ state }) => state.data !== undefined });
  queryClient.setQueriesData<CalendarEvent[]>({ queryKey: EVENTS }, (events) => events && change(events));
  invalidate(CALENDAR);
}
