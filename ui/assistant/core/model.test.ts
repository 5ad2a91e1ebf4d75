/*
 * Runs createChatModel against a stubbed fetch and checks the answer that comes back, the request
 * that went out, the usage that was counted and the words shown on failure. The stub tells three
 * addresses apart: the deployment's config file, the model's requests under /openai/, and
 * everything else, which gets the bootstrap data. A test sets `answer` for the next model response
 * and reads `sent` for what was requested. `served` is shared state as well: the test that clears
 * it leaves it cleared, so a test placed after it would no longer get gpt-5-nano.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { AiApiError, fetchBootstrap, isServerMode } from '../backend/client';
import { describeAssistantError } from './describe-error';
import { createChatModel, type ModelMessage } from './model';
import { estimateCostUsd, listUsageDays, totalUsage } from './usage';

/**
 * The blank line after each event is what makes the parser hand it over, so a test that writes a
 * raw event by hand has to add it too.
 */
const sse = (...events: object[]) => events.map((event) => `data: ${JSON.stringify(event)}\r\n\r\n`).join('');
const text = (delta: string) => ({ type: 'response.output_text.delta', delta });
/**
 * `written` is the raw argument text and not an object, so that a test can pass JSON that stops
 * halfway.
 */
const call = (name: string, written: string) => ({
  type: 'response.output_item.done',
  item: { type: 'function_call', call_id: `c-${name}`, name, arguments: written },
});
/**
 * The cached tokens are part of the input: 8000 are fresh and 2000 cached.
 */
const usage = { input_tokens: 10_000, input_tokens_details: { cached_tokens: 2000 }, output_tokens: 1000 };

/** The model that the assistant's server names. */
let served: string | undefined = 'gpt-5-nano';
/** What the model's server answers, cut into pieces of a few characters. */
let answer: () => Response;
const sent: { headers: Record<string, string>; body: Record<string, unknown> }[] = [];
/**
 * Cuts by bytes and not by characters, so a cut can fall inside "ö" (two bytes), "🌊" (four bytes)
 * or a line end. The reader has to carry the rest over to the next piece.
 */
const inPieces = (whole: string) => {
  const bytes = new TextEncoder().encode(whole);
  return new ReadableStream({
    start(controller) {
      for (let at = 0; at < bytes.length; at += 7) controller.enqueue(bytes.slice(at, at + 7));
      controller.close();
    },
  });
};

// The token and the stub must be in place before isServerMode() asks, and it must be awaited:
// createChatModel throws as long as serverModeSync() is false.
beforeAll(async () => {
  localStorage.setItem('authToken', '1|first');
  vi.stubGlobal('fetch', async (address: string, { headers, body }: { headers: never; body: string }) => {
    // The blanks around the name are deliberate input: the test of the fallback expects plain
    // "gpt-4o".
    if (address === '/gpt-config.json') return Response.json({ apiKey: 'unused', model: ' gpt-4o ' });
    if (!address.includes('/openai/'))
      return Response.json({ status: true, data: { ai: { model: served } } });
    sent.push({ headers, body: JSON.parse(body) });
    return answer();
  });
  await isServerMode();
});
// Emptied in place, because the tests count their own requests from index 0.
beforeEach(() => {
  sent.length = 0;
});
afterAll(() => {
  localStorage.clear();
  vi.unstubAllGlobals();
});

