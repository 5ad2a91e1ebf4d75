/** Planning, changing and cancelling, whichever road the request takes. */
import type { CalendarItem, Platform } from '../../demo/calendar';
import { type EmployeeContext, Refusal } from '../../server/endpoints';
import { tellOf } from '../activities';
import { needsConnection } from '../connections';
import { fieldsOf, platformOf } from './fields';

/**
 * The type is looked up from CalendarItem, so it includes whatever empty value a plain event
 * carries there.
 */
type Meeting = CalendarItem['meeting'];

/** Everybody who takes part hears of it, except the one who did it. */
function tell(
  context: EmployeeContext,
  { id, title, meeting }: CalendarItem,
  people: Iterable<number>,
  type: string,
  did: string,
): void {
  const { me, person } = context;
  // The people may be a one-pass iterator, such as the keys that cancel hands over, so it is
  // walked a single time here.
  for (const employee of people)
    if (employee !== me.id)
      tellOf(context, {
        employee,
        actor: me.id,
        title: `${person.name} ${did}`,
        message: title,
        data: { type, event_id: id, ...(meeting && { meeting_id: meeting.id }) },
      });
}

function invite(context: EmployeeContext, item: CalendarItem, people: number[]): void {
  const kind = item.meeting ? 'meeting' : 'event';
  tell(
    context,
    item,
    people,
    `${kind}_invitation`,
    `invited you to ${item.meeting ? 'a meeting' : 'an event'}`,
  );
}

const ADDRESSES = { zoom: 'https://zoom.example.com/j/', google_meet: 'https://meet.example.com/' };

/** The way in: a room of the service, or the address that the host has given. */
function meetingOf({ body }: EmployeeContext, id: number, platform: Platform, before?: Meeting): Meeting {
  // Without an earlier meeting this is false, so a new meeting gets a fresh address or, when
  // manual, just what the body gives.
  const isSame = before?.platform === platform;
  // An empty or null meeting_link clears the address, while a missing one keeps it as long as the
  // platform stays. The result counts for manual meetings alone; for the other platforms a link in
  // the body has no effect.
  const given =
    'meeting_link' in body ? `${body.meeting_link ?? ''}` || null : isSame ? before.joinUrl : null;
  return {
    id,
    platform,
    joinUrl: platform === 'manual' ? given : isSame ? before.joinUrl : ADDRESSES[platform] + id,
    recording: 'auto_recording' in body ? Boolean(body.auto_recording) : Boolean(before?.recording),
    channel: Number(body.chat_group_id) || (before?.channel ?? null),
  };
}

export function plan(context: EmployeeContext, platform: Platform | null): CalendarItem {
  const { records, me } = context;
  // The body is read before an id is drawn or anything is stored, so an invalid one leaves the
  // records as they were.
  const fields = fieldsOf(context);
  if (platform) needsConnection(context, platform);
  // Event and meeting draw separate ids from the same counter: with lastId at 10 the event becomes
  // 11 and its meeting 12.
  const item: CalendarItem = {
    id: ++records.lastId,
    host: me.id,
    meeting: platform && meetingOf(context, ++records.lastId, platform),
    ...fields,
  };
  records.calendar.push(item);
  invite(context, item, [...item.people.keys()]);
  return item;
}

function mustHost({ me }: EmployeeContext, { host }: CalendarItem): void {
  if (host !== me.id) throw new Refusal(403, 'Only the host can change this.');
}

export function change(context: EmployeeContext, item: CalendarItem): void {
  mustHost(context, item);
  const fields = fieldsOf(context, item);
  // The old guest map is held here because Object.assign below may put another in its place, and
  // the three notices need both to compare.
  const { people: invited, meeting } = item;
  if (meeting) {
    // An event without a meeting skips this block, so a change cannot turn it into a meeting. A
    // missing or unknown platform keeps the present one, and the meeting keeps its id even when
    // the platform changes.
    const platform = platformOf(context.body, meeting.platform) ?? 'manual';
    if (platform !== meeting.platform) needsConnection(context, platform);
    item.meeting = meetingOf(context, meeting.id, platform, meeting);
  }
  Object.assign(item, fields);
  // With guests 1, 2, 3 before and 1, 3, 4 now, 1 and 3 hear of the change, 4 is invited and 2 is
  // told of a cancellation. If the body names no participants, both maps are the same one and
  // everybody counts as staying.
  const stay = [...item.people.keys()].filter((id) => invited.has(id));
  tell(context, item, stay, 'meeting_updated', `changed ${item.meeting ? 'a meeting' : 'an event'}`);
  invite(
    context,
    item,
    [...item.people.keys()].filter((id) => !invited.has(id)),
  );
  sayCancelled(
    context,
    item,
    [...invited.keys()].filter((id) => !item.people.has(id)),
  );
}

const sayCancelled = (context: EmployeeContext, item: CalendarItem, people: Iterable<number>) =>
  tell(context, item, people, 'meeting_cancelled', `cancelled ${item.meeting ? 'a meeting' : 'an event'}`);

export function cancel(context: EmployeeContext, item: CalendarItem): void {
  const { records } = context;
  mustHost(context, item);
  // Items are compared by identity, and a new array replaces the old, so code must read
  // records.calendar afresh instead of holding on to it.
  records.calendar = records.calendar.filter((other) => other !== item);
  sayCancelled(context, item, item.people.keys());
}

/** Takes the answer of the sender to an invitation. */
export function answer({ me, body }: EmployeeContext, item: CalendarItem): object {
  const status = (['accepted', 'declined', 'tentative'] as const).find((known) => known === body.status);
  if (!status) throw new Refusal(422, 'The selected status is invalid.');
  // The routes look the item up in the sender's own calendar first, so this replaces an existing
  // answer and adds no guest.
  item.people.set(me.id, status);
  return { success: true, data: { status } };
}
