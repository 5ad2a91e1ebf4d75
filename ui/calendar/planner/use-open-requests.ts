import { useEffect, useEffectEvent, useRef } from 'react';
import { invalidate } from '../../core/data/queries';
import { listen } from '../../core/events';
import { toast } from '../../core/toast';
import { calendarApi, statusOf } from '../data/client';
import { CALENDAR } from '../data/events';
import { pendingEvent } from '../data/open-event';
import type { CalendarEvent } from '../data/records';
import { GONE } from './card/save';
import { viewedItem } from './open-card';

interface OpenRequestsOptions {
  /** Nothing until they were loaded. */
  events: readonly CalendarEvent[] | undefined;
  onView(event: CalendarEvent): void;
  /** Shows the day of the event as well. */
  onFind(event: CalendarEvent): void;
}

/** Opens what other parts of Rivive ask for, and on the way back what was open before. */
export function useOpenRequests({ events, onView, onFind }: OpenRequestsOptions): void {
  /** The event for which the server is being asked. */
  const soughtId = useRef(0);
  const isRestored = useRef(false);
  /** Some activities name a meeting by its own id. */
  const eventOf = (id: number) =>
    events?.find((event) => event.id === id) ?? events?.find(({ meetingId }) => meetingId === id);

  /** Asks the server for an event outside the months that are loaded, or newer than these. */
  const seek = async (id: number): Promise<CalendarEvent | undefined> => {
    soughtId.current = id;
    try {
      const event = await calendarApi.getEvent(id);
      invalidate(CALENDAR);
      return event;
    } catch (error) {
      if (statusOf(error) !== 404) return undefined;
      pendingEvent.clear();
      toast.error(...GONE);
    } finally {
      soughtId.current = 0;
    }
  };
  const openPending = useEffectEvent(async () => {
    const id = pendingEvent.get();
    if (!id || !events || soughtId.current === id) return;
    const event = eventOf(id) ?? (await seek(id));
    if (!event || pendingEvent.get() !== id) return;
    pendingEvent.clear();
    onFind(event);
  });
  const restore = useEffectEvent(() => {
    if (isRestored.current || !events?.length) return;
    const id = viewedItem();
    const event = eventOf(id);
    isRestored.current = !id || Boolean(pendingEvent.get()) || event !== undefined;
    if (event && !pendingEvent.get()) onView(event);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: every list may hold what was missing in the one before
  useEffect(() => {
    restore();
    void openPending();
  }, [events]);
  const asked = useEffectEvent((id: number) => {
    pendingEvent.set(id);
    void openPending();
  });
  useEffect(() => listen('planner:open-event', ({ eventId }) => asked(Number(eventId))), []);
}
