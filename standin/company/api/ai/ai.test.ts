/*
 * Tests the assistant's endpoints over HTTP against one company that is started once and shared by
 * all tests here. Stored chats and reports are asked for through the controls, which act as a
 * given employee. The model's answers are fetched directly with a token from a real sign-in,
 * because they arrive as a stream of events and are read as text. As state carries over between
 * tests, the first one relies on finding no earlier conversations.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Company, startCompany } from '../..';
import { type CompanyControls, controlsOf } from '../../client';

const INES = 'ines.halvorsen@tarnfield.com';
let company: Company;
let controls: CompanyControls;
beforeAll(async () => {
  company = await startCompany();
  controls = controlsOf(company.url);
});
afterAll(() => company.stop());

/**
 * The cast only satisfies the type of `as`; the method that was passed in is the one sent.
 */
const ask = <Reply>(method: 'GET' | 'POST' | 'PATCH' | 'DELETE', path: string, body?: object) =>
  controls.as<Reply>(INES, method as 'GET', `/ai${path}`, body);

test('a chat is kept once, and comes back page by page', async () => {
  await ask('POST', '/conversations', { client_id: 'c1', title: 'Gauges' });
  // The same client id again, without a title: it must neither add a second chat nor replace the
  // title.
  await ask('POST', '/conversations', { client_id: 'c1' });
  const messages = [1, 2, 3].map((n) => ({ client_id: `m${n}`, role: 'user', content: `No. ${n}` }));
  await ask('POST', '/conversations/c1/messages', { messages });
  // m3 is sent a second time with other words. It has to be changed in place, so the preview
  // becomes "New" and the pages below still hold three messages.
  await ask('POST', '/conversations/c1/messages', { messages: [{ ...messages[2], content: 'New' }] });
  const list = await ask<{ data: object[] }>('GET', '/conversations');
  expect(list.data).toMatchObject([{ title: 'Gauges', preview: 'New' }]);
  type Page = { data: { data: { client_id: string }[]; has_more: boolean } };
  const page = (query: string) => ask<Page>('GET', `/conversations/c1/messages?limit=2${query}`);
  const newest = (await page('')).data;
  // Two of three messages fit, counted from the newest: the slice runs from 1 to 3, and m1 is left
  // for the next page.
  expect([newest.data.map(({ client_id }) => client_id), newest.has_more]).toEqual([['m2', 'm3'], true]);
  // m2 stands at index 1, so the page ends there and starts at 0, with nothing older left.
  expect((await page('&before=m2')).data).toMatchObject({ data: [{ client_id: 'm1' }], has_more: false });
});

test('the model calls a tool, reads its answer aloud, and says what was prepared for it', async () => {
  const headers = { 'content-type': 'application/json' };
  const account = { email: INES, password: 'kessock-weir', platform: 'web', device_id: 'of-the-test' };
  const signedIn = await fetch(`${company.url}/api/v1/employee/login`, {
    method: 'POST',
    headers,
    body: JSON.stringify(account),
  });
  const authorization = `Bearer ${(await signedIn.json()).token}`;
  const user = { role: 'user', content: 'What are my tasks?' };
  const respond = async (input: object[]) => {
    const answer = await fetch(`${company.url}/api/v1/employee/ai/openai/responses`, {
      method: 'POST',
      headers: { ...headers, authorization },
      body: JSON.stringify({ input, tools: [{}] }),
    });
    return answer.text();
  };
  // Asked with tools on offer, the model has to call one instead of answering in words.
  expect(await respond([user])).toContain('"name":"get_my_tasks"');
  // The id in brackets is meant for the model, and the spoken answer below has to come without it.
  const output = { type: 'function_call_output', output: '- Call the bank  [task id 7]' };
  expect(await respond([user, { type: 'function_call' }, output])).toContain('"text":"- Call the bank"');
  // A prepared answer goes before an improvised one, so the same question now gets these words
  // instead of a tool call.
  await controls.model({ text: 'Prepared' });
  expect(await respond([user])).toContain('Prepared');
});

test('reports say what the assistant is asked about them', async () => {
  const report = (path: string) => controls.as(INES, 'GET', path);
  expect(await report('/productivity-status')).toMatchObject({
    data: { status: expect.any(String), score: expect.any(Number) },
  });
  expect(await report('/announcements?page=1&per_page=1')).toMatchObject({
    data: { data: [{ is_read: expect.any(Boolean) }] },
  });
});
