/** Finds what was said in earlier chats when the employee comes back to it. */
import { type AssistantChat, listAssistantChats, loadAssistantChatMessages } from '../chats';
import { assistantScope } from '../scope';
import type { AssistantMessage } from '../types';
import { cut, oneLine, tellingWords, words } from '../words';

export interface PastChatExcerpt {
  chatId: string;
  title: string;
  updatedAt: string;
  excerpt: string;
}

/**
 * For each message quoted, not for the excerpt as a whole, which may hold two.
 */
const EXCERPT_LENGTH = 700;
/**
 * One shared word in a message is not enough; it takes a second one there, or one in the title.
 */
const LEAST_SCORE = 2;

/** Refers to an earlier conversation. */
export const PAST_CHAT_PATTERN = words(
  [
    'last time|earlier|before|previous|previously|the other day|yesterday|last week|last month',
    'we (?:talked|discussed|spoke|decided|agreed)|you (?:said|told|suggested|mentioned|recommended|wrote)',
    'remember (?:when|what|that|the)|other chat|previous chat',
  ].join('|'),
);

/**
 * Words with which one asks about an earlier chat, such as "discussed", stand here beside the
 * common ones: they say nothing of the subject and would match unrelated chats.
 */
const PAST_CHAT_STOP_WORDS = new Set(
  [
    'the a an is are was were i me my you your do does did what where when who how why to in on at of for and or it that',
    'this be can will we our us about last time earlier before previous previously talked discussed said told remember chat',
    'conversation again with from have had has just like',
  ].flatMap((line) => line.split(' ')),
);

/**
 * Question, messages and titles all go through this, so that their words can be compared.
 */
export const pastChatWords = (text: string): string[] => tellingWords(text, PAST_CHAT_STOP_WORDS, 2);

function search({ id, title, updatedAt }: AssistantChat, asked: ReadonlySet<string>, scope: string) {
  const messages = loadAssistantChatMessages(id, scope);
  const scores = messages.map(({ content }) => {
    const own = new Set(pastChatWords(content));
    // Counts how many of the words asked for occur; a word that the message repeats counts once.
    return [...asked].filter((word) => own.has(word)).length;
  });
  // The 0 is for a chat without messages on this device, where the maximum of nothing would be
  // minus infinity.
  const best = Math.max(0, ...scores);
  const index = scores.indexOf(best);
  const inTitle = pastChatWords(title).filter((word) => asked.has(word)).length;
  // An answer is quoted with the message before it, any other message with the one after it. With
  // the best at index 3 and from the assistant, messages 2 and 3 are taken.
  const start = messages[index]?.role === 'assistant' ? Math.max(0, index - 1) : index;
  return { id, title, updatedAt, best, score: best + inTitle, found: messages.slice(start, start + 2) };
}

const line = ({ role, content }: AssistantMessage) =>
  `${role === 'user' ? 'User' : 'Assistant'}: ${cut(oneLine(content), EXCERPT_LENGTH)}`;

/** The best places in other chats for what a message speaks of. */
export function recallPastChats(
  message: string,
  currentChatId?: string,
  limit = 3,
  scope = assistantScope(),
): PastChatExcerpt[] {
  const asked = new Set(pastChatWords(message));
  if (asked.size === 0) return [];
  // The list comes newest first and the sort is stable, so chats equal in both scores stay in that
  // order. A match in the title alone is dropped, as there would be no passage to quote. The limit
  // applies after sorting, or a better but older chat could be lost.
  return listAssistantChats(scope)
    .filter(({ id }) => id !== currentChatId)
    .map((chat) => search(chat, asked, scope))
    .filter(({ best, score }) => best > 0 && score >= LEAST_SCORE)
    .sort((a, b) => b.score - a.score || b.best - a.best)
    .slice(0, limit)
    .map(({ id, title, updatedAt, found }) => ({
      chatId: id,
      title,
      updatedAt,
      excerpt: found.map(line).join('\n'),
    }));
}
