/** What the planner's card holds, and how it begins. */
import { differingPart } from '../../../core/text';
import { CalendarDay } from '../../../core/time';
import type { CalendarEvent, Participant } from '../../data/records';
import {
  endAfter,
  isSameTime,
  minutesBetween,
  minutesLater,
  momentOf,
  type Span,
  type WallTime,
  wallTimeOf,
} from './times';

export const REMINDER_CHOICES = [
  { minutes: 1, label: 'At time of event' },
  { minutes: 5, label: '5 minutes before' },
  { minutes: 15, label: '15 minutes before' },
  { minutes: 30, label: '30 minutes before' },
  { minutes: 60, label: '1 hour before' },
] as const;

/** The stored item that is open. */
export interface PlannerViewedItem extends Span {
  /** Below 1 for what came from an outside calendar. */
  id: number;
  meetingId?: number;
  isAllDay?: boolean;
  /** Nobody else may change it. */
  hostId?: number;
  platform?: string;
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
  participants: Participant[];
  description: string;
  location: string;
  callProvider?: string;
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

/** Everybody who takes part, once, the host first unless the list has its own place for them. */
export function participantsOf({ participants, host }: CalendarEvent): Participant[] {
  if (!host?.id) return participants;
  if (!participants.some(({ id }) => id === host.id)) return [host, ...participants];
  return participants.map((person) => (person.id === host.id ? { ...person, isHost: true } : person));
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
  const { id, title, description, location, start, end, meetingId, isAllDay, platform, host } = event;
  const zone = event.zone ?? displayZone;
  return {
    item: {
      start,
      end,
      id,
      meetingId,
      isAllDay,
      hostId: event.isOwn ? undefined : host?.id,
      platform,
      meetingLink: event.link,
    },
    type: event.kind === 'meeting' ? 'meeting' : 'event',
    title,
    zone,
    ...timesOf(event, zone),
    participants: participantsOf(event),
    description,
    location,
    callProvider: platform,
    meetingLink: '',
    reminders: [...new Set(event.reminders.map(nearestReminder))],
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
  const asRead = from + minutesBetween(start, end) * 60_000;
  // Clocks that go back show an hour twice: it lasts as long as it reads. Where they skip the start, it comes later, and
  // would pass the end.
  return { start: from, end: to > from && !isSameTime(wallTimeOf(asRead, zone), end) ? to : asRead };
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

const TEXTS = ['title', 'description', 'location'] as const;

/** The server keeps no blanks around a text. Whoever writes on behind one finds it there. */
export function withBlanksOf(typed: PlannerCard, saved: PlannerCard): PlannerCard {
  const same = TEXTS.filter((field) => typed[field].trim() === saved[field].trim());
  return { ...saved, ...Object.fromEntries(same.map((field) => [field, typed[field]])) };
}

/** What would be lost of the texts that an item has by now: they were changed here and elsewhere since `before`. */
export const replacedTexts = (before: PlannerCard, card: PlannerCard, now: PlannerCard): string[] =>
  TEXTS.filter((field) => new Set([before, card, now].map((state) => state[field].trim())).size === 3)
    .map((field) => differingPart(now[field].trim(), card[field]))
    .filter(Boolean);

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
  /** It keeps its length. */
  clock({ start, end }: PlannerCard, clock: string): Partial<PlannerCard> {
    const moved = { ...start, clock };
    if (!end.clock) return { start: moved, end: minutesLater(moved, 15) };
    return { start: moved, end: minutesLater(end, minutesBetween(start, moved)) };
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

/** A meeting ends within a day: of several days the clock times stay. */
export const chooseType = (card: PlannerCard, type: PlannerCard['type']): Partial<PlannerCard> =>
  type === 'meeting' ? { type, ...chooseEnd.clock({ ...card, type }, card.end.clock) } : { type };
