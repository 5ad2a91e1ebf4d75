/*
 * Follows meetings and events through the calendar and meetings endpoints: planning, moving,
 * rights, connecting an account and syncing. Most tests begin with the same meeting, which one
 * employee hosts and another is invited to, and then ask as either of them.
 */
import { expect, test } from 'vitest';
import { INES, OWEN, testCompany } from '../../testing';

const server = testCompany();
const ROSALIND = 'rosalind.pike@tarnfield.com';

// biome-ignore lint/suspicious/noExplicitAny: the tests say what they expect of an answer.
type Data = any;

const ask = (email: string, method: string, path: string, body?: object) =>
  server.controls.as<Data>(email, method, path, body);

/**
 * In July New York is four hours behind UTC, so 23:30 on the 5th is 03:30 on the 6th. The day
 * differs between the two, which shows by which one the calendar sorts.
 */
const TEA = {
  title: 'Tea',
  event_type: 'meeting',
  start_time: '2027-07-05 23:30:00',
  end_time: '2027-07-06 00:30:00',
  timezone: 'America/New_York',
  participant_ids: [101],
};

const titlesOn = async (email: string, day: string): Promise<string[]> =>
  (await ask(email, 'GET', `/calendar/events?start_date=${day}&end_date=${day}`)).data.map(
    ({ title }: Data) => title,
  );

test('a planned meeting stands in the calendars of all, on its day in UTC', async () => {
  const { data, meeting } = await ask(OWEN, 'POST', '/calendar/events', TEA);
  expect(data).toMatchObject({ start_time: '2027-07-06 03:30:00', end_time: '2027-07-06 04:30:00' });
  expect(meeting).toMatchObject({ platform: 'manual', join_url: null, status: 'scheduled' });
  // The event and its meeting have separate ids: /calendar/events takes the first, /meetings the
  // second.
  expect(meeting.id).not.toBe(data.id);
  expect(await titlesOn(INES, '2027-07-05')).toEqual([]);
  expect(await titlesOn(INES, '2027-07-06')).toEqual(['Tea']);
  expect(await server.controls.events('private-activity.101')).toMatchObject([
    {
      data: { activity: { data: { type: 'meeting_invitation', event_id: data.id, meeting_id: meeting.id } } },
    },
  ]);
});

test.each([
  // The planner writes the wall time of a zone, the meetings page a moment.
  [{ start_time: '2027-07-07 10:00:00', timezone: 'Asia/Tokyo' }, '2027-07-07T01:00:00.000Z', 60],
  [{ scheduled_at: '2027-07-07T10:00:00.000Z', duration: 15 }, '2027-07-07T10:00:00.000Z', 15],
  [{ scheduled_at: '2027-07-07 10:00:00' }, '2027-07-07T14:00:00.000Z', 60],
  [{ title: 'Coffee' }, '2027-07-06T03:30:00.000Z', 60],
])('%j moves a meeting to %s', async (change, scheduled_at, duration) => {
  const { meeting } = await ask(OWEN, 'POST', '/calendar/events', TEA);
  // Ten o'clock in Tokyo is 01:00 UTC. A wall time without a zone is read in the meeting's own, so
  // 10:00 in New York becomes 14:00 UTC. What a change leaves out stays, such as the 60 minutes
  // or, with a new title, the time.
  const { data } = await ask(OWEN, 'PUT', `/meetings/${meeting.id}`, change);
  expect(data).toMatchObject({ scheduled_at, duration, participants: [{ role: 'host' }, {}] });
});

test('only its host changes a meeting, and nobody sees what they were taken out of', async () => {
  const { data } = await ask(OWEN, 'POST', '/calendar/events', TEA);
  const path = `/calendar/events/${data.id}`;
  await expect(ask(INES, 'PUT', path, { title: 'Coffee' })).rejects.toThrow('403');
  await expect(ask(INES, 'DELETE', path)).rejects.toThrow('403');
  // 23:00 is half an hour before the start, which was not changed, so the stored start is what the
  // new end is checked against.
  await expect(ask(OWEN, 'PUT', path, { end_time: '2027-07-05 23:00:00' })).rejects.toThrow(
    'after the start',
  );
  // An empty list takes the guest out, and the event then answers with 404 instead of the 403 they
  // got as a participant.
  await ask(OWEN, 'PUT', path, { participant_ids: [] });
  await expect(ask(INES, 'GET', path)).rejects.toThrow('404');
});

test('an account is connected on the page to which its address leads', async () => {
  const zoom = { ...TEA, platform: 'zoom' };
  await expect(ask(INES, 'POST', '/meetings', zoom)).rejects.toThrow('ZOOM_NOT_CONNECTED');
  await expect(ask(OWEN, 'POST', '/meetings', TEA)).rejects.toThrow('NO_PLATFORM_CONNECTED');
  // The same lack of an account is told in two ways: /meetings refuses with a code, while the
  // calendar answers with success false and an address to connect at. In neither case is a meeting
  // made.
  const { success, auth_url } = await ask(INES, 'POST', '/calendar/events', zoom);
  expect(success).toBe(false);
  expect(await titlesOn(INES, '2027-07-06')).toEqual([]);

  // Opening the page just asks; the POST is what connects. After that the address is used up and
  // gives 404.
  expect(await (await fetch(auth_url)).text()).toContain('Let Rivive use your Zoom account?');
  expect((await ask(INES, 'GET', '/zoom/status')).connected).toBe(false);
  expect(await (await fetch(auth_url, { method: 'POST' })).text()).toContain('Zoom is connected');
  expect((await fetch(auth_url)).status).toBe(404);
  expect(await ask(INES, 'GET', '/zoom/status')).toMatchObject({
    connected: true,
    data: { zoom_email: INES },
  });
  expect((await ask(INES, 'POST', '/calendar/events', zoom)).meeting.join_url).toContain('zoom.example.com');
});

test('a sync brings what the outside calendar holds, once', async () => {
  await expect(ask(ROSALIND, 'POST', '/calendar/sync')).rejects.toThrow('GOOGLE_NOT_CONNECTED');
  expect((await ask(INES, 'POST', '/calendar/sync')).sync_summary).toEqual({ created: 1, updated: 0 });
  // The second sync finds the event it brought before and makes no copy.
  expect((await ask(INES, 'POST', '/calendar/sync')).sync_summary).toEqual({ created: 0, updated: 0 });
});

test('events can be asked for by several kinds', async () => {
  const kinds = async (query: string) => {
    const { data } = await ask(INES, 'GET', `/calendar/events?${query}`);
    // Kinds are reduced to one of each and sorted, so neither the number nor the order of the
    // events matters.
    return [...new Set(data.map(({ event_type }: Data) => event_type))].sort();
  };
  expect(await kinds('event_types[]=event')).toEqual(['event']);
  expect(await kinds('event_types[]=event&event_types[]=meeting')).toEqual(['event', 'meeting']);
});
