/** Answers one message of the employee. */
import { isServerMode, type ModelTurn, newTurnId } from '../../backend/client';
import { accountIsKnown } from '../../backend/sync';
import { ASSISTANT_TOOLS } from '../../tools/catalogue';
import type { ActionLogEntry } from '../actions';
import { chooseReasoningEffort } from '../config';
import { extractMemory, type MemoryChange } from '../memory';
import {
  connectionError,
  createChatModel,
  type ModelAnswer,
  type ModelMessage,
  type ModelUsage,
  reasoningSummaries,
} from '../model';
import { type BuiltPrompt, buildPrompt, estimateTokens, type HistoryMessage } from '../prompt';
import { hasToolArgumentsText, stripJsonObjects } from '../reply-checks';
import { currentScope } from '../scope';
import { readAssistantSettings } from '../settings';
import type { AssistantAttachment, ModelFeature, ReasoningEffort, ResponseMode, RunEvent } from '../types';
import { askedFor } from './asked';
import { type ApprovalRequest, ToolCalls } from './calls';
import { correct, type TurnProgress } from './corrections';
import { guardReply } from './guard';

/**
 * The last of these steps gets no tools, so at most five steps can call them. A correction uses up
 * a step as well.
 */
const MAX_AGENT_STEPS = 6;

export interface TurnOptions {
  /** Earlier messages of the chat. */
  history?: readonly HistoryMessage[];
  /** The same, where the model finds it in `chatContext`. */
  before?: readonly HistoryMessage[];
  message: string;
  /** As of an `AssistantMessage`. */
  ownWords?: string;
  mode?: ResponseMode;
  attachments?: readonly AssistantAttachment[];
  /** The open chat. */
  chatId?: string;
  /** What is known of the chat in which the assistant was tagged. */
  chatContext?: string;
  /**
   * Joined with the signal of the workspace, so the turn also ends when the employee changes
   * workspace.
   */
  signal?: AbortSignal;
  onEvent(event: RunEvent): void;
  /** Ends with the employee's decision. Without it nothing is ever changed. */
  requestApproval?(request: ApprovalRequest): Promise<boolean>;
  source?: ActionLogEntry['source'];
  requestedBy?: string;
  /**
   * Shared by the requests of all steps, the guard and the memory extraction. A new one is made
   * when it is missing.
   */
  turnId?: string;
  feature?: ModelFeature;
  conversationRef?: string | number;
}

export interface RunUsage
  extends Pick<BuiltPrompt, 'droppedTurns' | 'recalledFacts' | 'intent' | 'entityCount' | 'pastChats'> {
  /**
   * Summed over all counted steps. Each step sends the conversation again, so a turn with tools
   * counts its beginning several times.
   */
  inputTokens: number;
  cachedInputTokens: number;
  outputTokens: number;
  reasoningTokens: number;
  /** Milliseconds until the first words that stayed. */
  ttftMs?: number;
  elapsedMs: number;
  tokensPerSecond: number;
  /** The model has counted; else these are estimates. */
  exact: boolean;
  effort: ReasoningEffort;
}

export interface RunResult {
  text: string;
  /** What the assistant learned. Nobody waits for it. */
  memory: Promise<MemoryChange[]>;
  turnId: string;
  usage: RunUsage;
}

/**
 * The text of attachments is weighed together with the message. An image or PDF forces 'low' only
 * in 'auto'; a mode that was chosen outright keeps the effort it leads to.
 */
function effortOf({ mode = 'auto', message, attachments = [] }: TurnOptions): ReasoningEffort {
  const texts = attachments.flatMap(({ text }) => text ?? []);
  const effort = chooseReasoningEffort(mode, [message, ...texts].join('\n'));
  const hasPictures = attachments.some(({ kind }) => kind !== 'text');
  return mode === 'auto' && hasPictures ? 'low' : effort;
}

/** The reply as it grows, and what it cost. */
class Reply {
  text = '';
  reasoning = '';
  firstTextAt?: number;
  usage: ModelUsage = { input: 0, cached: 0, output: 0, reasoning: 0 };
  isCounted = false;

