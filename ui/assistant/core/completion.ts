/*
 * Asks the configured model one question made of a system text and a user text, and hands back the
 * text of its first choice. The address and headers depend on the turn and the feature, the body
 * on the model. Tokens are recorded before the text is looked at, so an answer without any text is
 * still counted.
 */
import { RequestError, send } from '../../core/request';
import { proxyModelFields } from '../backend/client';
import { ASSISTANT_LIMITS, getConfiguredModel, isReasoningModel } from './config';
import type { ModelFeature } from './types';
import { recordUsage } from './usage';

const LONGEST_MS = 90_000;

/**
 * The answer is cast to this and not checked, so each field is optional and each read below has a
 * fallback.
 */
interface Completion {
  choices?: { message?: { content?: string } }[];
  usage?: {
    prompt_tokens?: number;
    completion_tokens?: number;
    prompt_tokens_details?: { cached_tokens?: number };
  };
}

interface Asked {
  turnId: string;
  feature: ModelFeature;
  maxOutputTokens: number;
  signal: AbortSignal;
}

/** Has the model answer at once with a JSON object, as text. */
export async function completeJson(
  system: string,
  user: string,
  { turnId, feature, maxOutputTokens, signal }: Asked,
): Promise<string> {
  const model = await getConfiguredModel();
  const { baseUrl, headers } = proxyModelFields({ turnId, feature });
  const answer = await send(`${baseUrl}/chat/completions`, {
    method: 'POST',
    headers,
    signal,
    timeout: LONGEST_MS,
    body: {
      model,
      messages: [
        { role: 'system', content: system },
        { role: 'user', content: user },
      ],
      max_completion_tokens: maxOutputTokens,
      temperature: ASSISTANT_LIMITS.temperature,
      response_format: { type: 'json_object' },
      ...(isReasoningModel(model) && { reasoning_effort: 'minimal' }),
    },
  });
  // What follows would be counted for the company of now.
  signal.throwIfAborted();
  // Comes before the usage is read: a failed answer records no tokens.
  if (!answer.ok) throw new RequestError(`The model returned ${answer.status}`, answer);
  const { choices, usage = {} } = (answer.data ?? {}) as Completion;
  recordUsage(model, {
    input: usage.prompt_tokens ?? 0,
    cached: usage.prompt_tokens_details?.cached_tokens ?? 0,
    output: usage.completion_tokens ?? 0,
  });
  // The JSON is not parsed here. An answer without choices gives an empty string, so the caller
  // has to cope with text that does not parse.
  return choices?.[0]?.message?.content ?? '';
}
