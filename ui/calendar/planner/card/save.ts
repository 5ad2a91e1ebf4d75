/** Saves and deletes what the card holds. The employee is told how it went. */

import { invalidate } from '../../../core/data/queries';
import { StaleAnswer } from '../../../core/data/workspace';
import { beforeReplacing, creatingOnce, isNetworkError } from '../../../core/request';
import { CalendarDay } from '../../../core/time';
import { toast } from '../../../core/toast';
import { openLink } from '../../../core/window/links';
import { calendarApi, meetingsApi, refusalOf, statusOf } from '../../data/client';
import { CALENDAR, changeEvents, loadEvents } from '../../data/events';
import type { CalendarEvent, CalendarEventPayload } from '../../data/records';
import { openedItem, type PlannerCard, type PlannerViewedItem, type Refusal, spanOf } from './card';
import { eventAsSaved, payloadOf } from './payload';
import { wallTimeOf } from './times';

export const GONE: Refusal = [
  'Event not found',
  'This event may have been deleted or synced from an external calendar.',
];
const OUTSIDE: Refusal = [
  'Cannot edit this event',
  'This event cannot be edited from here. It may be synced from an external calendar.',
];

function tellFailure(failure: unknown, [title, text]: Refusal): void {
  // In another workspace nobody waits for it.
  if (failure instanceof StaleAnswer) return;
  // Without an answer it may be done all the same. What is gone does not stay in sight.
  if (isNetworkError(failure) || statusOf(failure) === 404) invalidate(CALENDAR);
  const { requires_auth, auth_url, message } = refusalOf(failure);
  if (requires_auth && auth_url) {
    void openLink(auth_url);
    toast.info('Platform authentication required', 'Please authorize in browser, then try again.');
  } else if (statusOf(failure) === 404) toast.error(...GONE);
  else toast.error(title, message || text);
}

export const tellUnsaved = (failure: unknown, { item }: PlannerCard): void =>
  tellFailure(failure, ['Failed to save', `Could not ${item ? 'save' : 'create'} the event.`]);

/** Why a new item cannot be saved: it would have begun already. */
export function pastRefusal({ item, zone, start }: PlannerCard, now: number): Refusal | undefined {
  const today = wallTimeOf(now, zone);
  if (item || start.day > today.day) return undefined;
  if (start.day < today.day) return ['Cannot create past event', 'Please select today or a future date.'];
  if (start.clock >= today.clock) return undefined;
  return ['Cannot create past event', 'The start time has already passed. Please select a future time.'];
}

const update = (id: number, meetingId: number | undefined, payload: CalendarEventPayload) =>
  meetingId ? meetingsApi.updateMeeting(meetingId, payload) : calendarApi.updateEvent(id, payload);

interface NewItem {
  card: PlannerCard;
  payload: CalendarEventPayload;
}

async function eventsAt(start: number): Promise<CalendarEvent[]> {
  const day = CalendarDay.at(start, 'UTC');
  return loadEvents(day, day);
}

async function findMade({ card, payload }: NewItem): Promise<CalendarEvent | undefined> {
  const { start } = spanOf(card);
  const events = await eventsAt(start);
  return events.find((event) => event.title === payload.title && event.start === start);
}

const newItem = (before?: NewItem) =>
  creatingOnce<NewItem, CalendarEvent | undefined>(
    {
      // The answer need not say what was made, and somebody may be writing on in it.
      create: async (item) =>
        (await calendarApi.createEvent(item.payload)) ?? findMade(item).catch(() => undefined),
      find: findMade,
      async change(event, { card, payload }) {
        if (!event) return undefined;
        await update(event.id, event.meetingId, payload);
        return eventAsSaved(event, card);
      },
    },
    before,
  );

/** The one that is being written. */
let latest: { opening?: number; create: ReturnType<typeof newItem> } = { create: newItem() };

interface Saved {
  /** What the server has made of a new item. */
  event?: CalendarEvent;
}

/** `opening` tells a new item from others that are written later, `sent` is how a former page may have sent it. */
export async function savePlannerItem(
  card: PlannerCard,
  shiftZone: string,
  opening: number,
  sent?: PlannerCard,
): Promise<Saved | undefined> {
  const { item, type } = card;
  const refusal = item && item.id <= 0 ? OUTSIDE : pastRefusal(card, Date.now());
  if (refusal) {
    toast.error(...refusal);
    return undefined;
  }
  const payload = payloadOf(card, shiftZone);
  const saved: Saved = {};
  try {
    if (item) {
      await update(item.id, item.meetingId, payload);
      changeEvents((events) =>
        events.map((event) => (event.id === item.id ? eventAsSaved(event, card) : event)),
      );
    } else {
      const before = sent && { card: sent, payload: payloadOf(sent, shiftZone) };
      if (latest.opening !== opening) latest = { opening, create: newItem(before) };
      const event = await latest.create({ card, payload });
      // Where the server does not say what it has made, it is asked.
      changeEvents((events) => (event ? [...events.filter(({ id }) => id !== event.id), event] : events));
      saved.event = event;
    }
  } catch (error) {
    tellUnsaved(error, card);
    return undefined;
  }
  toast.success(`${type === 'meeting' ? 'Meeting' : 'Event'} ${item ? 'updated' : 'created'}`, payload.title);
  return saved;
}

/** The stored item as the server has it now. It may have been moved to another day. */
export async function itemNow({ item, zone }: PlannerCard): Promise<PlannerCard | undefined> {
  if (!item || item.id <= 0) return undefined;
  const findAt = async (start: number) => (await eventsAt(start)).find(({ id }) => id === item.id);
  const find = async () =>
    (await findAt(item.start)) ?? (await findAt((await calendarApi.getEvent(item.id)).start));
  const event = await beforeReplacing(find());
  return event && openedItem(event, zone);
}

/** Whether the server has no such event any more. */
const isGone = (id: number): Promise<boolean> =>
  calendarApi.getEvent(id).then(
    () => false,
    (failure) => statusOf(failure) === 404,
  );

export async function deletePlannerItem(
  { id, meetingId }: PlannerViewedItem,
  title: string,
): Promise<boolean> {
  if (id <= 0) {
    toast.error('Cannot delete this event', 'This event may be synced from an external calendar.');
    return false;
  }
  try {
    await (meetingId ? meetingsApi.cancelMeeting(meetingId) : calendarApi.deleteEvent(id));
  } catch (error) {
    // Where only the answer was lost, it is done.
    if (!isNetworkError(error) || !(await isGone(id))) {
      tellFailure(error, ['Failed to delete', 'Could not delete the event.']);
      return false;
    }
  }
  changeEvents((events) => events.filter((event) => event.id !== id));
  toast.success('Meeting deleted', title);
  return true;
}
