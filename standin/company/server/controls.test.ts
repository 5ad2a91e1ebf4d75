/*
 * Runs a demo company's server and checks over HTTP what the controls promise: requests are
 * recorded, faults and bad luck strike as ordered, and a reset starts afresh. The tests share one
 * server, and each signs in for itself where it needs a token. What is set up through
 * `server.controls` is then observed through plain requests, or through a colleague's eyes. Faults
 * left waiting would strike later requests, so tests use theirs up or clear them.
 */
import { once } from 'node:events';
import { connect } from 'node:net';
import { expect, test } from 'vitest';
import { INES, OWEN, testCompany } from '../testing';
import { mayAsk } from './askers';

const server = testCompany();
const { ask, signIn } = server;

test('requests are kept with their sender, body and outcome', async () => {
  const token = await signIn();
  await ask('PUT', '/profile', { profile_tagline: 'Amber' }, token);
  const form = new FormData();
  form.set('shift_id', '1');
  form.set('summary_text', '<p>Done</p>');
  const headers = { authorization: `Bearer ${token}` };
  // No content type is given, because fetch has to write it itself with the boundary of the
  // multipart body.
  await fetch(`${server.company.url}/api/v1/employee/write-summary`, { method: 'POST', headers, body: form });

  const since = new Date();
  // An array has to match in length too, so exactly these three requests may be found. The login
  // has no sender because it came before there was a token.
  expect(await server.controls.requests('/employee/*')).toMatchObject([
    { path: '/api/v1/employee/login', from: null, status: 200 },
    { method: 'PUT', from: INES, body: { profile_tagline: 'Amber' } },
    { from: INES, body: { shift_id: '1', summary_text: '<p>Done</p>' } },
  ]);
  // One millisecond more excludes even a request that was recorded in the same millisecond as
  // `since`.
  expect(await server.controls.requests('', new Date(since.getTime() + 1))).toEqual([]);
  // An unescaped plus in a query is read as a space, which spoils the offset of this time. It has
  // to be refused rather than taken for no limit.
  const unreadable = `${server.company.url}/_/requests?since=2026-03-12T08:00:00+00:00`;
  expect((await fetch(unreadable)).status).toBe(422);
});

test.each([
  [undefined, '127.0.0.1:4280', true],
  ['rivive://app', '127.0.0.1:4280', true],
  ['http://app.rivive.localhost', '127.0.0.1:4280', true],
  ['http://localhost:5500', 'localhost:4280', true],
  ['https://somewhere.test', '127.0.0.1:4280', false],
  ['http://127.0.0.1.somewhere.test', '127.0.0.1:4280', false],
  ['null', '127.0.0.1:4280', false],
  [undefined, 'somewhere.test:4280', false],
])('a page of %s that asks at %s is answered: %s', (origin, host, isAnswered) => {
  expect(mayAsk({ origin, host })).toBe(isAnswered);
});

test('no website beside the demo company can act in it', async () => {
  const headers = { origin: 'https://somewhere.test' };
  const answer = await fetch(`${server.company.url}/_/requests`, { headers });
  expect(answer.status).toBe(403);
});

test('a request is delayed, failed and cut as often as ordered', async () => {
  const { controls } = server;
  const token = await signIn();
  const present = () => ask('POST', '/presence/away', undefined, token);
  // Owen's view tells whether a request was carried out, which its sender can't know once the
  // connection is cut.
  const owenSees = async () =>
    (await controls.as<{ data: { presence_status: string }[] }>(OWEN, 'GET', '/presence')).data[0];

  await controls.fault({
    path: '/presence/away',
    status: 503,
    times: 2,
    body: { message: 'Closed for cleaning' },
  });
  expect(await present()).toEqual({ status: 503, body: { message: 'Closed for cleaning' } });
  expect((await present()).status).toBe(503);
  await controls.fault({ path: '/presence/*', method: 'POST', cut: 'request' });
  await expect(present()).rejects.toThrow();
  // Neither the two failed requests nor the one cut on arrival changed anything.
  expect(await owenSees()).toMatchObject({ presence_status: 'offline' });

  await controls.fault({ path: '/presence/away', cut: 'answer' });
  await expect(present()).rejects.toThrow();
  // The sender sees the same broken connection as before, but this time the request was carried
  // out first.
  expect(await owenSees()).toMatchObject({ presence_status: 'away' });

  // Zero times means every request until the faults are cleared, so both of these break.
  await controls.fault({ path: '*', times: 0, cut: 'request' });
  for (const _ of [1, 2])
    await expect(fetch(`${server.company.url}/up`, { method: 'HEAD' })).rejects.toThrow();
  await controls.clearFaults();
  expect((await fetch(`${server.company.url}/up`, { method: 'HEAD' })).status).toBe(200);

  await controls.fault({ path: '/presence/away', delayMs: 80 });
  const before = performance.now();
  expect((await present()).status).toBe(200);
  // Five milliseconds less than ordered leave room for the rounding of timers.
  expect(performance.now() - before).toBeGreaterThan(75);
});

