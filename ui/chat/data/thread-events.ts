/** Threads that grow, told by the realtime service or by the panel of an open one. */
import type { Id } from '../../../bridge';
import { RecentKeys } from '../../core/data/recent-keys';
import type { WindowEvents } from '../../core/events';
import { chatNow } from './answers';
import { shownChats } from './focus';
import type { ChatMessage, ThreadParticipant } from './records/message';
import type { ThreadEvent } from './records/payloads';
import { isSameId, nameOf, pictureOf } from './records/sender';
import type { ServerThreadReply } from './records/server';
import { transformThreadMessage } from './records/transform-thread-message';
import { type Change, chatOfKey, isThread } from './state/chats';
import { messageArrived } from './state/messages';
import { threadCounted, threadCountTold, threadGrown } from './state/threads';
import { inMessage } from './state/timeline';
import { applyChange, chatStore, me } from './store';
import { completeReplies, markThreadSeen } from './threads';

declare module '../../core/events' {
  interface WindowEvents {
    /** The employee has replied in a thread. */
    'thread:reply-count-updated': {
      parentMessageId: string;
      replyCount: number;
      senderParticipant?: ThreadParticipant | null;
      lastReplyAt?: string;
      threadId?: Id;
      replyId?: Id;
    };
    /** The replies of a thread were loaded, or one was taken back. */
    'thread:reply-count-reconciled': {
      parentMessageId: string;
      replyCount: number;
      lastReplyAt?: string | null;
    };
  }
}

/** A reply is told of on several channels. */
const replies = new RecentKeys(60_000);

function isRepeat(event: ThreadEvent, parentId: string): boolean {
  const reply = event.reply_id ?? event.reply?.id ?? event.message?.id;
  const sender = event.sender?.id ?? event.started_by?.id ?? event.creator?.id ?? event.created_by;
  const time = event.timestamp ?? event.created_at;
  return replies.isRepeat(reply ? `r:${reply}` : `t:${event.thread_id}:${parentId}:${sender}:${time}`);
}

function participantOf(event: ThreadEvent): ThreadParticipant | undefined {
  const person = event.started_by ?? event.creator ?? event.created_by_user ?? event.sender ?? event.user;
  const name = nameOf(person) || event.created_by_name;
  if (!name) return undefined;
  const id = person?.id ?? person?.employee_id ?? event.created_by ?? null;
  return { id, name, avatar: pictureOf(person) || person?.profile_image_url || '' };
}

/** Changes a message in whichever chat holds it: not every event names the chat. */
const inParent =
  (parentId: string, change: (message: ChatMessage) => ChatMessage): Change =>
  (state) => ({
    ...state,
    chats: state.chats.map((chat) => (isThread(chat) ? chat : inMessage(chat, parentId, change))),
  });

/** A thread that is open in this window hears of a reply, by some events without what it says. */
function hearReply(event: ThreadEvent, parentId: string): void {
  const thread = shownChats().find(({ threadOf }) => threadOf === parentId);
  if (!thread) return;
  const { reply = event.message, sender, timestamp, reply_count } = event;
  if (reply?.id) {
    const given = { ...reply, sender: sender ?? reply.sender, created_at: reply.created_at ?? timestamp };
    const message = { ...transformThreadMessage(given as ServerThreadReply), isNew: true };
    const before = chatNow(thread).timeline;
    applyChange(messageArrived({ chat: thread, message, me: me() }));
    if (chatNow(thread).timeline !== before && !isSameId(me(), message.sender_id)) markThreadSeen(thread);
  }
  applyChange(threadCountTold(thread, reply_count));
  void completeReplies();
}

/** The message below which a thread stands, where that is known here. */
function parentOf(threadId: Id | undefined): string | undefined {
  const { chats } = chatStore.getState();
  const open = chats.find(({ thread }) => isSameId(threadId, thread?.id));
  if (open) return chatOfKey(open.key).threadOf;
  const rows = chats.flatMap(({ timeline }) => timeline);
  return rows.find((row) => 'threadId' in row && isSameId(threadId, row.threadId))?.id;
}

/** A message has got a reply. */
export function threadReplied(event: ThreadEvent): void {
  const { reply = event.message } = event;
  const named = event.parent_message_id ?? event.parentMessageId ?? reply?.parent_message_id;
  const parent = named ?? parentOf(event.thread_id ?? reply?.thread_id ?? undefined);
  if (!parent) return;
  const parentId = String(parent);
  const count = event.reply_count;
  hearReply(event, parentId);
  if (isRepeat(event, parentId) && count === undefined) return;
  const change = threadGrown({
    threadId: event.thread_id,
    count,
    person: participantOf(event),
    repliedAt: event.last_reply_at ?? event.timestamp ?? event.created_at,
  });
  applyChange(inParent(parentId, change));
}

export const THREAD_HANDLERS: { [E in keyof WindowEvents]?: (detail: WindowEvents[E]) => void } = {
  'pusher:thread_created': threadReplied,
  'pusher:thread_reply': threadReplied,
  'pusher:thread_notification': threadReplied,

  'thread:reply-count-updated'(event) {
    const { parentMessageId, replyCount: count, senderParticipant, lastReplyAt, threadId, replyId } = event;
    // The service tells of it as well, perhaps without the count.
    if (replyId) replies.isRepeat(`r:${replyId}`);
    const person = senderParticipant ?? undefined;
    applyChange(inParent(parentMessageId, threadGrown({ threadId, count, person, repliedAt: lastReplyAt })));
  },

  'thread:reply-count-reconciled': ({ parentMessageId, replyCount, lastReplyAt }) =>
    applyChange(inParent(parentMessageId, threadCounted(replyCount, lastReplyAt))),
};
