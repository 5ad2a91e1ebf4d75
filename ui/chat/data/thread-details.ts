/*
 * Fetches what a message lacks of its thread when the count of replies is there but the people or
 * the last time are not. `completeThreads` starts the requests without waiting for them, and
 * `load` folds each answer into the stored message through `threadGrown`.
 */
import type { ChatMessage, TimelineItem } from './records/message';
import { isSystemMessage } from './records/message';
import { pictureOf } from './records/sender';
import { threadRequests } from './requests/threads';
import type { ChatId } from './state/chats';
import { messageChanged } from './state/messages';
import { threadGrown } from './state/threads';
import { applyChange } from './store';

const lacksDetails = (item: TimelineItem): item is ChatMessage =>
  !isSystemMessage(item) &&
  (item.thread_count ?? 0) > 0 &&
  !(item.thread_participants?.length && item.thread_last_reply_at);

/** Messages whose thread was asked for. */
const asked = new Set<string>();

async function load(chat: ChatId, { id }: ChatMessage): Promise<void> {
  const { thread } = await threadRequests.getMessageThread(id);
  if (!thread) return;
  // A missing count becomes 0, which leaves the known one standing; undefined would make
  // `threadGrown` add a reply.
  const { id: threadId, reply_count: count = 0, last_reply_at, repliers = [] } = thread;
  const news = { threadId, count, repliedAt: last_reply_at ?? undefined };
  const people = repliers.map((person) => ({
    id: person.id ?? null,
    name: person.name ?? '',
    avatar: pictureOf(person),
  }));
  // The first step sets count and time even without repliers; each person is then merged in.
  // Repeating the count adds nothing: 3 known and 2 told stays 3.
  const complete = (message: ChatMessage) =>
    people.reduce<ChatMessage>(
      (now, person) => threadGrown({ ...news, person })(now),
      threadGrown(news)(message),
    );
  applyChange(messageChanged(chat, id, complete));
}

/** Some pages count the replies of a thread and do not say whose they are, or when the last one came. */
export function completeThreads(chat: ChatId, timeline: readonly TimelineItem[]): void {
  for (const message of timeline.filter(lacksDetails)) {
    if (asked.has(message.id)) continue;
    // Marked before the request starts, so the same message passed in again meanwhile is not asked
    // for twice.
    asked.add(message.id);
    load(chat, message).catch((error) => console.warn('[useMessages] A thread could not be loaded:', error));
  }
}
