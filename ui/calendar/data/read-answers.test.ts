/*
 * Checks that the different forms in which the server may answer come out as one. Most tests serve
 * a made-up answer and call the real request function, so that refusal check, conversion and
 * reader run together; the tests of single fields call `readEvent` directly. Others cover forms
 * that must fail, the text logged for them, and pushed messages, which pass through
 * `normalizePayload` or set off a new request of the calendar.
 */
import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { normalizePayload, UnexpectedForm } from '../../core/request';
import { serve } from '../../core/session/fixtures';
import type { CalendarDay } from '../../core/time';
import { callRequests } from '../calls/requests';
import { calendarApi, googleMeetApi, meetingsApi, refusalOf, zoomApi } from './client';
import { useCalendarEvents } from './events';
import { joinAddress } from './links';
import { readEvent, type SentEvent } from './read-answers';
import type { CalendarEventPayload } from './records';

const DAY = '2026-03-12' as CalendarDay;
/**
 * What is sent does not matter in these tests; only the served answer decides the result.
 */
const PAYLOAD = {} as CalendarEventPayload;
const logged = vi.fn();

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(logged);
});
// `logged` is shared by the whole file. Were its calls not cleared, a line logged in one test
// could satisfy the expectation of another.
afterEach(() => {
  fire('workspace:changed');
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  logged.mockClear();
});

/** Each endpoint whose answer is read, with every form in which it may come. */
const grant = { app_id: 'a', channel: 'c', token: 't', uid: 103 };
const call = {
  id: 7,
  status: 'ringing',
  ring_expires_at: '',
  participants: [{ employee_id: 103, status: '' }],
};
/**
 * The same call with its ids as text and an empty entry among the participants. It must be read
 * just like `call`: ids as numbers, the null gone.
 */
const callAsText = { ...call, id: '7', participants: [null, { employee_id: '103', status: '' }] };
// A row holds the path, the request, the part of the result that must be there, and the forms that
// must all lead to it. The calendar's readers pass ids on as they get them, so a row with the id
// '7' also checks the conversion that takes place before them. The same goes for `join_url: null`,
// which `linkOf` could not take.
test.each<[string, () => Promise<unknown>, unknown, unknown[]]>([
  [
    '/calendar/events',
    () => calendarApi.getEvents(DAY, DAY),
    [{ id: 7 }],
    [{ success: true, data: [{ id: 7 }] }, { status: true, data: [{ id: '7' }] }, [{ id: 7 }]],
  ],
  [
    '/calendar/events/7',
    () => calendarApi.getEvent(7),
    { id: 7, title: 'Tea' },
    [
      { success: true, data: { id: 7, title: 'Tea' } },
      { status: true, data: { id: '7', title: 'Tea' } },
    ],
  ],
  [
    '/calendar/events',
    () => calendarApi.createEvent(PAYLOAD),
    { id: 7, kind: 'meeting', meetingId: 77, link: 'https://a.test/1' },
    [
      { success: true, data: { id: 7 }, meeting: { id: 77, join_url: 'https://a.test/1' } },
      {
        status: true,
        data: {
          id: '7',
          event_type: 'meeting',
          meet_url: 'https://a.test/1',
          meeting: { id: '77', join_url: null },
        },
      },
      {
        success: true,
        data: { id: 7, eventable_type: 'App\\Models\\Meeting', meet_url: 'https://a.test/1' },
        meeting: { id: 77 },
      },
    ],
  ],
  [
    '/calendar/sync',
    () => calendarApi.syncGoogleCalendar(),
    { created: 2, updated: 0 },
    [
      { success: true, sync_summary: { created: 2, updated: 0 } },
      { success: true, sync_summary: { created: '2' } },
    ],
  ],
  [
    '/meetings',
    () => meetingsApi.getMeetings(),
    [{ id: 7, minutes: 30, participantIds: [103], host: { name: 'Owen' } }],
    [
      {
        success: true,
        data: {
          data: [
            { id: 7, duration: 30, participants: [{ id: 9, employee: { id: 103 } }], host: { name: 'Owen' } },
          ],
        },
      },
      {
        status: true,
        data: [{ id: '7', duration: '30', participants: [{ id: '103', name: 'Owen', role: 'host' }] }],
      },
    ],
  ],
  [
    '/meetings',
    () => meetingsApi.createMeeting({}),
    { id: 7 },
    [
      { success: true, data: { id: 7 } },
      { success: true, data: { meeting: { id: '7' } } },
    ],
  ],
  [
    '/zoom/auth-url',
    () => zoomApi.getAuthUrl(),
    'https://a.test',
    [{ success: true, auth_url: 'https://a.test' }],
  ],
  [
    '/google-meet/status',
    () => googleMeetApi.getStatus(),
    { connected: true, email: 'ines@a.test' },
    [
      { success: true, connected: true, data: { google_email: 'ines@a.test' } },
      { success: true, connected: true, data: { email: 'ines@a.test' } },
    ],
  ],
  [
    '/calls',
    () => callRequests.initiateCall([103]),
    { call: { id: 7, participants: [{ employee_id: 103 }] }, token: { uid: 103 } },
    [{ data: { call, token: grant } }, { data: { call: callAsText, token: { ...grant, uid: '103' } } }],
  ],
  [
    '/calls/7/answer',
    () => callRequests.answerCall(7),
    { call: { id: 7, participants: [{ employee_id: 103 }] }, token: { uid: 103 } },
    [{ data: { call, token: grant } }, { data: { call: callAsText, token: { ...grant, uid: '103' } } }],
  ],
  [
    '/calls/7',
    () => callRequests.getCall(7),
    { id: 7 },
    [{ data: { call } }, { data: { call: callAsText } }],
  ],
  ['/calls/7/token', () => callRequests.fetchCallToken(7), { uid: 103 }, [{ data: { token: grant } }]],
])('%s is read in each of its forms', async (path, ask, expected, forms) => {
  // The forms are served one after the other, against the same expected value. A new form of an
  // answer needs only a new entry in its row.
  for (const form of forms) {
    serve({ [path]: form });
    const answer = await ask();
    // Objects and lists may hold more fields than the row names, such as defaults filled in by a
    // reader. An address is a plain string and must be equal.
    if (typeof expected === 'object') expect(answer).toMatchObject(expected as object);
    else expect(answer).toBe(expected);
  }
});

