/** The calendar: events, and the meetings among them. */
import type { CalendarItem } from '../../demo/calendar';
import { type EmployeeContext, type Endpoints, found, Refusal } from '../../server/endpoints';
import { dayAfter, mondayOf, serverTime } from '../../time';
import { cardOf, colleaguesOf } from '../people';
import { answer, cancel, change, plan } from './changes';
import { platformOf } from './fields';
import { eventRecord, meetingSummary } from './record';

/**
 * Being among the people is what puts an item on a calendar, and hosts are there too because
 * peopleOf adds them. The filter gives a new array, but its items are the stored ones, so changes
 * to them last.
 */
export const calendarOf = ({ records, me }: EmployeeContext): CalendarItem[] =>
  records.calendar.filter(({ people }) => people.has(me.id));

/**
 * The search covers the sender's own calendar, so changing, deleting and answering cannot reach an
 * item the sender takes no part in.
 */
const eventNamed = (context: EmployeeContext) => found(calendarOf(context), context.params.id);

/** The server counts its days in UTC. */
const dayOf = (at: Date) => serverTime(at).slice(0, 10);

/**
 * Both ends are inclusive and are compared as text, which works because year, month and day stand
 * in that order with fixed widths. The defaults sort before and after the dates, so a missing
 * bound leaves that side open.
 */
function eventsBetween(
  context: EmployeeContext,
  from = '',
  to = '9999',
  types: string[] = [],
): CalendarItem[] {
  // The start alone decides the day: an item from 23:30 to 00:30 belongs to the first day and is
  // absent from a list of the second.
  return calendarOf(context)
    .filter(({ start }) => dayOf(start) >= from && dayOf(start) <= to)
    .filter(({ meeting }) => !types.length || types.includes(meeting ? 'meeting' : 'event'));
}

const listOf = (context: EmployeeContext, items: CalendarItem[]) => ({
  success: true,
  data: items.map((item) => eventRecord(context, item)),
});

const today = (context: EmployeeContext) => {
  // One day serves as both bounds, which works since they are inclusive.
  const day = dayOf(context.now);
  return listOf(context, eventsBetween(context, day, day));
};

function create(context: EmployeeContext): object {
  const { body } = context;
  // An event_type other than "meeting" makes a plain event and leaves any platform in the body
  // unread. A meeting without a known platform becomes a manual one.
  const item = plan(context, body.event_type === 'meeting' ? (platformOf(body) ?? 'manual') : null);
  return {
    success: true,
    message: 'Event created.',
    data: eventRecord(context, item),
    ...(item.meeting && { meeting: meetingSummary(context, item) }),
  };
}

function sync(context: EmployeeContext): object {
  const { records, me } = context;
  if (!records.connections.get(me.id)?.google_meet)
    throw new Refusal(422, 'Google Calendar is not connected.', { error_code: 'GOOGLE_NOT_CONNECTED' });
  // The items must be picked before the next line removes them from outsideItems. As they move
  // rather than being copied, a second sync finds none of them and reports 0 created.
  const items = records.outsideItems.filter(({ host }) => host === me.id);
  records.outsideItems = records.outsideItems.filter((item) => !items.includes(item));
  // The items go in as they are, keeping their ids, and nobody is notified, unlike with plan.
  records.calendar.push(...items);
  return { success: true, sync_summary: { created: items.length, updated: 0 } };
}

export const calendar: Endpoints<EmployeeContext> = {
  'GET /calendar/events': (context) => {
    const { start_date, end_date } = context.query;
    return listOf(context, eventsBetween(context, start_date, end_date, context.lists['event_types[]']));
  },
  'GET /calendar/events/by-date': (context) => {
    const { date } = context.query;
    return listOf(context, eventsBetween(context, date, date));
  },
  'GET /calendar/events/today': today,
  'GET /calendar/all/today': today,
  'GET /calendar/events/upcoming': (context) =>
    listOf(
      context,
      calendarOf(context).filter(({ start }) => start > context.now),
    ),
  'GET /calendar/all/this-week': (context) => {
    // The week runs from Monday to Sunday, hence six days on. The current day is taken in the
    // server's count, not in the sender's zone.
    const monday = mondayOf(dayOf(context.now));
    return listOf(context, eventsBetween(context, monday, dayAfter(monday, 6)));
  },
  'GET /calendar/all/this-month': (context) => {
    const month = dayOf(context.now).slice(0, 7);
    // Day 31 is fine as a bound for shorter months, since it is compared as text and not parsed:
    // "2025-02-28" sorts before "2025-02-31".
    return listOf(context, eventsBetween(context, `${month}-01`, `${month}-31`));
  },
  'GET /calendar/summary': (context) => {
    const { start_date, end_date } = context.query;
    const items = eventsBetween(context, start_date, end_date);
    const meetings = items.filter(({ meeting }) => meeting).length;
    return { success: true, data: { total: items.length, meetings, events: items.length - meetings } };
  },
  'GET /calendar/employees': ({ records, me, query }) => ({
    success: true,
    data: colleaguesOf(records, me)
      .map(({ id }) => cardOf(records, id))
      .filter(({ name }) => name.toLowerCase().includes((query.search ?? '').toLowerCase())),
  }),
  'GET /calendar/events/:id': (context) => ({
    success: true,
    data: eventRecord(context, eventNamed(context)),
  }),

  'POST /calendar/events': create,
  'PUT /calendar/events/:id': (context) => {
    const item = eventNamed(context);
    // The item is changed in place, so the record built afterwards shows the new values. A refusal
    // thrown inside leaves before any answer is written.
    change(context, item);
    return { success: true, message: 'Event updated.', data: eventRecord(context, item) };
  },
  'DELETE /calendar/events/:id': (context) => {
    cancel(context, eventNamed(context));
    return { success: true, message: 'Event deleted.' };
  },
  'POST /calendar/events/:id/rsvp': (context) => answer(context, eventNamed(context)),
  'POST /calendar/sync': sync,
};
