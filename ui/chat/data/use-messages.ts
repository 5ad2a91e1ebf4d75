import { useEffect, useMemo } from 'react';
import type { Id } from '../../../bridge';
import { buildDmConversationId } from '../../core/realtime';
import { chatNow } from './answers';
import { followEvents } from './events';
import { showChat } from './focus';
import { appendForwardedMessages } from './forwarding';
import {
  jumpTo,
  loadLatest,
  loadNewer,
  loadOlder,
  openChat,
  refresh,
  renew,
  returnToLatest,
} from './loading';
import { addReaction, deleteMessage, editMessage, removeReaction } from './message-changes';
import { addUpload, openOutbox, removeUpload, resend, sendToChat, updateUpload } from './outbox';
import type { SendMessageOptions, TimelineItem } from './records/message';
import type { Author, Upload } from './records/pending-message';
import { type ChatId, chatIn, chatKey } from './state/chats';
import { withPending } from './state/outbox';
import { indexOf } from './state/timeline';
import { useChats } from './store';
import { useChatChannelEvents } from './use-chat-channel-events';

followEvents();

interface Inputs {
  /** A conversation, "dm_3_7", or the colleague's id alone. */
  conversationId?: string | null;
  /** A channel. It stands before a conversation. */
  groupId?: number | null;
  /** The task whose chat the channel is. */
  taskId?: number;
  /** The signed-in employee, as they are named in their own messages. */
  userId: number;
  currentUserName?: string;
  currentUserAvatar?: string;
}

const NOTHING: readonly TimelineItem[] = [];

export function chatIdOf({ conversationId, groupId, taskId, userId }: Inputs): ChatId | null {
  if (groupId) return { groupId, ...(taskId && { taskId }) };
  if (!conversationId) return null;
  const isPartner = /^\d+$/.test(conversationId);
  return {
    conversationId: isPartner ? buildDmConversationId(userId, Number(conversationId)) : conversationId,
  };
}

/** What the employee can do in a chat. Failures are told here; none reaches the caller. */
const operationsIn = (chat: ChatId, author: Author) => ({
  loadMoreMessages: () => loadOlder(chat),
  loadNewerMessages: () => loadNewer(chat),
  /** Returns the id to scroll to, or null. */
  jumpToMessage: (messageId: Id) => jumpTo(chat, messageId),
  returnToLatest: () => returnToLatest(chat),
  /** To be called with the messages on the screen: those that may have changed meanwhile are asked for again. */
  renew: (ids: readonly string[]) => renew(chat, ids),
  refetch: () => loadLatest(chat),
  appendForwardedMessages,

  async sendMessage(text: string, options?: SendMessageOptions): Promise<void> {
    if (chatNow(chat).around) void returnToLatest(chat);
    sendToChat(chat, author, text, options);
  },
  resendMessage: async (id: string) => resend(id),
  addUploadingMessage: (upload: Upload) => addUpload(chat, author, upload),
  updateUploadingMessage: updateUpload,
  removeUploadingMessage: removeUpload,

  editMessage: (id: string, text: string) => editMessage(chat, id, text),
  deleteMessage: (id: string) => deleteMessage(chat, id),
  addReaction: (id: string, emoji: string, customEmoji?: string | null) =>
    addReaction(chat, id, emoji, customEmoji),
  removeReaction: (id: string, emoji: string) => removeReaction(chat, id, emoji),

  /** Whether the list has a message, once the server was asked for what may be missing. */
  async ensureRealIdInState(id: Id): Promise<boolean> {
    const isListed = () => indexOf(chatNow(chat).timeline, String(id)) >= 0;
    if (!isListed()) await refresh(chat);
    return isListed();
  },
});

const NOWHERE: ChatId = { conversationId: '' };

/** One open chat: its messages with everything that happens to them, and what can be done there. */
export function useMessages(inputs: Inputs) {
  const { userId, currentUserName: name, currentUserAvatar: avatar } = inputs;
  const id = chatIdOf(inputs);
  const { groupId, conversationId, taskId } = id ?? NOWHERE;
  const key = id && chatKey(id);
  const chat = useChats((state) => chatIn(state, key ?? ''));
  const outbox = useChats((state) => state.outbox);

  const operations = useMemo(
    () => operationsIn({ groupId, conversationId, taskId }, { id: userId, name, avatar }),
    [groupId, conversationId, taskId, userId, name, avatar],
  );

  useEffect(() => {
    if (!groupId && !conversationId) return;
    const opened = { groupId, conversationId, taskId };
    openOutbox();
    const hide = showChat(opened);
    void openChat(opened);
    return hide;
  }, [groupId, conversationId, taskId]);

  useChatChannelEvents({ groupId, conversationId, taskId });

  const { timeline, around, latest } = chat;
  const isShown = latest === 'none' || latest === 'failed';
  const known = useMemo(
    () =>
      withPending(
        timeline,
        outbox.filter((entry) => chatKey(entry.chat) === key),
      ),
    [key, timeline, outbox],
  );
  const messages = key && isShown ? (around?.timeline ?? known) : NOTHING;

  return {
    messages,
    /** What is here already while the newest messages load. */
    known,
    /** The end of the chat, also while messages far back are shown. */
    newest: around ? timeline : messages,
    loading: key !== null && (latest === 'loading' || latest === 'waiting'),
    error: latest === 'failed' ? 'Failed to load messages' : null,
    /** The chat whose messages these are. */
    loadedConversation: latest === 'waiting' ? null : key,
    hasMore: (around ?? chat).older !== 'none',
    loadingMore: (around ?? chat).older === 'loading',
    isInJumpMode: around !== undefined,
    hasNewer: around !== undefined && around.newer !== 'none',
    loadingNewer: around?.newer === 'loading',
    isOutdated: chat.outdated !== undefined,
    responseMembers: chat.members ?? null,
    responseMembersGroupId: groupId ?? null,
    responseMembersConversationId: conversationId || null,
    ...operations,
  };
}
