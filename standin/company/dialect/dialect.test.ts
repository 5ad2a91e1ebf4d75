/*
 * Starts a company server and checks over HTTP how a chosen dialect changes its answers, from the
 * choice of forms to what a signed-in client receives. Most tests set a dialect through
 * `controls`, then ask as the application, and read the plain state through `controls.as`. The
 * server and its dialect are shared, so a choice holds for later requests until another choice or
 * a reset. One test needs no server and builds `Dialect` directly from the text of an environment
 * variable.
 */
import { expect, test } from 'vitest';
import { INES, testCompany } from '../testing';
import { choiceIn, Dialect, FORMS } from './index';

const server = testCompany();
const { ask, signIn } = server;

/**
 * Tells which forms are in force, by rule name. An empty object means that everything is answered
 * plainly.
 */
const spoken = async () => (await fetch(`${server.company.url}/_/dialect`)).json();

test('a seed chooses the same forms each time, and with others all of them are spoken', async () => {
  const { controls } = server;
  expect(await spoken()).toEqual({});
  // Collects "rule: form" pairs over all seeds, to be compared with the full list at the end.
  const heard = new Set<string>();
  for (let seed = 1; seed <= 60; seed++) {
    await controls.dialect({ seed });
    const forms = await spoken();
    // The same seed as a text must give the same forms as the number.
    await controls.dialect({ seed: `${seed}` });
    expect(await spoken()).toEqual(forms);
    for (const [name, form] of Object.entries(forms)) heard.add(`${name}: ${form}`);
  }
  // The first entry of each list is skipped, so it is not expected among the forms heard.
  const all = Object.entries(FORMS).flatMap(([name, [, ...forms]]) =>
    forms.map((form) => `${name}: ${form}`),
  );
  // Comparing the missing ones with an empty list makes a failure name them. A new form that none
  // of the seeds 1 to 60 chooses fails here.
  expect(all.filter((form) => !heard.has(form))).toEqual([]);
  // Seed 0 is the way back to plain answers.
  await controls.dialect({ seed: 0 });
  expect(await spoken()).toEqual({});
});

test('whichever forms come together, each question has its answer', async () => {
  const token = await signIn();
  // The third path asks for a second page, which the forms for older pages need in order to act.
  const questions = [
    '/chat/messages/103',
    '/chat/group/messages/501',
    '/chat/group/messages/501?page=2&per_page=5',
    '/tasks/board',
    '/calendar/events',
  ];
  for (let seed = 1; seed <= 40; seed++) {
    await server.controls.dialect({ seed });
    const answers = await Promise.all(questions.map((path) => ask('GET', path, undefined, token)));
    // Statuses are compared as one list for each seed, and the seed stands in the failure so that
    // the combination can be set again.
    expect(
      answers.map(({ status }) => status),
      `seed ${seed}`,
    ).toEqual(questions.map(() => 200));
  }
});

test('the environment names a seed or single forms', () => {
  // A bare number is read as a seed, a JSON text as a whole choice, and an unset variable as no
  // choice.
  expect(new Dialect(choiceIn('7')).spoken).toEqual(new Dialect({ seed: 7 }).spoken);
  const forms = { 'sent message': 'text' };
  expect(new Dialect(choiceIn(JSON.stringify({ forms }))).spoken).toEqual(forms);
  expect(new Dialect(choiceIn(undefined)).spoken).toEqual({});
});

test('one form is spoken to the application alone, until a reset', async () => {
  const { controls } = server;
  const path = '/chat/messages/108';
  const asColleague = () => controls.as(INES, 'GET', path);
  // Taken before the dialect is set, to show later that the colleague's answer has not changed.
  const plain = await asColleague();
  await controls.dialect({ forms: { 'first page of messages': 'data' } });
  // An array comes back only if the chat fits on one page and has no system lines or pinned
  // messages. Otherwise this form gives an object.
  expect((await ask('GET', path, undefined, await signIn())).body.data).toBeInstanceOf(Array);
  expect(await asColleague()).toEqual(plain);
  // A form that the rule does not have is rejected, not ignored.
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
  // The body "OK" cannot be parsed, so the request fails in the client although the task was
  // changed. The next line proves the change through the plain road.
  await expect(ask('POST', '/tasks/901/status', { status: 'done' }, token)).rejects.toThrow('JSON');
  expect(await controls.as(INES, 'GET', '/tasks/901')).toMatchObject({ data: { status_key: 'done' } });

  await controls.dialect({ forms: { refusal: 'status: false, with HTTP 200' } });
  // "eaten" is no status of a task. The refusal shows in the body alone, since HTTP says 200.
  expect(await ask('POST', '/tasks/901/status', { status: 'eaten' }, token)).toMatchObject({
    status: 200,
    body: { status: false, message: 'The selected status is invalid.' },
  });

  const event = { title: 'Tea', event_type: 'meeting', platform: 'zoom', start_time: '2030-03-13 15:00:00' };
  const meet = () => ask('POST', '/calendar/events', event, token);
  const name = 'meeting that needs a connection';
  await controls.dialect({ forms: { [name]: 'neither success nor status' } });
  // Names the exact keys, because the point of this form is that `success` and `message` are both
  // absent.
  expect(Object.keys((await meet()).body)).toEqual(['requires_auth', 'auth_url']);
  await controls.dialect({ forms: { [name]: 'HTTP 422' } });
  expect(await meet()).toMatchObject({ status: 422, body: { requires_auth: true } });
});
