/** Brings the threads of messages from the server into this window's state. */
import { coalesce } from '../../core/data/coalesce';
import { StaleAnswer } from '../../core/data/workspace';
import { fire } from '../../core/events';
import { isLookedAt } from '../../core/window/looking';
import { chatNow, setChat, take } from './answers';
import { isShown, shownChats } from './focus';
import type { ServerThreadReply, ThreadInfo } from './records/server';
import { transformThreadMessage } from './records/transform-thread-message';
import { threadRequests } from './requests/threads';
import type { Chat, ChatId } from './state/chats';
import { isByOther, newestOf, numberOf, refreshed, sorted } from './state/timeline';
import { me } from './store';

const PAGE_SIZE = 50;

interface WholeThread {
  thread?: ThreadInfo;
  unread: number;
  replies: readonly ServerThreadReply[];
}

async function request(parentId: string): Promise<WholeThread> {
  const { thread, unread } = await threadRequests.getMessageThread(parentId);
  const replies: ServerThreadReply[] = [];
  for (let page = 1, isLast = !thread; thread && !isLast; page++) {
    const { items, hasMore } = await threadRequests.getThreadReplies(thread.id, PAGE_SIZE, page);
    replies.push(...items);
    isLast = !hasMore || items.length === 0;
  }
  return { thread, unread, replies };
}

const countOf = ({ timeline }: Chat): number =>
  timeline.filter((row) => numberOf(row.id) && !('is_deleted' in row && row.is_deleted)).length;

/** Loads the replies to a message. */
export async function loadThread(id: ChatId): Promise<void> {
  const parentMessageId = id.threadOf ?? '';
  const before = chatNow(id);
  await take<WholeThread>(id, request(parentMessageId), (chat, { thread, unread, replies }) => ({
    ...chat,
    thread,
    // What was unread stays marked for as long as the thread is open.
    unread: chat.latest === 'none' ? chat.unread : unread,
    timeline: sorted(refreshed(chat.timeline, replies.map(transformThreadMessage))),
    latest: 'none',
    older: 'none',
    isStale: false,
  }));
  const now = chatNow(id);
  const news = now.timeline.findLast(isByOther(me()));
  // In a thread that is open already, what has come is seen at once.
  if (before.latest === 'none' && news && numberOf(news.id) > newestOf(before.timeline) && isShown(id))
    markThreadSeen(id);
  if (!now.thread) return;
  const { reply_count = Number.POSITIVE_INFINITY, last_reply_at } = now.thread;
  const replyCount = Math.min(reply_count, countOf(now));
  fire('thread:reply-count-reconciled', { parentMessageId, replyCount, lastReplyAt: last_reply_at });
}

/** The employee has seen the thread. */
export function markThreadSeen(id: ChatId): void {
  const { thread } = chatNow(id);
  if (thread && isLookedAt()) threadRequests.markThreadAsRead(thread.id).catch(() => {});
}

/** Opens the thread of a message: what is known of it shows while the server is asked. */
export async function openThread(id: ChatId): Promise<void> {
  if (!numberOf(id.threadOf ?? '')) return setChat(id, { latest: 'none' });
  setChat(id, { latest: 'loading', thread: undefined, unread: 0 });
  try {
    await loadThread(id);
    markThreadSeen(id);
  } catch (error) {
    if (!(error instanceof StaleAnswer)) setChat(id, { latest: 'failed' });
  }
}

/** Loads an open thread again where more replies were told of than have come. */
export const completeReplies = coalesce(async () => {
  for (const id of shownChats()) {
    const chat = chatNow(id);
    const isBehind = !chat.thread || countOf(chat) < (chat.thread.reply_count ?? 0);
    if (id.threadOf && chat.latest === 'none' && isBehind) await loadThread(id);
  }
});
