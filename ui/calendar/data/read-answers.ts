/** The one place where the server's ways to say a thing become one. Any field may be missing. */
import { UnexpectedForm } from '../../core/request';
import { parseServerTimestamp } from '../../core/time';
import { linkOf } from './links';
import type { CalendarEvent, Meeting, Participant } from './records';

/**
 * The picture goes by three names; `readPerson` takes the first that is not empty.
 */
interface SentPerson {
  id?: number;
  name?: string;
  profile_image?: string;
  profile_image_url?: string;
  avatar?: string;
}

interface SentParticipant extends SentPerson {
  /** The person; the fields beside it are then those of the invitation. */
  employee?: SentPerson;
  is_organizer?: boolean;
  is_host?: boolean;
  role?: string;
  status?: string;
}

interface SentReminders {
  has_reminder?: boolean;
  /** A number, a list, or either as text. */
  reminder_minutes_before?: unknown;
}

interface SentMeetingOfEvent extends SentReminders {
  id?: number;
  platform?: string;
  join_url?: string;
  host?: SentPerson;
  participants?: SentParticipant[];
}

/**
 * Fields are undefined when missing, not null: the default values used below would let a null
 * through.
 */
export interface SentEvent extends SentReminders {
  id?: number;
  title?: string;
  description?: string;
  location?: string;
  start_time?: string;
  end_time?: string;
  all_day?: boolean;
  event_type?: string;
  eventable_type?: string;
  is_meeting?: boolean;
  meeting?: SentMeetingOfEvent;
  meet_url?: string;
  participants?: SentParticipant[];
  attendees?: SentParticipant[];
  organizer?: SentPerson & { is_self?: boolean };
}

export interface SentMeeting {
  id?: number;
  title?: string;
  description?: string;
  scheduled_at?: string;
  duration?: number | string;
  join_url?: string;
  google_meet_url?: string;
  meeting_platform?: string;
  type?: string;
  host?: SentPerson;
  participants?: SentParticipant[];
  auto_recording?: boolean;
}

/** The list that an answer is, or holds as `data`, by itself or as a page. */
export function listIn<Entry>(answer: unknown): Entry[] {
  // Goes down through `data` until it meets a list: `{ data: { data: [...] } }` takes two steps.
  // An empty list is a good answer; only a chain that ends without a list fails.
  for (let at = answer; at; at = (at as { data?: unknown }).data) if (Array.isArray(at)) return at;
  throw new UnexpectedForm(answer);
}

/**
 * Milliseconds since 1970, or NaN where there is no time to read. Callers have to reckon with NaN.
 */
const moment = (time: string | undefined): number => Date.parse(parseServerTimestamp(time) ?? '');

/**
 * An empty name or picture counts as missing and is looked for in `otherwise`. An id of 0 stands
 * for a person whose id is unknown.
 */
function readPerson(person: SentPerson, otherwise: SentPerson = {}): Participant {
  const { profile_image, profile_image_url, avatar } = person;
  return {
    id: person.id ?? otherwise.id ?? 0,
    name: person.name || otherwise.name || '',
    image: profile_image || profile_image_url || avatar || otherwise.profile_image || otherwise.avatar || '',
  };
}

/**
 * With `employee: { id: 103 }` in an invitation with the id 9, the person is 103, while role and
 * status come from the invitation. `answer` is left out altogether when there is no status.
 */
const readParticipant = (entry: SentParticipant): Participant => ({
  ...readPerson(entry.employee ?? entry, entry),
  isHost: Boolean(entry.is_organizer || entry.is_host || ['host', 'organizer'].includes(entry.role ?? '')),
  ...(entry.status && { answer: entry.status }),
});

/** The first whom anybody names, with what the others say of the same person. */
function hostAmong(
  host: SentPerson = {},
  participants: Participant[],
  organizer: SentPerson = {},
): Participant | undefined {
  const invited = participants.filter(({ isHost }) => isHost);
  // The order is the precedence: the meeting's host, then participants marked as host, then the
  // organizer. Entries with neither id nor name are dropped, among them the blank ones that a
  // missing host or organizer leaves.
  const named = [readPerson(host), ...invited, readPerson(organizer)].filter(({ id, name }) => id || name);
  const [first] = named;
  if (!first) return undefined;
  // If the host is only `{ id: 103 }`, a participant 103 called Owen supplies the name; an
  // organizer with the id 104 adds nothing.
  const same = [...named, ...participants].filter(({ id }) => !first.id || id === first.id);
  const { id = 0 } = same.find((one) => one.id) ?? {};
  const { name = '' } = same.find((one) => one.name) ?? {};
  const { image = '' } = same.find((one) => one.image) ?? {};
  return { id, name, image, isHost: true };
}