  constructor(private readonly onEvent: TurnOptions['onEvent']) {}

  /** Follows one step of the model. */
  listen() {
    // Belongs to one step, while `reasoning` runs through the whole turn. A blank line therefore
    // goes before the first reasoning of a later step, but not before the very first.
    let hasReasoned = false;
    return {
      onReasoning: (delta: string) => {
        if (!hasReasoned && this.reasoning) this.#reason('\n\n');
        hasReasoned = true;
        this.#reason(delta);
      },
      onText: (delta: string) => {
        this.firstTextAt ??= Date.now();
        this.text += delta;
        this.onEvent({ type: 'text', delta });
      },
    };
  }

  #reason(delta: string): void {
    this.reasoning += delta;
    this.onEvent({ type: 'reasoning', delta });
  }

  /**
   * Voided replies stay in the sums, because their tokens were used all the same. One step with
   * usage is enough to set `isCounted`.
   */
  count(usage?: ModelUsage): void {
    if (!usage) return;
    this.isCounted = true;
    for (const key of Object.keys(this.usage) as (keyof ModelUsage)[]) this.usage[key] += usage[key];
  }

  /**
   * Clears the time of the first text too, so that `ttftMs` measures the reply that stays.
   * Reasoning and usage are kept. No reset is sent if no text went out.
   */
  void(): void {
    if (this.text) this.onEvent({ type: 'text-reset' });
    this.text = '';
    this.firstTextAt = undefined;
  }

  /**
   * Unlike `void`, this keeps `firstTextAt`: a reply that is repaired at the end still counts from
   * the model's own first words. An empty text sends only the reset.
   */
  replace(text: string): void {
    if (this.text) this.onEvent({ type: 'text-reset' });
    this.text = text;
    if (text) this.onEvent({ type: 'text', delta: text });
  }
}

/** Some models refuse to sum up their reasoning: that is asked for once. */
async function answerStep(
  effort: ReasoningEffort,
  ai: ModelTurn,
  messages: readonly ModelMessage[],
  call: Parameters<ReturnType<typeof createChatModel>['answer']>[1],
): Promise<ModelAnswer> {
  const ask = () => createChatModel(effort, undefined, { ai }).answer(messages, call);
  try {
    return await ask();
  } catch (error) {
    const { status, message = '' } = error as { status?: number; message?: string };
    // Only a 400 that speaks of summaries or verification leads to a second try. The flag outlives
    // the turn, so once it is set the same error goes straight to the caller.
    if (status !== 400 || reasoningSummaries.unsupported || !/summar|verif/i.test(message)) throw error;
    reasoningSummaries.unsupported = true;
    return ask();
  }
}

/**
 * Runs the model in steps until an answer without tool calls needs no correction, or the steps are
 * used up, then checks the reply once more. It rejects outside server mode, on abort, and when a
 * step of the model fails for good.
 */
