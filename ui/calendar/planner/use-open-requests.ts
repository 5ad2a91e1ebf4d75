import { useEffect, useEffectEvent, useRef } from 'react';
import { listen } from '../../core/events';
import { CalendarDay } from '../../core/time';
import { calendarApi } from '../data/client';
import { pendingEvent } from '../data/open-event';
import { startOf } from '../data/read-event';
import type { CalendarApiReply, CalendarEvent } from '../data/records';
import { viewedItem } from './open-card';

interface OpenRequestsOptions {
  /** Nothing until they were loaded. */
  events: readonly CalendarEvent[] | undefined;
  /** Whether the planner has the event, which is open then. */
  view(id: number): boolean;
  onShow(day: CalendarDay): void;
}

/** Opens what other parts of Rivive ask for, and on the way back what was open before. */
export function useOpenRequests({ events, view, onShow }: OpenRequestsOptions): void {
  /** Asked for already, since it lies outside the months that are loaded. */
  const soughtId = useRef(0);
  const isRestored = useRef(false);

  const openPending = useEffectEvent(async () => {
    const id = pendingEvent.get();
    if (!id || !events) return;
    if (view(id)) return pendingEvent.clear();
    if (soughtId.current === id) return;
    soughtId.current = id;
    const reply = (await calendarApi.getEvent(id).catch(() => ({}))) as CalendarApiReply<CalendarEvent>;
    const start = reply.data ? startOf(reply.data) : Number.NaN;
    if (start) onShow(CalendarDay.at(start));
  });
  const restore = useEffectEvent(() => {
    if (isRestored.current || !events?.length) return;
    const id = viewedItem();
    isRestored.current = !id || Boolean(pendingEvent.get()) || view(id);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: every list may hold what was missing in the one before
  useEffect(() => {
    restore();
    void openPending();
  }, [events]);
  const asked = useEffectEvent((id: number) => (view(id) ? pendingEvent.clear() : void openPending()));
  useEffect(() => listen('planner:open-event', ({ eventId }) => asked(Number(eventId))), []);
}