// Only functions whose reader cannot do without a certain field belong here. `createEvent`, for
// one, accepts an answer that it cannot read.
test.each([
  ['/calendar/events', () => calendarApi.getEvents(DAY, DAY)],
  ['/calendar/events/7', () => calendarApi.getEvent(7)],
  ['/meetings', () => meetingsApi.getMeetings()],
  ['/zoom/auth-url', () => zoomApi.getAuthUrl()],
])('%s fails in a form that nobody expects, and the log names it', async (path, ask) => {
  // `success: true` takes the answer past the check for refusals, so it is the reader that fails,
  // with `UnexpectedForm`.
  serve({ [path]: { success: true, entries: [], secret: 'x' } });
  await expect(ask()).rejects.toThrow(UnexpectedForm);
  // The log gives names and kinds of fields and the length of a list, but no values: the 'x' under
  // `secret` must not appear.
  expect(logged).toHaveBeenCalledWith(
    `[CalendarAPI] ✗ GET ${path}`,
    'Unexpected form of the answer: {success: boolean,entries: list of 0,secret: string}',
  );
});

describe('whether something was done', () => {
  // Sends the employee to a page to give permission. Alone it means that nothing was done yet;
  // beside `success: true` it changes nothing.
  const page = { requires_auth: true, auth_url: 'https://a.test' };
  // An answer with neither flag, such as one with only `data`, counts as done. A refusal needs an
  // explicit false or the page.
  it.each([
    [{ success: true }, true],
    [{ status: true }, true],
    [{ success: false, status: true }, true],
    [{ data: { id: 7 } }, true],
    [{ success: false, message: 'No' }, false],
    [{ status: false, message: 'No' }, false],
    [{ status: false, ...page }, false],
    [page, false],
    [{ success: true, ...page }, true],
  ])('%j: %s', async (answer, isDone) => {
    serve({ '/calendar/events': answer });
    // Success becomes undefined and a failure becomes the server's own words, so one comparison
    // covers both. For a refusal the whole answer must come through, `auth_url` included, because
    // the screen needs it to go on.
    const failure = await calendarApi.createEvent(PAYLOAD).then(
      () => undefined,
      (error) => refusalOf(error),
    );
    expect(failure).toEqual(isDone ? undefined : answer);
  });
});