test('an answer comes piece by piece, with its calls, and is counted', async () => {
  const events = [
    { type: 'response.reasoning_summary_text.delta', delta: 'Hm.' },
    text('Zwölf '),
    text('🌊'),
    call('get_my_tasks', '{"status":"open"}'),
    call('create_task', '{"title":'),
    { type: 'response.completed', response: { usage } },
  ];
  // A function and not one Response, since a body can be read only once and this test sends two
  // requests.
  answer = () => new Response(inPieces(sse(...events)));
  const heard: string[] = [];
  const messages: ModelMessage[] = [{ role: 'user', content: 'Hello' }];
  const model = createChatModel('low', 100, { ai: { turnId: 't_1', feature: 'chat' } });
  const given = await model.answer(messages, { tools: [], onText: (delta) => heard.push(delta) });

  // Only the text arrives here. The reasoning "Hm." goes to onReasoning, which this call doesn't
  // pass.
  expect(heard).toEqual(['Zwölf ', '🌊']);
  expect(given).toMatchObject({
    text: 'Zwölf 🌊',
    reasoning: 'Hm.',
    calls: [{ id: 'c-get_my_tasks', name: 'get_my_tasks', input: { status: 'open' } }],
    malformed: ['create_task'],
    usage: { input: 10_000, cached: 2000, output: 1000 },
  });
  expect(sent[0]?.headers).toMatchObject({ 'X-Rivive-Turn': 't_1', 'X-Rivive-Feature': 'chat' });
  expect(sent[0]?.body).toMatchObject({ reasoning: { effort: 'low', summary: 'auto' }, stream: true });
  // Checked before the second request, which reports usage again and would raise the count.
  expect(totalUsage(1)).toMatchObject({ requests: 1, inputTokens: 10_000 });
  // 8000 fresh tokens at 0.05 dollars a million, 2000 cached at 0.005 and 1000 written at 0.40
  // make 0.0004 + 0.00001 + 0.0004.
  expect(listUsageDays()[0]?.costUsd).toBeCloseTo(0.00081);

  // The model gets back what it said, and what came of it.
  await model.answer([
    ...messages,
    { role: 'answer', answer: given },
    { role: 'tool', callId: 'c-get_my_tasks', content: 'None' },
  ]);
  // Both calls go back, also the malformed one, because `items` keeps every finished item whether
  // or not its arguments could be read.
  expect(sent[1]?.body.input).toMatchObject([
    { role: 'user' },
    { type: 'function_call' },
    { type: 'function_call' },
    { type: 'function_call_output', call_id: 'c-get_my_tasks', output: 'None' },
  ]);
});

const BROKEN_OFF = 'The answer broke off before its end. Please try again.';

// Two of the JSON replies have the status 200 and still count as refusals, because of their
// content type. The streams that end without response.completed break off, even the one that
// reports its usage.
test.each<[() => Response, string]>([
  [
    () => Response.json({ error: { code: 'ai_rate_limited', message: 'Slow down' } }, { status: 429 }),
    'Give it a few seconds and try again.',
  ],
  [() => new Response('Bad gateway', { status: 502 }), "Couldn't reach Rivive AI. Try again."],
  [() => new Response('', { status: 401 }), 'Your session has expired. Sign in again.'],
  [
    () => Response.json({ error: { message: "Invalid value: 'input'" } }, { status: 400 }),
    'Something went wrong. Please try again.',
  ],
  [
    () => Response.json({ error: { message: 'TypeError: Cannot read properties of undefined' } }),
    'Something went wrong. Please try again.',
  ],
  [
    () => Response.json({ status: false, code: 'ai_not_configured', message: 'No key' }),
    "Rivive AI isn't available right now.",
  ],
  [
    () => new Response(sse(text('Half'), { type: 'error', message: 'Unterminated string in JSON' })),
    BROKEN_OFF,
  ],
  [() => new Response(sse(text('Half'))), BROKEN_OFF],
  [() => new Response(sse(text('Half'), { type: 'response.incomplete', response: { usage } })), BROKEN_OFF],
  [() => new Response(`${sse(text('Half'))}data: {"type":"respon\r\n\r\n`), BROKEN_OFF],
])('a failure is told in words for people', async (failure, words) => {
  answer = failure;
  // Turns the rejection into a value. Should the call succeed by mistake, the value is an answer
  // and the instance check fails.
  const error = await createChatModel('minimal')
    .answer([])
    .catch((reason) => reason);
  expect(error).toBeInstanceOf(AiApiError);
  expect(describeAssistantError(error)).toBe(words);
});

test('where the server names no model, the file of the deployment does', async () => {
  served = undefined;
  // The model's name is read from the backend state, so clearing `served` has no effect until the
  // bootstrap is fetched again.
  await fetchBootstrap();
  answer = () => new Response(sse({ type: 'response.completed' }));
  await createChatModel('low').answer([]);
  expect(sent[0]?.body).toMatchObject({ model: 'gpt-4o' });
  // The field is sent to reasoning models only, and gpt-4o isn't one.
  expect(sent[0]?.body).not.toHaveProperty('reasoning');
});

test.each([
  ['gpt-5-mini-2025-08-07', 0.25],
  ['gpt-5.1', 1.25],
  ['gpt-4o', 0],
])('a million tokens into %s cost %d dollars', (model, dollars) => {
  // With the other counts at zero, the result is the price of a million input tokens itself.
  expect(estimateCostUsd(model, 1_000_000, 0, 0)).toBe(dollars);
});