export async function runAssistantTurn(options: TurnOptions): Promise<RunResult> {
  const {
    message,
    ownWords = message,
    history = [],
    onEvent,
    feature = 'chat',
    source = 'gpt',
    conversationRef,
  } = options;
  // Taken before the first wait, so `ttftMs` and `elapsedMs` include building the prompt.
  const startedAt = Date.now();
  const workspace = currentScope(options.signal);
  const { signal } = workspace;
  if (!(await isServerMode())) throw connectionError();
  await accountIsKnown();
  signal.throwIfAborted();
  const turnId = options.turnId ?? newTurnId();
  const effort = effortOf(options);
  const { workDataEnabled, memoryEnabled } = readAssistantSettings(workspace.scope);
  const prompt = await buildPrompt(history, message, { ...options, signal });
  // A copy, so that the steps can add messages without touching those of the prompt.
  const conversation = [...prompt.messages];
  const reply = new Reply(onEvent);
  const progress: TurnProgress = {
    message,
    ownWords,
    hasChatContext: Boolean(options.chatContext),
    toolCalls: 0,
    hasDocument: false,
    hasAskedApproval: false,
    isBlocked: false,
    made: {},
  };
  const { requestApproval, requestedBy } = options;
  // Built from `ownWords` rather than the whole message, since words of others in it ask for
  // nothing.
  const asked = askedFor(options.before ?? history, ownWords);
  const calls = new ToolCalls({ workspace, asked, progress, onEvent, requestApproval, source, requestedBy });

  for (let step = 0; step < MAX_AGENT_STEPS; step++) {
    // Without work data the first step is already the final one: no tools are offered and no
    // correction is made.
    const isFinal = !workDataEnabled || step === MAX_AGENT_STEPS - 1;
    // A correction is pushed as a system message, so the step that follows it runs as 'guard'.
    // After tool results the last role is 'tool', and the feature of the turn applies again.
    const isCorrection = conversation.at(-1)?.role === 'system';
    const ai: ModelTurn = { turnId, feature: isCorrection ? 'guard' : feature, conversationRef };
    const tools = isFinal ? undefined : ASSISTANT_TOOLS;
    const answer = await answerStep(effort, ai, conversation, { signal, tools, ...reply.listen() });
    signal.throwIfAborted();
    reply.count(answer.usage);
    // Added before `correct` and `calls.run`, which both work with this `progress` object and find
    // the current step included.
    progress.toolCalls += answer.calls.length;
    if (isFinal) break;
    if (answer.calls.length === 0) {
      const correction = correct(progress, answer);
      if (!correction) break;
      reply.void();
      // The rejected answer goes in before its correction, so the model can see what is meant.
      // Otherwise the next step knows nothing of it.
      if (correction.keepsAnswer) conversation.push({ role: 'assistant', content: answer.text });
      conversation.push({ role: 'system', content: correction.text });
      continue;
    }
    // Text that came along with tool calls is not the reply; the next step writes it anew from the
    // results.
    reply.void();
    const results = await calls.run(answer.calls);
    signal.throwIfAborted();
    // The answer with its calls has to stand before their results. Each result is matched to its
    // call by position, and a missing one becomes an empty text, so no call id stays unanswered.
    conversation.push({ role: 'answer', answer });
    for (const [index, { id }] of answer.calls.entries())
      conversation.push({ role: 'tool', callId: id, content: results[index] ?? '' });
  }

  // Done before the guard, which then judges the text without the JSON.
  if (hasToolArgumentsText(reply.text, message)) reply.replace(stripJsonObjects(reply.text));
  const better = await guardReply(
    { reply: reply.text, message, notes: calls.notes, done: calls.done },
    { turnId, feature: 'guard', conversationRef },
    signal,
  );
  signal.throwIfAborted();
  if (better) reply.replace(better);

  const elapsedMs = Date.now() - startedAt;
  const { input, cached, output, reasoning } = reply.usage;
  // If no step brought a count, this is estimated from the final text alone. The speed below
  // divides by at least a millisecond: 300 tokens in 6000 ms give 50 a second.
  const outputTokens = reply.isCounted ? output : estimateTokens(reply.text);
  const previous = history.findLast(({ role }) => role === 'assistant')?.content;
  const learns = Boolean(reply.text) && memoryEnabled;
  return {
    text: reply.text,
    memory: learns
      ? extractMemory(message, reply.text, previous, undefined, turnId).catch(() => [])
      : Promise.resolve([]),
    turnId,
    usage: {
      inputTokens: reply.isCounted ? input : prompt.inputTokens,
      cachedInputTokens: cached,
      outputTokens,
      reasoningTokens: reasoning,
      ttftMs: reply.firstTextAt && reply.firstTextAt - startedAt,
      elapsedMs,
      tokensPerSecond: outputTokens / Math.max(elapsedMs / 1000, 0.001),
      exact: reply.isCounted,
      droppedTurns: prompt.droppedTurns,
      recalledFacts: prompt.recalledFacts,
      intent: prompt.intent,
      entityCount: prompt.entityCount,
      pastChats: prompt.pastChats,
      effort,
    },
  };
}
