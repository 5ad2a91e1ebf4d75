/*
 * Answers the `ai:` requests without running any model. What needs one throws an AIError, and the
 * rest gives fixed, empty or locally kept results. Each handler is registered through `on`, which
 * adds toFailure, so that a thrown error becomes a failure record with a code. The only state is
 * the set of conversation ids, which the handlers for creating, listing and deleting share and
 * shutdownAIEngine empties.
 */
import { randomUUID } from 'node:crypto';
import { availableParallelism, totalmem } from 'node:os';
import type { AIFailure, RequestAnswer, RequestArgs, RequestChannel } from '../../bridge';
import { anything, args, type Check, text } from '../pages/checks';
import type { onPlainRequest } from '../pages/ipc';

type AIChannel = Extract<RequestChannel, `ai:${string}`>;

class AIError extends Error {
  readonly code: string;
  constructor(code: string, message: string) {
    super(message);
    this.code = code;
  }
}

/**
 * Only an AIError passes its own code and message on. Anything else is logged here in full, and
 * the page gets a general text under `UNKNOWN`.
 */
function toFailure(error: Error): AIFailure {
  const failure = { success: false, details: null } as const;
  if (error instanceof AIError) return { ...failure, code: error.code, message: error.message };
  console.error('Local AI engine:', error);
  return { ...failure, code: 'UNKNOWN', message: 'Local AI engine encountered an unexpected error.' };
}

/** Rivive ships no model, so conversations stay empty. */
const conversations = new Set<string>();

/**
 * Its type `never` fits where any answer is expected, so it can serve as a whole handler or as one
 * branch of it.
 */
function failWithoutModel(): never {
  throw new AIError('MODEL_MISSING', 'No on-device model is installed.');
}

/** The start-up does not register these channels: no page uses them. */
export function registerAIHandlers(register: typeof onPlainRequest): void {
  // The cast is needed because TypeScript cannot match AIFailure with the answer of a channel that
  // is still generic here.
  const on = <C extends AIChannel>(
    channel: C,
    expected: Check<RequestArgs<C>>,
    handle: (args: RequestArgs<C>) => RequestAnswer<C>,
  ) => register(channel, expected, handle, (error) => toFailure(error) as RequestAnswer<C>);
  const done = () => ({ success: true }) as const;
  const status = () => ({ success: true, model: null }) as const;

  on('ai:init', anything, failWithoutModel);
  on('ai:status', args(), status);
  // Only null, which chooses no model, succeeds. Any other value, undefined too, ends in
  // `MODEL_MISSING`.
  on('ai:setModel', anything, ([model]) => (model === null ? status() : failWithoutModel()));
  on('ai:listModels', args(), () => {
    const hardware = { processors: availableParallelism(), memory: totalmem() };
    return { success: true, models: [], hardware };
  });
  on('ai:unload', args(), done);

  on('ai:send', anything, ([request]) => {
    // Spreading null or undefined gives an empty object, so a missing request fails the check
    // below as `INVALID_INPUT` and not as a TypeError.
    const { conversationId, message } = { ...request };
    // The input is checked before the model: a message of blanks gives `INVALID_INPUT`, while "Hi"
    // with a conversation id gives `MODEL_MISSING`.
    if (!conversationId || typeof message !== 'string' || !message.trim())
      throw new AIError('INVALID_INPUT', 'conversationId and a non-empty message are required.');
    return failWithoutModel();
  });
  on('ai:cancel', args(text), () => ({ success: true, cancelled: false }));

  on('ai:createConversation', args(), () => {
    const conversationId = randomUUID();
    conversations.add(conversationId);
    return { success: true, conversationId };
  });
  on('ai:listConversations', args(), () => {
    // A Set keeps the order of insertion, so the oldest conversation comes first.
    const list = [...conversations].map((conversationId) => ({ conversationId }));
    return { success: true, conversations: list };
  });
  on('ai:getConversationMessages', args(text), () => ({ success: true, messages: [] }));
  on('ai:reset', args(text), done);
  on('ai:deleteConversation', args(text), ([conversationId]) => {
    // An unknown id is no error: the answer is the same.
    conversations.delete(conversationId);
    return done();
  });

  on('ai:listMemoryFacts', args(), () => ({ success: true, facts: [] }));
  on('ai:deleteMemoryFact', args(text), done);
  on('ai:clearMemory', args(), done);
}

export async function shutdownAIEngine(): Promise<void> {
  conversations.clear();
}
