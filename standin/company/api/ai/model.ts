/** The model behind the assistant, by the public protocol of such services. */
import { Readable } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';
import { type EmployeeContext, type Endpoints, Refusal } from '../../server/endpoints';
import { newSecret } from '../sign-in';
import { improvise, type ScriptedAnswer } from './script';

const encoder = new TextEncoder();
/**
 * One server-sent event. The blank line ends it, and the type stands in the data as well as in the
 * event line.
 */
const event = (type: string, fields: object) =>
  encoder.encode(`event: ${type}\ndata: ${JSON.stringify({ type, ...fields })}\n\n`);

/** Words with what stands between them. */
const pieces = (text: string): string[] => text.match(/\S+\s*|\s+/g) ?? [];
/**
 * A rough measure, four characters of JSON to a token, rounded up: "abcd" is six characters with
 * its quotes and counts as 2. An empty or missing value still counts as 1.
 */
const tokens = (value: unknown) => Math.ceil(JSON.stringify(value ?? '').length / 4);

/**
 * Plays an answer in a fixed order: reasoning, text piece by piece, the finished message, tool
 * calls, and last the usage, which closes the response.
 */
async function* stream(input: unknown, { text = '', reasoning = '', calls = [], pace = 0 }: ScriptedAnswer) {
  yield event('response.created', { response: { id: newSecret() } });
  for (const delta of pieces(reasoning)) yield event('response.reasoning_summary_text.delta', { delta });
  for (const delta of pieces(text)) {
    // Only the text is slowed down, by this many milliseconds before each piece.
    if (pace) await sleep(pace);
    yield event('response.output_text.delta', { delta });
  }
  // An answer made of tool calls alone sends no message item.
  if (text) {
    const content = [{ type: 'output_text', text }];
    yield event('response.output_item.done', { item: { type: 'message', role: 'assistant', content } });
  }
  for (const { name, arguments: given } of calls) {
    // Arguments given as a string go out unchanged, so a script can also send ones that are not
    // valid JSON.
    const written = typeof given === 'string' ? given : JSON.stringify(given);
    const item = { type: 'function_call', call_id: `call_${newSecret()}`, name, arguments: written };
    yield event('response.output_item.done', { item });
  }
  const usage = {
    input_tokens: tokens(input),
    input_tokens_details: { cached_tokens: 0 },
    output_tokens: tokens([text, calls]),
    output_tokens_details: { reasoning_tokens: tokens(reasoning) },
  };
  yield event('response.completed', { response: { usage } });
}

function answerTo({ records, body }: EmployeeContext): ScriptedAnswer {
  // Takes the answer off the queue, so each prepared one is used once and in the order it was
  // added.
  const prepared = records.script.shift();
  const answer =
    prepared ?? improvise((body.input ?? []) as Parameters<typeof improvise>[0], Array.isArray(body.tools));
  const { status, message = 'The model is out of order.', code } = answer;
  // Thrown before any stream exists, so the client gets a real error status instead of a reply
  // that breaks off.
  if (status) throw new Refusal(status as 500, message, { error: { code, message }, code });
  return answer;
}

export const model: Endpoints<EmployeeContext> = {
  'POST /ai/openai/responses': (context) => {
    const answer = answerTo(context);
    // The stream pulls from the generator as it is read, so paced pieces leave one by one rather
    // than together at the end.
    const body = Readable.toWeb(Readable.from(stream(context.body.input, answer)));
    return new Response(body as ReadableStream<Uint8Array>, {
      headers: { 'content-type': 'text/event-stream' },
    });
  },

  'POST /ai/openai/chat/completions': (context) => {
    // Unless a test prepares something, nothing is worth remembering.
    const { text = '{"ops":[]}' } = context.records.script.length ? answerTo(context) : {};
    // A prepared answer without text falls back to the same empty list of operations.
    return {
      choices: [{ index: 0, finish_reason: 'stop', message: { role: 'assistant', content: text } }],
      usage: { prompt_tokens: tokens(context.body.messages), completion_tokens: tokens(text) },
    };
  },
};
