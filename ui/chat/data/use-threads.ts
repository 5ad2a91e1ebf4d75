/*
 * Brings a message's replies from the shared chat store to the screen and sends what the employee
 * does there back to it. The inputs are made into one thread id, whose key picks the replies from
 * the store and the unsent ones from the outbox; both are merged into the list that is returned.
 * What the thread's channel tells is written into the store as a change, so it reaches the screen
 * by the same path as everything else. An effect opens the thread and marks it as shown, and its
 * cleanup takes that back.
 */
import { useEffect, useMemo } from 'react';
import type { Id } from '../../../bridge';
import { fire } from '../../core/events';
import { PUSHER_CHANNELS, useChannel } from '../../core/realtime';
import { onReturn } from '../../core/window/returns';
import { chatNow } from './answers';
import { followEvents } from './events';
import { chatFocusState, showChat } from './focus';
import { invalidate } from './loading';
import { addReaction, deleteMessage, editMessage, removeReaction } from './message-changes';
import { addUpload, openOutbox, removeUpload, resend, sendToChat, updateUpload } from './outbox';
import type { SendMessageOptions, ThreadReply } from './records/message';
import type { ThreadReactionEvent } from './records/payloads';
import type { Author, Upload } from './records/pending-message';
import { isSameId, nameOf, pictureOf } from './records/sender';
import { type ChatId, chatIn, chatKey } from './state/chats';
import { deleted, edited, messageChanged } from './state/messages';
import { withPending } from './state/outbox';
import { reacted, unreacted } from './state/reactions';
import { threadCountTold } from './state/threads';
import { applyChange, me, useChats } from './store';
import { markThreadSeen, openThread } from './threads';
import { chatIdOf } from './use-messages';
import { useTypingIndicator } from './use-typing-indicator';

// Runs once when the module is loaded, not with each thread that is opened.
followEvents();

interface Inputs {
  /** The message whose thread is open, if one is. */
  parentMessageId?: string | null;
  userId: number;
  /**
   * Name and picture go into the author of replies and uploads and into what is told of typing.
   * Without a name, nothing is told of typing.
   */
  currentUserName?: string;
  currentUserAvatar?: string;
  /** The chat in which the message stands: one of the two. */
  conversationId?: string | null;
  groupId?: number | null;
}

/** What only the channel of a thread tells. Arriving replies come by the window events. */
const heardIn = (thread: ChatId) => ({
  /** What was told until now is missed. */
  'pusher:subscription_succeeded': () => invalidate((key) => key === chatKey(thread)),

  // `message` wins over `new_content`. Only null or undefined is passed over, so an empty
  // `message` is taken as the new text.
  thread_reply_edited: ({ reply_id, message, new_content }: ThreadReactionEvent) =>
    applyChange(messageChanged(thread, String(reply_id), edited(message ?? new_content ?? ''))),

  // The reply is named by the first id that is there: with `message_id` 7 and `id` 9, row "7" is
  // marked as deleted.
  thread_reply_deleted({ reply_id, message_id, id, reply_count }: ThreadReactionEvent) {
    applyChange(
      messageChanged(thread, String(reply_id ?? message_id ?? id), deleted),
      threadCountTold(thread, reply_count),
    );
    // Compared with undefined because 0 is a count too: it is what remains when the last reply
    // goes.
    if (reply_count !== undefined)
      fire('thread:reply-count-reconciled', {
        parentMessageId: thread.threadOf ?? '',
        replyCount: reply_count,
      });
  },

  thread_reaction(event: ThreadReactionEvent) {
    // The emoji may stand in `reaction` or on the event itself, and the person in `reactor` or
    // `user`. The defaults bring both forms into one.
    const { reply_id, action, reaction = event, reactor = event.user } = event;
    const { emoji, custom_emoji } = reaction;
    // Without a person there is nobody to count. Without an emoji only a removal still makes
    // sense, and it is passed on with the emoji undefined.
    if (!reactor?.id || (!emoji && action !== 'removed')) return;
    const user = { id: reactor.id, name: nameOf(reactor), avatar: pictureOf(reactor) };
    const isMine = isSameId(me(), user.id);
    // After the check above, a missing emoji already means a removal. Testing it again assures the
    // type checker that `reacted` gets one.
    const change =
      action === 'removed' || !emoji
        ? unreacted(user, isMine, emoji)
        : reacted(user, isMine, { emoji, custom_emoji });
    applyChange(messageChanged(thread, String(reply_id), change));
  },
});

