import { expect, test } from 'vitest';
import { INES, OWEN, testCompany } from '../testing';
import { choiceIn, Dialect, FORMS } from './index';

const server = testCompany();
const { ask, signIn } = server;

const spoken = async () => (await fetch(`${server.company.url}/_/dialect`)).json();

test('a seed chooses the same forms each time, and with others all of them are spoken', async () => {
  const { controls } = server;
  expect(await spoken()).toEqual({});
  const heard = new Set<string>();
  for (let seed = 1; seed <= 60; seed++) {
    await controls.dialect({ seed });
    const forms = await spoken();
    await controls.dialect({ seed: `${seed}` });
    expect(await spoken()).toEqual(forms);
    for (const [name, form] of Object.entries(forms)) heard.add(`${name}: ${form}`);
  }
  const all = Object.entries(FORMS).flatMap(([name, [, ...forms]]) =>
    forms.map((form) => `${name}: ${form}`),
  );
  expect(all.filter((form) => !heard.has(form))).toEqual([]);
  await controls.dialect({ seed: 0 });
  expect(await spoken()).toEqual({});
});

test('the environment names a seed or single forms', () => {
  expect(new Dialect(choiceIn('7')).spoken).toEqual(new Dialect({ seed: 7 }).spoken);
  const forms = { 'sent message': 'text' };
  expect(new Dialect(choiceIn(JSON.stringify({ forms }))).spoken).toEqual(forms);
  expect(new Dialect(choiceIn(undefined)).spoken).toEqual({});
});

test('one form is spoken to the application alone, until a reset', async () => {
  const { controls } = server;
  const path = '/chat/messages/108';
  const asColleague = () => controls.as(INES, 'GET', path);
  const plain = await asColleague();
  await controls.dialect({ forms: { 'first page of messages': 'data' } });
  expect((await ask('GET', path, undefined, await signIn())).body.data).toBeInstanceOf(Array);
  expect(await asColleague()).toEqual(plain);
  await expect(controls.dialect({ forms: { 'first page of messages': 'data.rows' } })).rejects.toThrow(
    'GET /_/',
  );
  await controls.reset();
  expect(await spoken()).toEqual({});
});

test('what was done and what is refused is answered in any form that clients know', async () => {
  const { controls } = server;
  const token = await signIn();
  await controls.dialect({ forms: { 'deed that was done': 'OK, not JSON' } });
  await expect(ask('POST', '/tasks/901/status', { status: 'done' }, token)).rejects.toThrow('JSON');
  expect(await controls.as(INES, 'GET', '/tasks/901')).toMatchObject({ data: { status_key: 'done' } });

  await controls.dialect({ forms: { refusal: 'status: false, with HTTP 200' } });
  expect(await ask('POST', '/tasks/901/status', { status: 'eaten' }, token)).toMatchObject({
    status: 200,
    body: { status: false, message: 'The selected status is invalid.' },
  });

  const event = { title: 'Tea', event_type: 'meeting', platform: 'zoom', start_time: '2030-03-13 15:00:00' };
  const meet = () => ask('POST', '/calendar/events', event, token);
  const name = 'meeting that needs a connection';
  await controls.dialect({ forms: { [name]: 'neither success nor status' } });
  expect(Object.keys((await meet()).body)).toEqual(['requires_auth', 'auth_url']);
  await controls.dialect({ forms: { [name]: 'HTTP 422' } });
  expect(await meet()).toMatchObject({ status: 422, body: { requires_auth: true } });
});

test('a strict server knows the messages of a chat, and how many may be asked for', async () => {
  const { controls } = server;
  const token = await signIn();
  const after = async (id: unknown, limit = 15) =>
    (await ask('GET', `/chat/messages/103?after_id=${id}&limit=${limit}`, undefined, token)).status;
  expect([await after(2264), await after(2263), await after(2264, 100)]).toEqual([200, 200, 200]);
  await controls.dialect({ strict: true });
  expect([await after(2264), await after(2263), await after(2264, 100)]).toEqual([200, 404, 422]);
});

test('to a strict server dm means all conversations of two, and a message read is that one', async () => {
  const { controls } = server;
  const token = await signIn();
  const write = async (from: string, message: string) =>
    (await controls.as<{ data: { id: number } }>(from, 'POST', '/chat/send', { receiver_id: 101, message }))
      .data.id;
  const unread = async () => {
    const { body } = await ask('GET', '/chat/contacts', undefined, token);
    const of = (id: number) => body.data.contacts.find((row: { id: number }) => row.id === id).unread_count;
    return [of(103), of(104)];
  };
  await controls.dialect({ strict: true });
  await ask('POST', '/chat/messages/mark-all-read', {}, token);
  await write(OWEN, 'Tea?');
  const last = await write(OWEN, 'Or coffee?');
  await write('mateus.barreto@tarnfield.com', 'Soup?');
  expect(await unread()).toEqual([2, 1]);
  await ask('POST', `/chat/messages/${last}/read`, {}, token);
  expect(await unread()).toEqual([1, 1]);
  await ask('POST', '/chat/messages/mark-all-read', { dm: true, contact_id: 103 }, token);
  expect(await unread()).toEqual([0, 0]);
});
