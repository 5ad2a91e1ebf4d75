import type { Id } from '../../../bridge';
import { isLookedAt } from '../../core/window/looking';
import { isFormer } from './records/conversation';
import { isSameId } from './records/sender';
import { type ChatId, chatKey } from './state/chats';
import { chatStore } from './store';

/** The chats whose messages are on the screen of this window. */
const shown = new Set<ChatId>();

/** To be called by the code that shows a chat; returns the operation that ends it. */
export function showChat(id: ChatId): () => void {
  shown.add(id);
  return () => {
    shown.delete(id);
  };
}

export const shownChats = (): ChatId[] => [...shown];

export const isShown = (id: ChatId): boolean =>
  shown.size > 0 && shownChats().some((one) => chatKey(one) === chatKey(id));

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
    isSameId(parentMessageId, openThread) && isLookedAt(),

  /** A conversation of two is also known by the one who writes in it. */
  isOpenChatFocused(groupId?: Id | null, conversationId?: Id | null, senderId?: Id | null): boolean {
    const open = openChat.conversationId;
    const isWith = (id?: Id | null) => Boolean(id && open?.split('_').slice(1).includes(String(id)));
    const isOpen =
      groupId && openChat.groupId
        ? isSameId(groupId, openChat.groupId)
        : Boolean(conversationId && open) && (isSameId(conversationId, open) || isWith(senderId));
    return isOpen && isLookedAt();
  },

  isMutedChat(groupId?: Id | null, senderId?: Id | null): boolean {
    const { conversations, groups } = chatStore.getState();
    const group = groups?.find(({ id }) => id === Number(groupId));
    const conversation = conversations?.find(({ employeeId }) => employeeId === Number(senderId));
    return Boolean(group?.isMuted || conversation?.isMuted);
  },

  isFormerGroup(groupId?: Id | null): boolean {
    const number = Number(groupId);
    const group = chatStore.getState().groups?.find(({ id }) => id === number);
    return group !== undefined && isFormer(group);
  },
};