/** What the employee can do in a thread. Failures are told here; none reaches the caller. */
const operationsIn = (thread: ChatId, author: Author) => {
  // Reads the timeline at the moment of the click, not as it was at the last render. Rows without
  // a `reactions` field count as having none, and the result is undefined where the employee has
  // not reacted.
  const heldIn = (id: string) => {
    const reply = chatNow(thread).timeline.find((row) => row.id === id);
    const reactions = reply && 'reactions' in reply ? reply.reactions : [];
    return reactions.find(({ reacted_by_me }) => reacted_by_me)?.emoji;
  };
  // The caller names no emoji: the one held is looked up and taken away. If none is held, nothing
  // is sent.
  const remove = async (replyId: Id) => {
    const emoji = heldIn(String(replyId));
    if (emoji) await removeReaction(thread, String(replyId), emoji);
  };
  const add = (replyId: Id, emoji: string, customEmoji?: string | null) =>
    addReaction(thread, String(replyId), emoji, customEmoji);
  return {
    resendReply: async (id: string) => resend(id),
    editReply: (id: string, text: string) => editMessage(thread, id, text),
    deleteReply: (id: string) => deleteMessage(thread, id),
    addReaction: add,
    removeReaction: remove,
    // With 👍 held, choosing 👍 removes it. Choosing another emoji goes straight to `add`, without a
    // removal first.
    toggleReaction: (replyId: Id, emoji: string, customEmoji?: string | null) =>
      heldIn(String(replyId)) === emoji ? remove(replyId) : add(replyId, emoji, customEmoji),
    addUploadingMessage: (upload: Upload) => addUpload(thread, author, upload),
    updateUploadingMessage: updateUpload,
    removeUploadingMessage: removeUpload,
  };
};

/**
 * One array for every render without a thread, so that whatever depends on the list sees no
 * change.
 */
const NO_REPLIES: readonly ThreadReply[] = [];

/** The replies to one message with everything that happens to them, and what can be done there. */
export function useThreads(inputs: Inputs) {
  const { userId, currentUserName: name, currentUserAvatar: avatar } = inputs;
  const threadOf = inputs.parentMessageId ?? undefined;
  const { groupId, conversationId } = chatIdOf(inputs) ?? {};
  // Has to stay the same object while its parts are the same. The effect below depends on it, and
  // a new one at each render would close and open the thread again each time.
  const thread = useMemo(() => ({ groupId, conversationId, threadOf }), [groupId, conversationId, threadOf]);
  // Falsy without a thread. The hooks below must run even then, so the store is asked for the key
  // '' and the results are held back by checks of `key`.
  const key = threadOf && chatKey(thread);
  const chat = useChats((state) => chatIn(state, key ?? ''));
  const outbox = useChats((state) => state.outbox);

  const operations = useMemo(
    () => operationsIn(thread, { id: userId, name, avatar }),
    [thread, userId, name, avatar],
  );

  useEffect(() => {
    if (!thread.threadOf) return;
    openOutbox();
    // Both calls return the function that ends them, and the cleanup calls these.
    const ends = [showChat(thread), onReturn(() => markThreadSeen(thread))];
    chatFocusState.setOpenThread(thread.threadOf);
    void openThread(thread);
    // On a change of thread this runs before the next effect, so the null set here is followed by
    // the new id and does not overwrite it.
    return () => {
      chatFocusState.setOpenThread(null);
      for (const end of ends) end();
    };
  }, [thread]);

  const { timeline, latest, thread: threadInfo = null, unread = 0 } = chat;
  // The channel goes by the id of the thread, not by that of its message. It is known only once
  // the store has the thread's details, and until then no channel is joined.
  const threadId = key ? threadInfo?.id : undefined;
  useChannel(threadId ? PUSHER_CHANNELS.thread(threadId) : null, heardIn(thread));

  // Here `threadId` is the id of the message above the thread, unlike the one used for the
  // channel. A text that is no number gives NaN, so no chat is passed and nothing is heard or
  // told.
  const typing = useTypingIndicator({
    // A message that is still on its way has no thread to type in.
    ...(Number(threadOf) && { groupId, conversationId, threadId: threadOf }),
    currentUserId: userId,
    currentUserName: name,
    currentUserAvatar: avatar,
  });

  // Other chats share the outbox, so only entries with this thread's key are added.
  const threadMessages = useMemo(() => {
    if (!key) return NO_REPLIES;
    const pending = outbox.filter((entry) => chatKey(entry.chat) === key);
    return withPending(timeline, pending) as readonly ThreadReply[];
  }, [key, timeline, outbox]);

  // `loading` holds only while there is nothing to show: fetching again behind replies already on
  // screen does not raise it.
  return {
    threadMessages,
    threadInfo: key ? threadInfo : null,
    initialUnreadCount: unread,
    loading: Boolean(key) && (latest === 'loading' || latest === 'waiting') && timeline.length === 0,
    error: latest === 'failed' ? 'Failed to load thread' : null,
    refetch: () => void openThread(thread),
    typingUsers: typing.typingUsers,
    onTypingChange: typing.handleInputChange,
    ...operations,
    // The end of typing is told before the reply goes out. The promise does not wait for the
    // sending, so it says nothing about whether the reply arrived.
    async sendReply(text: string, options?: SendMessageOptions): Promise<void> {
      typing.stopTyping();
      if (thread.threadOf) sendToChat(thread, { id: userId, name, avatar }, text, options);
    },
  };
}
