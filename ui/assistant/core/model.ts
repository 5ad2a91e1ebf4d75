/** The language model, reached through the assistant's server. */
import { createParser } from 'eventsource-parser';
import {
  AiApiError,
  getBackendState,
  getProbeError,
  type ModelTurn,
  newTurnId,
  proxyModelFields,
  REFUSED,
  serverModeSync,
} from '../backend/client';
import { ASSISTANT_LIMITS, getConfiguredModel, isReasoningModel } from './config';
import { codeIn, describeAssistantError } from './describe-error';
import { currentScope, getCurrentUserIdentity } from './scope';
import type { ReasoningEffort, ToolInput } from './types';
import { recordUsage } from './usage';

/** So long the model may be silent. */
const SILENCE_MS = 90_000;

export type ContentPart =
  | { type: 'input_text'; text: string }
  | { type: 'input_image'; image_url: string; detail: 'auto' }
  | { type: 'input_file'; filename: string; file_data: string };

export type ModelMessage =
  | { role: 'system' | 'user' | 'assistant'; content: string | ContentPart[] }
  /** What the model said before, with the calls that it made. */
  | { role: 'answer'; answer: ModelAnswer }
  /** What came of one of its calls. */
  | { role: 'tool'; callId: string; content: string };

export interface ToolDefinition {
  name: string;
  description: string;
  /** A JSON schema. */
  parameters: object;
}

export interface ToolCall {
  id: string;
  name: string;
  input: ToolInput;
}

export interface ModelUsage {
  input: number;
  cached: number;
  output: number;
  reasoning: number;
}

export interface ModelAnswer {
  text: string;
  reasoning: string;
  calls: ToolCall[];
  /** Names of tools whose arguments could not be read. */
  malformed: string[];
  usage?: ModelUsage;
  /** As the model wants it back. */
  items: unknown[];
}

interface ModelOptions {
  /** Whether the reasoning is summed up for the employee. */
  summary?: boolean;
  ai?: ModelTurn;
}

export interface ModelCall {
  tools?: readonly ToolDefinition[];
  signal?: AbortSignal;
  onText?(delta: string): void;
  onReasoning?(delta: string): void;
}

export interface ChatModel {
  /** Ends with the whole answer. */
  answer(messages: readonly ModelMessage[], call?: ModelCall): Promise<ModelAnswer>;
}

/** Whether this page has learned that the model sums up nothing. */
export const reasoningSummaries = { unsupported: false };

export const connectionError = (): Error => new Error(describeAssistantError(getProbeError()));

function inputOf(message: ModelMessage): unknown[] {
  switch (message.role) {
    case 'answer':
      return message.answer.items;
    case 'tool':
      return [{ type: 'function_call_output', call_id: message.callId, output: message.content }];
    default:
      return [{ role: message.role, content: message.content }];
  }
}

interface StreamEvent {
  type?: string;
  delta?: string;
  item?: { type?: string; call_id?: string; name?: string; arguments?: string };
  response?: { usage?: StreamUsage; error?: { code?: string; message?: string } };
  message?: string;
  code?: string;
}

interface StreamUsage {
  input_tokens?: number;
  output_tokens?: number;
  input_tokens_details?: { cached_tokens?: number };
  output_tokens_details?: { reasoning_tokens?: number };
}

function takeCall(
  answer: ModelAnswer,
  { call_id, name = '', arguments: text = '' }: NonNullable<StreamEvent['item']>,
) {
  try {
    const input = JSON.parse(text || '{}') as ToolInput;
    if (typeof input !== 'object' || input === null) throw new Error('No object');
    answer.calls.push({ id: call_id || `${name}-${answer.calls.length}`, name, input });
  } catch {
    answer.malformed.push(name);
  }
}

const readUsage = (usage: StreamUsage): ModelUsage => ({
  input: usage.input_tokens ?? 0,
  cached: usage.input_tokens_details?.cached_tokens ?? 0,
  output: usage.output_tokens ?? 0,
  reasoning: usage.output_tokens_details?.reasoning_tokens ?? 0,
});

/** What came before stays: the employee sees that it is not all. */
const brokenOff = (code: string | null = null) =>
  new AiApiError(200, code, 'The answer broke off before its end. Please try again.');

