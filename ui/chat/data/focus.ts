import type { Id } from '../../../bridge';
import { isFormer } from './records/conversation';
import { isSameId } from './records/sender';
import { type ChatId, chatKey } from './state/chats';
import { chatStore } from './store';

/** The chats whose messages are on the screen of this window. */
const shown = new Set<ChatId>();

/** To be called by whoever shows a chat; gives back the operation that ends it. */
export function showChat(id: ChatId): () => void {
  shown.add(id);
  return () => {
    shown.delete(id);
  };
}

export const shownChats = (): ChatId[] => [...shown];

export const isShown = (id: ChatId): boolean => shownChats().some((one) => chatKey(one) === chatKey(id));

let openChat: { groupId?: Id | null; conversationId?: string | null } = {};
let openThread: Id | null = null;
let isAtBottom = true;

/** What the employee looks at in this window, and what they do not want to hear of. */
export const chatFocusState = {
  /** To be called without ids when the chats close. */
  setOpenChat(groupId?: Id | null, conversationId?: string | null): void {
    openChat = { groupId, conversationId };
  },

  setOpenThread(parentMessageId?: Id | null): void {
    openThread = parentMessageId ?? null;
  },

  /** Whether the newest messages of the open chat are on the screen. */
  setChatAtBottom(atBottom: boolean): void {
    isAtBottom = atBottom;
  },

  isChatAtBottom: (): boolean => isAtBottom,

  isOpenThreadFocused: (parentMessageId?: Id | null): boolean =>
    isSameId(parentMessageId, openThread) && document.hasFocus(),

  /** A conversation of two is also known by whoever writes in it. */
  isOpenChatFocused(groupId?: Id | null, conversationId?: Id | null, senderId?: Id | null): boolean {
    if (!document.hasFocus()) return false;
    if (groupId && openChat.groupId) return isSameId(groupId, openChat.groupId);
    const open = openChat.conversationId;
    if (!conversationId || !open) return false;
    return (
      isSameId(conversationId, open) || (!!senderId && open.split('_').slice(1).includes(String(senderId)))
    );
  },

  isMutedChat(groupId?: Id | null, senderId?: Id | null): boolean {
    const { conversations = [], groups = [] } = chatStore.getState();
    return (
      groups.some(({ id, isMuted }) => isMuted && isSameId(id, groupId)) ||
      conversations.some(({ employeeId, isMuted }) => isMuted && isSameId(employeeId, senderId))
    );
  },

  isFormerGroup: (groupId?: Id | null): boolean =>
    chatStore.getState().groups?.some((group) => isFormer(group) && isSameId(group.id, groupId)) ?? false,
};
