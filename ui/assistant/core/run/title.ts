/*
 * Asks the model for a title from the shortened first exchange, and gives undefined instead of an
 * error when that fails.
 */
import { createChatModel } from '../model';

const INSTRUCTIONS =
  'Write a title for this conversation: 2 to 6 words, sentence case, no quotes, no trailing punctuation, no emojis. Name the topic, not the fact that it is a question. Reply with the title only.';
const LONGEST = 80;

/** A title for a chat after its first exchange, or nothing when none can be had. */
export async function generateChatTitle(
  question: string,
  reply: string,
  turnId?: string,
  conversationRef?: string | number,
): Promise<string | undefined> {
  const exchange = `User: ${question.slice(0, 1000)}\n\nAssistant: ${reply.slice(0, 600)}`;
  try {
    const ai = turnId ? ({ turnId, feature: 'title', conversationRef } as const) : undefined;
    const { text } = await createChatModel('minimal', 400, { summary: false, ai }).answer([
      { role: 'system', content: INSTRUCTIONS },
      { role: 'user', content: exchange },
    ]);
    const [line = ''] = text.trim().split('\n');
    // Takes quotes off both ends and full stops off the end: “Harbour gauges.” becomes Harbour
    // gauges.
    const title = line.replace(/^["'“”‘’]+|["'“”‘’.]+$/g, '').trim();
    // A longer line is dropped, not cut, as it is hardly a title.
    return title && title.length <= LONGEST ? title : undefined;
  } catch {
    return undefined;
  }
}
