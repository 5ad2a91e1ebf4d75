/*
 * Runs the calendar's request functions, the wait for a connected account and the removal of
 * double entries against answers made up by `serve`, which also records what was sent. The tests
 * compare that record with the paths, bodies and number of requests expected. Failures are caught
 * as values and read through `statusOf` and `refusalOf`, as a screen would do it. The wait for an
 * account runs on fake time, so minutes of polling pass at once.
 */
import { afterEach, beforeEach, expect, it, test, vi } from 'vitest';
import { fire, listen } from '../../core/events';
import { Refused, serve } from '../../core/session/fixtures';
import type { CalendarDay } from '../../core/time';
import { openAuthPage, waitForConnection } from './accounts';
import { calendarApi, meetingsApi, refusalOf, statusOf } from './client';
import { dedupeCalendarEvents } from './events';
import { readEvent } from './read-answers';
import type { CalendarEventPayload } from './records';

const DAY = '2026-03-12' as CalendarDay;

// `ask` logs a failure to the console before it throws again; the tests that provoke failures
// would fill the output with that.
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// Absent values must leave no trace in the address: an empty list of kinds adds no
// `event_types[]`, while two kinds repeat the key, once for each.
it('asks for each kind of event by name, and for nothing that was not given', async () => {
  const sent = serve({ '/calendar/events': [] });
  await calendarApi.getEvents(DAY, DAY);
  await calendarApi.getEvents(DAY, DAY, ['meeting', 'event']);
  await calendarApi.searchEmployees();
  await calendarApi.syncGoogleCalendar();
  expect(sent.map(({ path }) => decodeURIComponent(path))).toEqual([
    '/calendar/events?start_date=2026-03-12&end_date=2026-03-12',
    '/calendar/events?start_date=2026-03-12&end_date=2026-03-12&event_types[]=meeting&event_types[]=event',
    '/calendar/employees',
    '/calendar/sync',
  ]);
  // `toEqual` passes over keys whose value is undefined, so this holds whether the two dates are
  // left out or stand there without a value.
  expect(sent.at(-1)?.body).toEqual({});
});

// The third row is a refusal inside an answer with status 200: `isRefusal` finds `success: false`,
// so it fails like the others and keeps its 200. An answer without a message gives undefined, not
// a text made up here.
test.each([
  [new Refused(401, { message: 'Unauthenticated.' }), 401, 'Unauthenticated.'],
  [new Refused(500, {}), 500, undefined],
  [{ success: false, message: 'The room is taken.' }, 200, 'The room is taken.'],
])('%j is left to the caller: asked once, and no session ends', async (answer, status, message) => {
  localStorage.setItem('authToken', '1|first');
  const ended = vi.fn();
  const stop = listen('auth:unauthorized', ended);
  const sent = serve({ '/meetings/7': answer });
  // A call that wrongly succeeds is noticed too: `statusOf` gives undefined for what is no
  // `RequestError`.
  const failure = await meetingsApi.cancelMeeting(7).catch((error) => error);
  expect([statusOf(failure), refusalOf(failure).message]).toEqual([status, message]);
  expect(sent).toHaveLength(1);
  expect(ended).not.toHaveBeenCalled();
  stop();
});

// One good flag outweighs a bad one, since `isRefusal` looks for true before it looks for false.
it('takes "status" for "success"', async () => {
  const answer = { success: false, status: true };
  serve({ '/meetings/7': answer });
  expect(await meetingsApi.cancelMeeting(7)).toEqual(answer);
});

// Without JSON there is no id to read, so `createEvent` gives undefined but does not fail: the
// event may well exist. `getEvents` has to return a list and must reject.
it('takes a change for done that is answered without JSON', async () => {
  vi.stubGlobal('fetch', async () => new Response('OK'));
  await calendarApi.deleteEvent(7);
  expect(await calendarApi.createEvent({} as CalendarEventPayload)).toBeUndefined();
  await expect(calendarApi.getEvents(DAY, DAY)).rejects.toThrow();
});

// Entry 1 opens the key `m:7`, entry 3 replaces it because it has participants, and entry 4 comes
// too late to replace 3. A Map keeps a key's first place, hence 3 before 2. The second entry with
// id 2 is dropped.
it('keeps one entry for a meeting, the one that says who takes part', () => {
  const people = [{ id: 3 }];
  const events = [
    { id: 1, meeting: { id: 7 } },
    { id: 2 },
    { id: 3, meeting: { id: 7 }, participants: people },
    { id: 4, meeting: { id: 7 }, participants: people },
    { id: 2, title: 'Again' },
  ];
  expect(dedupeCalendarEvents(events.map(readEvent)).map(({ id }) => id)).toEqual([3, 2]);
});

it('waits until an account is connected, through failures, but not in another workspace', async () => {
  vi.useFakeTimers();
  const opened = vi.fn();
  vi.stubGlobal('open', opened);
  const status = vi.fn<() => unknown>(() => new Refused(500));
  const sent = serve({
    '/zoom/auth-url': { success: true, auth_url: 'https://zoom.test/1' },
    '/zoom/status': status,
  });
  await openAuthPage('zoom');
  expect(opened).toHaveBeenCalledWith('https://zoom.test/1', '_blank', 'noopener,noreferrer');

  // The second wait takes the first one's place in `waiting`, so the first ends with false at its
  // next poll. The second meets failures at 3, 6 and 9 seconds and finds the account connected at
  // 12.
  const replaced = waitForConnection('zoom');
  const connected = waitForConnection('zoom');
  await vi.advanceTimersByTimeAsync(9_000);
  status.mockReturnValue({ success: true, connected: true, data: { zoom_email: 'ines@tarnfield.test' } });
  await vi.advanceTimersByTimeAsync(3_000);
  expect(await Promise.all([replaced, connected])).toEqual([false, true]);

  status.mockReturnValue({ success: true, connected: false });
  const never = waitForConnection('zoom');
  // Longer than the 300 seconds after which the wait gives up.
  await vi.advanceTimersByTimeAsync(400_000);
  expect(await never).toBe(false);

  const abandoned = waitForConnection('zoom');
  fire('workspace:changed');
  // Empties the record in place, so that what follows counts only requests sent after the change
  // of workspace. The wait checks for that change before it asks, hence none.
  sent.length = 0;
  await vi.advanceTimersByTimeAsync(3_000);
  expect(await abandoned).toBe(false);
  expect(sent).toEqual([]);
});
