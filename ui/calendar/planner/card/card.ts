/** What the planner's card holds, and how it begins. */
import type { PersonOption } from '../../../core/people';
import { CalendarDay } from '../../../core/time';
import { endOf, hostOf, isHost, reminderMinutes, startOf } from '../../data/read-event';
import type { CalendarEvent, Invited, Platform } from '../../data/records';
import { dayZoneOf } from '../days';
import { endAfter, isSameTime, minutesLater, momentOf, type Span, type WallTime, wallTimeOf } from './times';

export const REMINDER_CHOICES = [
  { minutes: 1, label: 'At time of event' },
  { minutes: 5, label: '5 minutes before' },
  { minutes: 15, label: '15 minutes before' },
  { minutes: 30, label: '30 minutes before' },
  { minutes: 60, label: '1 hour before' },
] as const;

export interface PlannerParticipant extends PersonOption {
  /** Leads the meeting. */
  isAdmin?: boolean;
}

/** The stored item that is open. */
export interface PlannerViewedItem extends Span {
  /** Below 1 for what came from an outside calendar. */
  id: number;
  meetingId?: number;
  isAllDay?: boolean;
  /** Nobody else may change it. */
  hostId?: number;
  platform?: Platform;
  meetingLink?: string;
}

export interface PlannerCard {
  /** None while a new item is planned. */
  item?: PlannerViewedItem;
  type: 'meeting' | 'event';
  title: string;
  /** The zone on whose clocks start and end are shown and chosen. */
  zone: string;
  start: WallTime;
  end: WallTime;
  participants: PlannerParticipant[];
  description: string;
  location: string;
  callProvider?: Platform;
  /** Where to join a meeting without a service. */
  meetingLink: string;
  /** Minutes before the start, in the order in which they were chosen. */
  reminders: number[];
}

/** Title and text of the notice that says why something cannot be done. */
export type Refusal = [title: string, text: string];

const newCard = (zone: string, start: WallTime, minutes: number): PlannerCard => ({
  type: 'meeting',
  title: '',
  zone,
  start,
  end: minutesLater(start, minutes),
  participants: [],
  description: '',
  location: '',
  meetingLink: '',
  reminders: [],
});

const PAST_DAY: Refusal = ['Cannot create event', 'You cannot create an event on a past date.'];

/** The quarter of an hour that comes next. After the last one of a day that is the first of the day after. */
function nextQuarter(time: WallTime): WallTime {
  const sinceQuarter = Number(time.clock.slice(-2)) % 15;
  return minutesLater(time, sinceQuarter && 15 - sinceQuarter);
}

/** In the hour that has begun it begins at the next quarter. */
export function newItemAtHour(day: CalendarDay, hour: number, zone: string, now: number) {
  const clock = `${String(hour).padStart(2, '0')}:00`;
  const today = wallTimeOf(now, zone);
  if (day < today.day) return PAST_DAY;
  if (day === today.day && clock.slice(0, 2) < today.clock.slice(0, 2))
    return [
      'Cannot create past event',
      'This time slot has already passed. Please select a future time.',
    ] satisfies Refusal;
  const hasBegun = day === today.day && clock < today.clock;
  return newCard(zone, hasBegun ? nextQuarter(today) : { day, clock }, 60);
}

/** Begins at the next quarter of an hour. */
export function newItemOnDay(day: CalendarDay, zone: string, now: number) {
  const today = wallTimeOf(now, zone);
  if (day < today.day) return PAST_DAY;
  const next = nextQuarter(today);
  return newCard(zone, day === today.day ? next : { day, clock: next.clock }, 15);
}

function participantOf(entry: Invited): PlannerParticipant {
  const person = entry.employee ?? entry;
  return {
    id: Number(person.id ?? entry.id),
    name: person.name ?? '',
    image: person.profile_image || person.profile_image_url || entry.profile_image || entry.avatar || '',
    isAdmin: isHost(entry),
  };
}

/** Everybody who takes part, once, the host first unless the list has its own place for them. */
export function participantsOf(event: CalendarEvent): PlannerParticipant[] {
  const invited = event.participants ?? event.attendees ?? event.meeting?.participants ?? [];
  const people = invited.map(participantOf).filter(({ id }) => id);
  const { id, name = '', picture = '' } = hostOf(event);
  if (!id || people.some((person) => person.id === id)) return people;
  return [{ id, name, image: picture, isAdmin: true }, ...people];
}

function nearestReminder(minutes: number): number {
  const distance = (choice: number) => Math.abs(choice - minutes);
  return REMINDER_CHOICES.map((choice) => choice.minutes).reduce<number>(
    (nearest, choice) => (distance(choice) < distance(nearest) ? choice : nearest),
    REMINDER_CHOICES[0].minutes,
  );
}