/**
 * Calls itself until only numbers are left: '[10, "45"]' is parsed to a list, whose "45" is parsed
 * in turn, giving 10 and 45.
 */
function numbersIn(value: unknown): number[] {
  if (Array.isArray(value)) return value.flatMap(numbersIn);
  if (typeof value === 'number') return Number.isFinite(value) ? [value] : [];
  if (typeof value !== 'string') return [];
  try {
    return numbersIn(JSON.parse(value));
  } catch {
    // Text that is no JSON counts by its leading digits. Without any, `parseInt` gives NaN, which
    // the check for finite numbers drops.
    return numbersIn(Number.parseInt(value, 10));
  }
}

function readReminders(event: SentEvent): number[] {
  const says = ({ has_reminder, reminder_minutes_before }: SentReminders) =>
    has_reminder !== undefined || reminder_minutes_before !== undefined;
  // Event and meeting are not mixed: if the event has either field, the meeting's are ignored,
  // even where the event gives no minutes.
  const source = says(event) ? event : (event.meeting ?? event);
  // An explicit false wins over minutes that are still listed; a missing `has_reminder` does not.
  return source.has_reminder === false ? [] : numbersIn(source.reminder_minutes_before);
}

function kindOf({ is_meeting, event_type, eventable_type }: SentEvent): CalendarEvent['kind'] {
  const isMeeting = is_meeting ?? (event_type === 'meeting' || eventable_type === 'App\\Models\\Meeting');
  if (isMeeting) return 'meeting';
  // The type 'meeting' gets this far only when `is_meeting` is false, and then counts as a plain
  // event.
  return event_type === 'event' || event_type === 'meeting' ? 'event' : 'other';
}

/** An entry for a whole day names that day by midnight in UTC. It is the same day everywhere. */
const MIDNIGHT = /^\d{4}-\d\d-\d\d([T ]00:00(:00)?(\.0+)?Z?)?$/;

export function readEvent(sent: SentEvent): CalendarEvent {
  const { meeting, start_time = '', organizer } = sent;
  // Takes the first list that has anyone in it, so an empty `participants` does not hide the
  // `attendees`. The lists are not merged.
  const lists = [sent.participants, sent.attendees, meeting?.participants];
  // People without an id stay in here, because one of them may be the host; the event's own list
  // leaves them out.
  const participants = (lists.find((list) => list?.length) ?? []).map(readParticipant);
  const isAllDay = Boolean(sent.all_day);
  // An end that is missing or unreadable falls back on this, which makes the event one without
  // length.
  const start = moment(start_time);
  return {
    id: sent.id ?? 0,
    title: sent.title ?? '',
    description: sent.description ?? '',
    location: sent.location ?? '',
    start,
    end: moment(sent.end_time) || start,
    isAllDay,
    zone: isAllDay && MIDNIGHT.test(start_time) ? 'UTC' : undefined,
    kind: kindOf(sent),
    meetingId: meeting?.id,
    platform: meeting?.platform,
    link: linkOf(meeting?.join_url, sent.meet_url),
    host: hostAmong(meeting?.host, participants, organizer),
    isOwn: organizer?.is_self === true,
    participants: participants.filter(({ id }) => id),
    reminders: readReminders(sent),
  };
}

/**
 * Minutes may come as text: '30' becomes 30, and a missing duration 0. The type 'manual' takes
 * precedence over any platform named beside it.
 */
export function readMeeting(sent: SentMeeting): Meeting {
  const participants = (sent.participants ?? []).map(readParticipant);
  return {
    id: sent.id ?? 0,
    title: sent.title ?? '',
    description: sent.description ?? '',
    start: moment(sent.scheduled_at),
    minutes: Number(sent.duration ?? 0),
    platform: sent.type === 'manual' ? sent.type : sent.meeting_platform,
    link: linkOf(sent.join_url, sent.google_meet_url),
    host: hostAmong(sent.host, participants),
    participantIds: participants.map(({ id }) => id).filter(Boolean),
    isRecorded: Boolean(sent.auto_recording),
  };
}

/** What the server has made of a new event. Of a meeting, its own record may stand beside it. */
export function readCreated(answer: { data?: SentEvent; meeting?: SentMeetingOfEvent }) {
  const { data, meeting } = answer;
  // Does not throw, unlike the readers of lists and single records: the server has accepted the
  // event by now, and a failure would tell the caller otherwise.
  if (!data?.id) return undefined;
  // Fields of the meeting beside the event replace those of the same name within it; the rest
  // stay. Its presence also settles the kind, whatever `event_type` says.
  return readEvent(meeting ? { ...data, is_meeting: true, meeting: { ...data.meeting, ...meeting } } : data);
}
