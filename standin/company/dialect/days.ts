/** How the calendar, the work time and the assistant's server may answer. */
import { eachIn, type Rules, type Said, without } from './rules';

/**
 * Creating an event is listed with reading them, so the answer to a new event takes the same forms
 * for guests, lists and hosts as the calendar does.
 */
const EVENTS = ['GET /calendar/events', 'GET /calendar/events/:id', 'POST /calendar/events'];

/**
 * None of the forms for events removes this key, so an event can still be recognised after another
 * rule has changed it.
 */
const isEvent = (record: Said) => 'eventable_type' in record;
/**
 * A guest is known by a key of its own and not by the list it stands in, because another rule may
 * rename that list to `attendees` or move it into the meeting.
 */
const isGuest = (record: Said) => 'is_organizer' in record;

/**
 * The guest form `employee` shows why a client must not take the outer id for a person: guest 103
 * gets the id 5103, and 103 moves into `employee.id`. The sum needs a number, as a text would be
 * joined to "1035000".
 */
export const days: Rules = {
  'people of an event': {
    in: EVENTS,
    forms: eachIn(isGuest, {
      // The id beside it is that of the invitation.
      employee: ({ id, name, profile_image, ...guest }) => ({
        ...guest,
        id: id + 5000,
        employee: { id, name, profile_image },
      }),
      'id as text': (guest) => ({ ...guest, id: `${guest.id}` }),
      // is_organizer is replaced and not kept beside the role: true gives `host`, anything falsy
      // gives `participant`. The picture moves to `avatar` in the same step.
      role: ({ is_organizer, profile_image, ...guest }) => ({
        ...guest,
        avatar: profile_image,
        role: is_organizer ? 'host' : 'participant',
      }),
    }),
  },
  'list of the people of an event': {
    in: EVENTS,
    forms: eachIn(isEvent, {
      // `participants` is gone afterwards, even if the list is empty. The next form moves the list
      // into the meeting, but leaves it on the event when there is no meeting to hold it.
      attendees: ({ participants, ...event }) => ({ ...event, attendees: participants }),
      'meeting.participants': ({ participants, meeting, ...event }) =>
        meeting ? { ...event, meeting: { ...meeting, participants } } : { ...event, meeting, participants },
    }),
  },
  'host of a meeting': {
    in: EVENTS,
    forms: eachIn((record) => isEvent(record) && record.meeting?.host, {
      'id as text': ({ meeting, ...event }) => ({
        ...event,
        meeting: { ...meeting, host: { ...meeting.host, id: `${meeting.host.id}` } },
      }),
      // The test of this rule asks for a meeting with a host, so both exist here. Events without
      // one pass unchanged.
      organizer: ({ meeting, ...event }) => ({ ...event, meeting: without(meeting, 'host') }),
    }),
  },
  'created event': {
    in: ['POST /calendar/events'],
    forms: { status: ({ success, ...answer }) => (success ? { ...answer, status: true } : answer) },
  },
  'created meeting': {
    in: ['POST /meetings'],
    forms: { 'data.meeting': ({ data, ...answer }) => ({ ...answer, data: { meeting: data } }) },
  },

  'state of the work day': {
    in: ['GET /current-summary'],
    forms: {
      // The status is derived from is_break, which stays beside it: true gives "On Break" and
      // false gives "Working". It is written after the spread, so it wins over a current_status
      // already in `data`.
      current_status: ({ data, ...answer }) => ({
        ...answer,
        data: { ...data, current_status: data.is_break ? 'On Break' : 'Working' },
      }),
    },
  },

  'chats of the assistant': {
    in: ['GET /ai/conversations'],
    forms: { 'data.data': ({ data, meta, ...answer }) => ({ ...answer, data: { data, meta } }) },
  },
  'messages of the assistant': {
    in: ['GET /ai/conversations/:id/messages'],
    forms: {
      'plain list': ({ data, ...answer }) => ({ ...answer, data: data.has_more ? data : data.data }),
    },
  },
};