function take(answer: ModelAnswer, event: StreamEvent, call: ModelCall): void {
  const { type, delta = '', item, response } = event;
  if (type === 'response.output_text.delta') {
    answer.text += delta;
    call.onText?.(delta);
  } else if (type === 'response.reasoning_summary_text.delta') {
    answer.reasoning += delta;
    call.onReasoning?.(delta);
  } else if (type === 'response.output_item.done' && item) {
    answer.items.push(item);
    if (item.type === 'function_call') takeCall(answer, item);
  } else if (type === 'response.completed' || type === 'response.incomplete') {
    if (response?.usage) answer.usage = readUsage(response.usage);
  } else if (type === 'response.failed' || type === 'error') {
    const { code, message } = response?.error ?? event;
    // The words of the model's service are for its makers.
    throw brokenOff(codeIn(message) ?? code);
  }
}

async function failureOf(response: Response): Promise<AiApiError> {
  const body = await response.json().catch(() => null);
  const { code, message } = body?.error ?? body ?? {};
  return new AiApiError(response.status, code ?? null, message || REFUSED, body);
}

function readEvent(data: string): StreamEvent {
  try {
    return JSON.parse(data);
  } catch {
    throw brokenOff();
  }
}

/** Reads an answer piece by piece, for as long as pieces come. Returns whether it came to its end. */
async function read(
  response: Response,
  answer: ModelAnswer,
  call: ModelCall,
  heard: () => void,
): Promise<boolean> {
  let isWhole = false;
  const parser = createParser({
    onEvent({ data }) {
      if (data === '[DONE]') return;
      const event = readEvent(data);
      isWhole ||= event.type === 'response.completed';
      take(answer, event, call);
    },
  });
  const pieces = response.body?.pipeThrough(new TextDecoderStream()).getReader();
  for (;;) {
    const piece = await pieces?.read();
    if (!piece || piece.done) return isWhole;
    heard();
    parser.feed(piece.value);
  }
}

/** A model for one purpose, and for as long as the employee stays at the company. Nothing is sent a second time: the caller decides. */
export function createChatModel(
  effort: ReasoningEffort,
  maxOutputTokens: number = ASSISTANT_LIMITS.maxOutputTokens,
  { summary = true, ai = { turnId: newTurnId(), feature: 'chat' } }: ModelOptions = {},
): ChatModel {
  if (!serverModeSync()) throw connectionError();
  const sumsUp = summary && !reasoningSummaries.unsupported;
  const { baseUrl, headers } = proxyModelFields(ai);
  const workspace = currentScope();

  return {
    async answer(messages, call = {}) {
      const silence = new AbortController();
      let timer: ReturnType<typeof setTimeout> | undefined;
      const heard = () => {
        clearTimeout(timer);
        timer = setTimeout(() => silence.abort(new Error('The request timed out.')), SILENCE_MS);
      };
      heard();
      try {
        const model = getBackendState()?.model || (await getConfiguredModel());
        const response = await fetch(`${baseUrl}/responses`, {
          method: 'POST',
          headers: { ...headers, 'Content-Type': 'application/json' },
          signal: AbortSignal.any([workspace.signal, silence.signal, ...(call.signal ? [call.signal] : [])]),
          body: JSON.stringify({
            model,
            stream: true,
            input: messages.flatMap(inputOf),
            max_output_tokens: maxOutputTokens,
            temperature: ASSISTANT_LIMITS.temperature,
            prompt_cache_key: `rivive-gpt:${getCurrentUserIdentity().employeeId ?? 'anon'}`,
            ...(isReasoningModel(model) && {
              reasoning: { effort, ...(sumsUp && { summary: 'auto' }) },
            }),
            ...(call.tools && {
              tools: call.tools.map((tool) => ({ type: 'function', strict: false, ...tool })),
            }),
          }),
        });
        // A refusal may come with the status 200: an answer is no JSON.
        const isRefused = response.headers.get('content-type')?.includes('json');
        if (!response.ok || isRefused) throw await failureOf(response);
        const answer: ModelAnswer = { text: '', reasoning: '', calls: [], malformed: [], items: [] };
        const isWhole = await read(response, answer, call, heard);
        if (answer.usage) recordUsage(model, answer.usage);
        if (!isWhole) throw brokenOff();
        return answer;
      } finally {
        clearTimeout(timer);
      }
    },
  };
}