test('bad luck meets the same requests again with the same seed, and ends with the faults', async () => {
  const { controls } = server;
  // Ordering the weather again starts the same sequence anew. The requests go one after another,
  // so that each keeps its place in it.
  const day = async () => {
    await controls.weather({ seed: 'rain', path: '/up', refuse: 0.2, cut: 0.1 });
    const outcomes: unknown[] = [];
    for (let index = 0; index < 60; index++)
      outcomes.push(
        await fetch(`${server.company.url}/up`).then(
          ({ status }) => status,
          () => 'cut',
        ),
      );
    return outcomes;
  };
  const first = await day();
  expect(await day()).toEqual(first);
  const count = (outcome: unknown) => first.filter((one) => one === outcome).length;
  // Of 60 requests about 12 are refused, 6 cut and 42 answered. The limits lie well below that, so
  // another way of drawing the luck need not break the test.
  expect([count(503) > 5, count('cut') > 1, count(200) > 35]).toEqual([true, true, true]);
  await controls.clearFaults();
  expect((await fetch(`${server.company.url}/up`)).status).toBe(200);
});

test('a busy company has as many conversations and messages as ordered', async () => {
  await server.controls.load({ conversations: 40, messages: 500 });
  const { data } = (await ask('GET', '/chat/contacts', undefined, await signIn())).body;
  // Contacts and groups are counted together, as `conversations` covers both; the ids above 10 000
  // set the added rows apart.
  const rows = [...data.contacts, ...data.groups].filter(({ id }) => id > 10_000);
  expect(rows).toHaveLength(40);
  expect(rows.filter((row) => row.unread_count === 1)).toHaveLength(14);
  expect(rows.every((row) => row.last_message)).toBe(true);
});

test('a reset forgets what happened and who was signed in', async () => {
  const token = await signIn();
  await ask('PUT', '/profile', { name: 'Somebody Else' }, token);
  // Had the reset left this fault waiting, the sign-in at the end would meet it.
  await server.controls.fault({ path: '/login', status: 500 });
  await server.controls.reset();
  // The token was kept in the old records and is unknown to the new ones.
  expect((await ask('GET', '/profile', undefined, token)).status).toBe(401);
  expect((await ask('GET', '/profile', undefined, await signIn())).body.data.employee.name).toBe(
    'Ines Halvorsen',
  );
});

test('the application’s pages may ask with credentials, and a closing one says goodbye without a token', async () => {
  const address = `${server.company.url}/api/v1/employee/presence/offline`;
  for (const origin of ['rivive://app', 'http://127.0.0.1:5500']) {
    const asked = {
      origin,
      'access-control-request-method': 'POST',
      'access-control-request-headers': 'content-type',
    };
    // A browser asks this way before it posts JSON to another origin. With credentials it accepts
    // only its exact origin in the answer, not a wildcard.
    const preflight = await fetch(address, { method: 'OPTIONS', headers: asked });
    expect(Object.fromEntries(preflight.headers)).toMatchObject({
      'access-control-allow-origin': origin,
      'access-control-allow-credentials': 'true',
      'access-control-allow-headers': 'content-type',
    });
  }
  // Carries no authorization, as a beacon sent by a closing page can't set that header.
  const beacon = await fetch(address, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: '{}',
  });
  expect(beacon.status).toBe(200);
});

test('curl needs no headers, and is told when there is no such control', async () => {
  const curl = (path: string, body: string) =>
    fetch(`${server.company.url}/_${path}`, {
      method: 'POST',
      headers: { 'content-type': 'application/x-www-form-urlencoded' },
      body,
    });
  expect((await curl('/faults', '{"path": "/up", "status": 503}')).status).toBe(200);
  expect((await curl('/faults', 'path=/up&status=504')).status).toBe(200);
  const up = async () => (await fetch(`${server.company.url}/up`)).status;
  // Two faults for one path wait in line: the first request takes the first, the second the other,
  // and the third finds none.
  expect([await up(), await up(), await up()]).toEqual([503, 504, 200]);
  await curl('/faults', 'path=/up&delayMs=1');
  expect(await up()).toBe(200);
  // The misspelt field is refused, since the fault would otherwise do nothing and nobody would
  // notice.
  expect((await curl('/faults', 'path=/up&delay=1')).status).toBe(422);
  expect(await (await curl('/fault', '')).json()).toMatchObject({ message: expect.stringContaining('/_/') });
});

test('a realtime connection that is given up while it is delayed harms nobody', async () => {
  await server.controls.fault({ path: '/app/*', delayMs: 50, status: 503 });
  // A bare socket is used because the test has to break the connection in the middle of the
  // handshake.
  const socket = connect(Number(new URL(server.company.url).port), '127.0.0.1');
  socket.write(
    'GET /app/key HTTP/1.1\r\nHost: localhost\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n',
  );
  // The fault is taken when the server has the request.
  await expect.poll(() => server.controls.faults()).toEqual([]);
  // Sends a reset instead of an orderly end while the delay still runs, so the server has its 503
  // left for a connection that is gone.
  socket.resetAndDestroy();
  await once(socket, 'close');
  expect((await fetch(`${server.company.url}/up`)).status).toBe(200);
});