/** Start and end as the card shows them. An item that ends as it begins has no end. */
function timesOf({ start, end }: Span, zone: string): Pick<PlannerCard, 'start' | 'end'> {
  const from = wallTimeOf(start, zone);
  return { start: from, end: end > start ? wallTimeOf(end, zone) : { day: from.day, clock: '' } };
}

export function openedItem(event: CalendarEvent, displayZone: string): PlannerCard {
  const { meeting } = event;
  const zone = dayZoneOf(event, displayZone);
  const start = startOf(event);
  const span = { start, end: endOf(event) || start };
  const isMeeting = event.is_meeting === true;
  return {
    item: {
      ...span,
      id: event.id ?? 0,
      meetingId: meeting?.id,
      isAllDay: event.all_day,
      hostId: event.organizer?.is_self ? undefined : hostOf(event).id,
      platform: meeting?.platform,
      meetingLink: meeting?.join_url || event.meet_url,
    },
    type: isMeeting ? 'meeting' : 'event',
    title: event.title ?? '',
    zone,
    ...timesOf(span, zone),
    participants: participantsOf(event),
    description: event.description ?? '',
    location: event.location ?? '',
    callProvider: meeting?.platform,
    meetingLink: '',
    reminders: [...new Set(reminderMinutes(event).map(nearestReminder))],
  };
}

/** The moments that are meant. Times that nobody has touched are those that the server has. */
export function spanOf({
  item,
  zone,
  start,
  end,
}: Pick<PlannerCard, 'item' | 'zone' | 'start' | 'end'>): Span {
  const stored = item && timesOf(item, zone);
  if (stored && isSameTime(stored.start, start) && isSameTime(stored.end, end)) return item;
  const [from, to] = [momentOf(start, zone), momentOf(end, zone)];
  if (!end.clock) return { start: from, end: from };
  // Where clocks skip the start, it comes later, and would pass the end.
  return { start: from, end: to > from ? to : from + momentOf(end, 'UTC') - momentOf(start, 'UTC') };
}

/** Only its host may change an item, and nobody here what came from an outside calendar. */
export const mayChange = ({ item }: PlannerCard, me: number | undefined): boolean =>
  !item || (item.id > 0 && (!item.hostId || item.hostId === Number(me)));

/** What the employee writes; fields that depend on each other stand together. */
const WRITTEN = [
  ['title'],
  ['zone', 'start', 'end'],
  ['participants'],
  ['description'],
  ['location'],
  ['callProvider', 'meetingLink'],
  ['reminders'],
] as const satisfies (keyof PlannerCard)[][];

/** What the employee has changed since a former state of the card. */
export function changesSince(before: PlannerCard, card: PlannerCard): Partial<PlannerCard> {
  const written = (from: PlannerCard, fields: readonly (keyof PlannerCard)[]) =>
    fields.map((field) => [field, from[field]]);
  const changed = WRITTEN.map((fields) => [written(before, fields), written(card, fields)] as const).filter(
    ([was, is]) => JSON.stringify(was) !== JSON.stringify(is),
  );
  return Object.fromEntries(changed.flatMap(([, is]) => is));
}

/** Whether something stands in the card that would be lost with it. */
export function isUnsaved(card: PlannerCard, before: PlannerCard): boolean {
  if (card.item) return Object.keys(changesSince(before, card)).length > 0;
  const { title, description, location, meetingLink, participants } = card;
  return [title, description, location, meetingLink].some((text) => text.trim()) || participants.length > 0;
}

/** What a choice of day or time does to the others. */
export const chooseStart = {
  /** A meeting moves as it is. */
  dayOfMeeting({ start, end }: PlannerCard, day: CalendarDay): Partial<PlannerCard> {
    const days = CalendarDay.compare(day, start.day) / 86_400_000;
    return { start: { ...start, day }, end: { ...end, day: CalendarDay.addDays(end.day, days) } };
  },
  /** An event keeps its end, unless it would end before it begins: then it moves as it is. */
  dayOfEvent(card: PlannerCard, day: CalendarDay): Partial<PlannerCard> {
    const { start, end } = card;
    const endsLater = day < end.day || (day === end.day && start.clock < end.clock);
    return endsLater ? { start: { ...start, day } } : chooseStart.dayOfMeeting(card, day);
  },
  clock({ type, start, end }: PlannerCard, clock: string): Partial<PlannerCard> {
    const moved = { ...start, clock };
    const next = minutesLater(moved, 15);
    const isOnLaterDay = type === 'event' && end.day > next.day;
    return { start: moved, end: isOnLaterDay ? { ...end, clock: next.clock } : next };
  },
};

export const chooseEnd = {
  day: ({ start, end }: PlannerCard, day: CalendarDay): Partial<PlannerCard> => ({
    end: endAfter(start, { ...end, day }),
  }),
  /** A meeting ends within a day. */
  clock: ({ type, start, end }: PlannerCard, clock: string): Partial<PlannerCard> => ({
    end: endAfter(start, { day: type === 'meeting' ? start.day : end.day, clock }),
  }),
};