describe('an event', () => {
  // Each source below must yield exactly this, whatever name the picture has there and whether or
  // not the source itself marks the person as host.
  const OWEN = { id: 103, name: 'Owen', image: 'o.png', isHost: true };
  // In the row of the invitation, 9 is the invitation's id and 103 the person's; the picture
  // stands on the invitation and is still found. Where the meeting gives only the id 103, name and
  // picture come from the participant with that id, and Hana, 104, is passed over.
  it.each<[string, Partial<SentEvent>]>([
    ['the meeting', { meeting: { host: { id: 103, name: 'Owen', profile_image_url: 'o.png' } } }],
    [
      'a participant',
      { participants: [{ id: 103, name: 'Owen', profile_image: 'o.png', is_organizer: true }] },
    ],
    [
      'the person of an invitation',
      {
        participants: [],
        attendees: [{ id: 9, role: 'host', avatar: 'o.png', employee: { id: 103, name: 'Owen' } }],
      },
    ],
    [
      'a participant of the meeting',
      { meeting: { participants: [{ id: 103, name: 'Owen', avatar: 'o.png', is_host: true }] } },
    ],
    [
      'the meeting, which gives only the id',
      {
        meeting: { host: { id: 103 } },
        participants: [{ id: 103, name: 'Owen', avatar: 'o.png' }],
        organizer: { id: 104, name: 'Hana' },
      },
    ],
    ['the organizer', { organizer: { id: 103, name: 'Owen', profile_image_url: 'o.png' } }],
  ])('has its host from %s', (_, people) => {
    const { host, participants } = readEvent({ id: 1, ...people });
    expect(host).toEqual(OWEN);
    // Guards against an invitation's id, such as 9, being taken for the person's. With no
    // participants this holds by itself.
    expect(participants.every(({ id }) => id === 103)).toBe(true);
  });

  // `is_meeting` decides where it is given, even against `event_type: 'call'`. A type that is not
  // known, such as 'holiday', becomes 'other'.
  it.each<[Partial<SentEvent>, string]>([
    [{ is_meeting: true, event_type: 'call' }, 'meeting'],
    [{ event_type: 'meeting' }, 'meeting'],
    [{ eventable_type: 'App\\Models\\Meeting' }, 'meeting'],
    [{ is_meeting: false, event_type: 'event' }, 'event'],
    [{ event_type: 'holiday' }, 'other'],
  ])('%j is a kind of %s', (fields, kind) => {
    expect(readEvent(fields).kind).toBe(kind);
  });

  it.each<[Partial<SentEvent>, string | undefined]>([
    [{ meeting: { join_url: 'https://a.test/1' }, meet_url: 'https://b.test/2' }, 'https://a.test/1'],
    [{ meeting: { join_url: undefined }, meet_url: 'http://b.test/2' }, 'http://b.test/2'],
    [{ meeting: { join_url: 'javascript:alert(1)' } }, undefined],
    [{ meet_url: 'file:///etc/passwd' }, undefined],
    [{ meet_url: ' meet.a.test/stand-up?room=4 ' }, 'https://meet.a.test/stand-up?room=4'],
    [{ meeting: { join_url: 'Room 4.12' }, meet_url: 'WWW.b.test:8080' }, 'https://WWW.b.test:8080'],
    [{ meeting: { join_url: 'javascript:a.test/%0aalert(1)' }, meet_url: 'ines@a.test' }, undefined],
    [{}, undefined],
  ])('%j is joined at %s', (links, address) => {
    // `readEvent` may keep a text that leads nowhere as `link`; `joinAddress` is what withholds it
    // from becoming a link.
    expect(joinAddress(readEvent(links))).toBe(address);
  });

  // Text is tried as JSON first, then for the number it begins with: '15 minutes' gives 15, 'soon'
  // gives nothing. In the last row the event speaks of reminders itself, so the meeting's 5 is not
  // used.
  it.each<[Partial<SentEvent>, number[]]>([
    [{ reminder_minutes_before: [10, 45] }, [10, 45]],
    [{ reminder_minutes_before: ['10', 'soon', '45'] }, [10, 45]],
    [{ reminder_minutes_before: '[10, "45"]' }, [10, 45]],
    [{ reminder_minutes_before: 15 }, [15]],
    [{ reminder_minutes_before: '15 minutes' }, [15]],
    [{ reminder_minutes_before: '' }, []],
    [{ has_reminder: false, reminder_minutes_before: [10] }, []],
    [{ meeting: { has_reminder: true, reminder_minutes_before: 5 } }, [5]],
    [{ has_reminder: true, meeting: { reminder_minutes_before: 5 } }, []],
  ])('%j reminds %j minutes before', (fields, minutes) => {
    expect(readEvent(fields).reminders).toEqual(minutes);
  });
});

// Pushed messages bring ids as text as well. Null entries leave a list, and a null field becomes
// undefined, which the readers' default values rely on.
test.each([
  [
    'call.initiated',
    {
      call_id: '7',
      initiator: { id: '103' },
      chat_group_id: '9',
      participants: [null, { employee_id: '103' }],
    },
    { call_id: 7, initiator: { id: 103 }, chat_group_id: 9, participants: [{ employee_id: 103 }] },
  ],
  [
    'call.answered',
    { call_id: '7', answered_by_employee_id: '103' },
    { call_id: 7, answered_by_employee_id: 103 },
  ],
  ['call.ended', { call_id: '7', end_reason: null }, { call_id: 7, end_reason: undefined }],
])('%s names the call and its people by numbers', (_, sent, read) => {
  expect(normalizePayload(sent)).toEqual(read);
});

// The type may stand in the activity or its `data`, and the activity may be wrapped or be the
// event itself.
test.each([
  { activity: { data: { type: 'meeting_updated' } } },
  { activity: { type: 'event_cancelled' } },
  { data: { type: 'meeting_invitation' } },
  { type: 'meeting_invitation' },
])('the activity %j has the calendar requested again', async (activity) => {
  const sent = serve({ '/calendar/events': [] });
  const { unmount } = renderHook(() => useCalendarEvents(DAY, DAY));
  // The first request has to be out before the activity is fired, so that the second can be told
  // from it. The answer stays fresh for five minutes, so the view has no cause of its own to ask
  // again this soon.
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  fire('pusher:new_activity', activity);
  await vi.waitFor(() => expect(sent).toHaveLength(2));
  // A view left mounted would go on requesting when later tests fire events.
  unmount();
});
