import type { ReactNode } from 'react';
import { useStore } from 'zustand';
import { fire } from '../../core/events';
import { workspaceStore } from '../../core/workspace';
import { type ChatId, chatKey } from '../data/state/chats';

declare module '../../core/events' {
  interface WindowEvents {
    /** The employee has written a message or a reply in this window. It may still be on its way. */
    'chat:written': { chat: ChatId; text: string };
  }
}

export const tellWritten = (chat: ChatId, text: string): void => fire('chat:written', { chat, text });

const cards = workspaceStore<Record<string, ReactNode>>(() => ({}));

/** Puts something above the composer of a chat, or below the replies of a thread; null takes it away. */
export const showChatCard = (chat: ChatId, card: ReactNode): void =>
  cards.setState({ [chatKey(chat)]: card });

export const useChatCard = (chat: ChatId): ReactNode => useStore(cards, (all) => all[chatKey(chat)]);
