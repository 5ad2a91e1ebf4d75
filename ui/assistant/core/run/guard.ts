/** Has the reply written again when it reads like working notes, or claims what never happened. */
import type { ModelTurn } from '../../backend/client';
import { createChatModel } from '../model';
import {
  asksForText,
  asksOnlyForText,
  CLAIMS_DONE_PATTERN,
  findRequestedActions,
  looksLikeInternalNotes,
} from '../reply-checks';
import { normalizeQuotes } from '../words';

const OPENING = 300;

const INSTRUCTIONS =
  "Write the final reply to the user. Use ONLY the facts below. Warm, natural and professional; first person as the assistant. No internal notes, no reasoning, no ids, no tool names, no JSON. Only say something was done if the tool results show it succeeded — if nothing was done, say so plainly and what's needed next. Output only the reply.";

const DONE_WORDS = /\b(?:sent|posted|messaged|created|scheduled|booked|done|reminder is set|it's done)\b/i;

/** Whether the reply says that something was done, though nothing was. */
export function claimsTooMuch(reply: string, message: string, done: number): boolean {
  if (done > 0 || asksOnlyForText(message)) return false;
  const text = normalizeQuotes(reply);
  if (CLAIMS_DONE_PATTERN.test(text)) return true;
  return findRequestedActions(message).length > 0 && DONE_WORDS.test(text.slice(0, OPENING));
}

/** The better reply, or nothing when the one that is there can stay. */
export async function guardReply(
  { reply, message, notes, done }: { reply: string; message: string; notes: readonly string[]; done: number },
  ai: ModelTurn,
  signal: AbortSignal,
): Promise<string | undefined> {
  // A text of the employee may well begin with "We need to check".
  const isNotes = looksLikeInternalNotes(reply) && !asksForText(message);
  if (!reply || !(isNotes || claimsTooMuch(reply, message, done))) return undefined;
  const facts = [
    `User's request: ${message}`,
    '',
    'What happened (tool results):',
    ...(notes.length > 0 ? notes : ['(no tools were used)']),
    '',
    'Draft reply (may contain internal notes to remove):',
    reply,
  ].join('\n');
  try {
    const model = createChatModel('minimal', undefined, {
      summary: false,
      ai: { ...ai, feature: 'guard' },
    });
    const { text } = await model.answer(
      [
        { role: 'system', content: INSTRUCTIONS },
        { role: 'user', content: facts },
      ],
      { signal },
    );
    const better = text.trim();
    return better && !looksLikeInternalNotes(better) ? better : undefined;
  } catch {
    return undefined;
  }
}
