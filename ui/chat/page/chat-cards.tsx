import type { ReactNode } from 'react';
import { useStore } from 'zustand';
import { workspaceStore } from '../../core/data/workspace';
import { type ChatId, chatKey } from '../data/state/chats';

const cards = workspaceStore<Record<string, ReactNode>>(() => ({}));

/** Puts something above the composer of a chat, or below the replies of a thread; null takes it away. */
export const showChatCard = (chat: ChatId, card: ReactNode): void =>
  cards.setState({ [chatKey(chat)]: card });

export const useChatCard = (chat: ChatId): ReactNode => useStore(cards, (all) => all[chatKey(chat)]);
