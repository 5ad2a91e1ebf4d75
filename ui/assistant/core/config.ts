/*
 * Settles which model is asked, how much it reasons and what the response mode adds to its
 * instructions. The model's name comes from a JSON file fetched by the page, with a built-in
 * default behind it. The effort follows from the mode and, in auto, from the length and wording of
 * the message. `isReasoningModel` then tells whether an effort may be sent with that model.
 */
import type { ReasoningEffort, ResponseMode } from './types';
import { words } from './words';

/** One name on every screen. */
export const ASSISTANT_NAME = 'Rivive';

const DEFAULT_MODEL = 'gpt-5-nano';

/** What a deployment sets in a file beside the interface's own. */
interface AssistantConfig {
  model?: string;
}

/**
 * Holds the promise and not its result, so callers that come while the file is still loading share
 * one request. A failed read is kept as well: it stays an empty object until the page is loaded
 * again.
 */
let config: Promise<AssistantConfig> | undefined;

async function readAssistantConfig(): Promise<AssistantConfig> {
  try {
    const response = await fetch('/gpt-config.json', { cache: 'no-store' });
    // The inner `await` keeps broken JSON within the `try`. A file that holds `null` ends as an
    // empty object too, so `model` can be read from the result without a check.
    return (response.ok && (await response.json())) || {};
  } catch {
    return {};
  }
}

/** Read once in the life of a page. A file that is missing or broken sets nothing. */
export function loadAssistantConfig(): Promise<AssistantConfig> {
  config ??= readAssistantConfig();
  return config;
}

/** The model where the server names none. */
export async function getConfiguredModel(): Promise<string> {
  const { model } = await loadAssistantConfig();
  // A number or a blank string falls through to the default; " gpt-5 " is used as "gpt-5".
  return (typeof model === 'string' && model.trim()) || DEFAULT_MODEL;
}

export const ASSISTANT_LIMITS = {
  maxInputTokens: 100_000,
  maxOutputTokens: 16_384,
  temperature: 1,
  maxMemoryFactsInPrompt: 60,
} as const;

interface ResponseModeEntry {
  id: ResponseMode;
  name: string;
  description: string;
  badge?: string;
}

export const RESPONSE_MODES: readonly ResponseModeEntry[] = [
  { id: 'auto', name: 'Auto', description: 'Adapts depth to each question', badge: 'Best' },
  { id: 'fast', name: 'Fast', description: 'Short, direct answers right away' },
  { id: 'thinking', name: 'Thinking', description: 'Thorough, step-by-step answers' },
];

export const MODE_INSTRUCTIONS: Record<ResponseMode, string> = {
  auto: '',
  fast: [
    'RESPONSE MODE: FAST.',
    'The user wants a quick answer. Give the shortest reply that fully answers: usually one to three sentences, or a tight list of at most five items.',
    'No preamble, no background, no alternatives or caveats unless they change the answer. For writing tasks, give the finished text only.',
    'If the question genuinely needs depth to answer correctly, give the key answer first and offer to go deeper in one short line.',
  ].join('\n'),
  thinking: [
    'RESPONSE MODE: THINKING.',
    'The user wants a careful, thorough answer. Before answering, work through the problem: clarify what is really being asked, consider the relevant factors, edge cases and alternatives, and check your reasoning and any numbers.',
    'Then answer with structure: the conclusion or recommendation first, then the key reasoning that supports it, then risks, trade-offs or next steps where useful.',
    'Be explicit about assumptions and uncertainty. Depth over brevity, but no padding.',
  ].join('\n'),
};

const COMPLEX_REQUEST_PATTERN = new RegExp(
  `\`\`\`|${
    words(
      'debug|error|exception|stack ?trace|bug|refactor|optimi[sz]e|architect|design|algorithm|analy[sz]e|compare|trade-?offs?|pros and cons|strategy|plan|roadmap|proposal|evaluate|review|prove|derive|calculate|estimate|step[ -]by[ -]step|why (?:does|is|do|would)|how (?:does|would|should|can) .{12,}|sql|regex|query',
    ).source
  }`,
  'i',
);
const ACTION_WORDING_PATTERN = words(
  'create|add|assign|post|send|reply|react|edit|update|move|mark|rename|change|set|summari[sz]e|who is working|start|stop|pause|resume|finish|complete|check in|check out|check me in|check me out|break|wrap up|daily summary|turn (?:this|these|it) into|dm|message|tell|book|schedule|meeting|accept|decline|cancel|catch me up|what did .*say',
);
/**
 * In characters. A text of exactly 500 is not yet long.
 */
const LONG_REQUEST = 500;

/** `text` is the message with the texts of its attachments. */
export function chooseReasoningEffort(mode: ResponseMode, text: string): ReasoningEffort {
  // Fast and thinking settle the effort without a look at the text. Only auto reads it: "Thanks"
  // gets `minimal`, "Compare both plans" gets `low`.
  if (mode !== 'auto') return mode === 'fast' ? 'minimal' : 'low';
  const isHard =
    text.length > LONG_REQUEST || COMPLEX_REQUEST_PATTERN.test(text) || ACTION_WORDING_PATTERN.test(text);
  return isHard ? 'low' : 'minimal';
}

/** Only these take settings for their reasoning. */
export const isReasoningModel = (model: string): boolean => /^(gpt-5|o\d)/i.test(model);
