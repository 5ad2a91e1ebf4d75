/** One question on the assistant's screen, and its answer as it grows. */
import { scrubInternalIds } from '../core/prompt';
import type { AssistantMessage } from '../core/types';
import type { AssistantDraft, WrittenMessage } from './composer/draft';
import type { GrowingReply } from './steps';

export const DAILY_BRIEFING_PROMPT =
  "Brief me on my day: my shift and attendance status, what's overdue or due soon, my meetings today, anything unread that needs me, any new company announcements, and what I should focus on first.";

export interface SendOptions extends Partial<Omit<WrittenMessage, 'text'>> {
  /** What the message follows, where that is not all that is shown. */
  history?: AssistantMessage[];
  /** As it was written. It goes back to the composer where it cannot be sent. */
  draft?: AssistantDraft;
}

export interface Turn {
  readonly stopping: AbortController;
  settled: Promise<void>;
  /** The question, and what it follows. */
  asked: AssistantMessage[];
  /** It takes the place of what was said before. */
  readonly isAnew: boolean;
  reply: GrowingReply;
}

/** Ends with the signal, whatever else takes its time. */
export const stopped = (signal: AbortSignal): Promise<never> =>
  new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason), { once: true }));

export const messageOfReply = (
  { text, reasoning, steps }: GrowingReply,
  about: Partial<AssistantMessage> & Pick<AssistantMessage, 'id'>,
  asked: readonly AssistantMessage[],
): AssistantMessage => ({
  role: 'assistant',
  content: scrubInternalIds(text, asked.findLast(({ role }) => role === 'user')?.content),
  ...(reasoning && { reasoning }),
  ...(steps.length > 0 && { tools: steps }),
  ...about,
});
