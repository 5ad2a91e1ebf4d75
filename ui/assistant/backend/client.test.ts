/*
 * Tests the assistant's client against served answers. One group changes the company in the middle
 * of some work and checks that nothing passes from one to the other; the table then checks that
 * the different wrappings of an answer are read to the same result. `enter` changes the company by
 * storing a token and firing the event, and `serve` answers by path and returns the requests it
 * saw.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { UnexpectedForm } from '../../core/request';
import { Refused, type SentRequest, serve } from '../../core/session/fixtures';
import { openAssistantWithPrompt, takeHandOver } from '../../core/window/assistant-hand-over';
import { createChatModel } from '../core/model';
import { listUsageDays } from '../core/usage';
import {
  AiApiError,
  applyMemoryOps,
  closeTurn,
  conversationsApi,
  fetchBootstrap,
  getBackendState,
  isRefusal,
  isServerMode,
  newTurnId,
  putSettings,
} from './client';

let sent: SentRequest[];
const enter = (token: string) => {
  localStorage.setItem('authToken', token);
  fire('workspace:changed');
};

// Clearing the storage fires no `workspace:changed`, so the company is left through `enter` first;
// listeners would otherwise carry its state into the next test.
afterEach(() => {
  enter('');
  localStorage.clear();
  vi.unstubAllGlobals();
});

test('a turn is closed at the company where it began', async () => {
  sent = serve({});
  enter('1|first');
  // The id is drawn under the first token and closed under the second. The request must still
  // carry `1|first`, so the token has to be remembered with the turn, not read at closing.
  const turnId = newTurnId();
  enter('2|second');
  await closeTurn(turnId, true);
  expect(sent).toMatchObject([{ path: `/ai/turns/${turnId}/close`, token: '1|first' }]);
});

test('what one company says late of its model is not taken for what the next one says', async () => {
  enter('1|first');
  const models = ['first', 'second'];
  const answers: (() => void)[] = [];
  serve({
    '/ai/bootstrap': () => {
      // The model is taken when the request arrives, not when it is answered: the first request
      // holds `first` even though it is answered last.
      const answer = { status: true, data: { ai: { model: models.shift() } } };
      return new Promise((resolve) => answers.push(() => resolve(answer)));
    },
  });
  const late = isServerMode();
  enter('2|second');
  const now = isServerMode();
  // Answered in reverse order. Both requests must be out by now, since `?.` would skip a missing
  // one and the await below would hang.
  answers[1]?.();
  expect(await now).toBe(true);
  answers[0]?.();
  // The late answer makes its own caller get `false` and leaves the second company's model in
  // place.
  expect([await late, getBackendState()]).toEqual([false, { model: 'second' }]);
});

test('an answer of the model ends with the stay at the company, and is counted nowhere else', async () => {
  enter('1|first');
  serve({ '/ai/bootstrap': { status: true, data: {} } });
  // Settled before `fetch` is replaced, because the replacement changes the company on its first
  // call.
  await isServerMode();
  vi.stubGlobal('fetch', async (_: string, { signal }: RequestInit) => {
    // The change happens while the request is under way and must abort its signal. Without that,
    // the response below would come through and count 9 input tokens.
    enter('2|second');
    signal?.throwIfAborted();
    return new Response('data: {"type":"response.completed","response":{"usage":{"input_tokens":9}}}\n\n');
  });
  await expect(createChatModel('low').answer([])).rejects.toThrow('The workspace has changed');
  expect(listUsageDays()).toEqual([]);
});

test('a question that was handed over goes to no other company', () => {
  openAssistantWithPrompt(() => {}, 'Sum up the meeting');
  enter('2|second');
  // `toEqual` ignores undefined properties, so an empty object would pass as well; what counts is
  // that no prompt is left.
  expect(takeHandOver()).toEqual({ prompt: undefined });
});

const CHAT = { id: 17, client_id: 'c1' };
const SAID = { id: 4, client_id: 'u-1', role: 'user', content: 'Hello' };
const chats = (lastPage: number) => ({ items: [CHAT], lastPage });
const said = (hasMore: boolean) => ({ messages: [SAID], hasMore });
const list = () => conversationsApi.list();
const messages = () => conversationsApi.messages('c1');
/**
 * The result is replaced by a word, so that success and both kinds of refusal can be compared in
 * one column.
 */
const settings = () => putSettings({ daily_briefing: false }).then(() => 'kept');
const fact = { op: 'delete', id: 'f1' } as const;

// Each row holds the path below `/ai`, the call, the served answer and the expected result. A page
// count of `'3'` becomes the number 3, a missing one becomes 1, and a missing `has_more` becomes
// false. For the memory, `rejected: [0]` is an index into the operations sent, so the first one
// comes back instead of an error.
test.each<[string, () => Promise<unknown>, unknown, unknown]>([
  ['/bootstrap', fetchBootstrap, { data: { ai: { model: 'm' } } }, { ai: { model: 'm' } }],
  ['/bootstrap', fetchBootstrap, { memory: [], settings: {} }, { memory: [], settings: {} }],
  ['/conversations', list, { data: [CHAT], meta: { last_page: '3' } }, chats(3)],
  ['/conversations', list, { data: { data: [CHAT], meta: { last_page: 2 } } }, chats(2)],
  ['/conversations', list, { data: [CHAT] }, chats(1)],
  ['/conversations', () => conversationsApi.create('c1'), { status: true, data: CHAT }, CHAT],
  ['/conversations', () => conversationsApi.create('c1'), CHAT, CHAT],
  ['/conversations/c1/messages', messages, { data: { data: [SAID], has_more: true } }, said(true)],
  ['/conversations/c1/messages', messages, { data: [SAID], has_more: true }, said(true)],
  ['/conversations/c1/messages', messages, { data: [SAID] }, said(false)],
  ['/conversations/c1/messages', messages, [SAID], said(false)],
  ['/settings', settings, { status: true }, 'kept'],
  ['/settings', settings, { status: false, message: 'Not allowed' }, 'refused for good'],
  ['/settings', settings, { status: false, code: 'ai_rate_limited' }, 'refused for now'],
  ['/settings', settings, new Refused(500), 'refused for now'],
  ['/memory/ops', () => applyMemoryOps([fact]), { status: true }, []],
  [
    '/memory/ops',
    () => applyMemoryOps([fact]),
    { status: false, code: 'ai_sensitive_value', rejected: [0] },
    [fact],
  ],
])('%s is understood in each of its forms', async (path, ask, answer, understood) => {
  enter('1|first');
  serve({ [`/ai${path}`]: answer });
  // A failed expectation in here rejects in turn, so an error of another class fails the row. A
  // plain `status: false` is for good; the rate limit and a 500 are for now.
  const given = await ask().catch((error) => {
    expect(error).toBeInstanceOf(AiApiError);
    return isRefusal(error) ? 'refused for good' : 'refused for now';
  });
  expect(given).toEqual(understood);
});

test('chats in a form that nobody knows are a failure: none would mean that they were deleted elsewhere', async () => {
  enter('1|first');
  serve({
    '/ai/conversations': { data: { rows: [CHAT] } },
    '/ai/conversations/c1/messages': { rows: [SAID] },
  });
  // The table's lists lie under `data`, under `data.data` or, for messages, bare. `rows` fits none
  // of these, and an empty list in return would fail here.
  for (const ask of [list, messages]) await expect(ask()).rejects.toThrow(UnexpectedForm);
});
