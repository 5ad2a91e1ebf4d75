/*
 * Gives a component the pins of one chat from the shared store, with operations to pin and unpin.
 * The list comes from the store and is loaded here only when the chat lacks it, while `loading`
 * and `error` are local to the hook and tell of pinning and unpinning alone.
 */
import { useEffect, useMemo, useState } from 'react';
import type { Id } from '../../../bridge';
import { loadPins, type PinInfo, pinMessage, unpinMessage } from './pins';
import { type ChatId, chatIn, chatKey } from './state/chats';
import { me, useChats } from './store';
import { chatIdOf } from './use-messages';

interface Inputs {
  conversationId?: string | null;
  groupId?: number | null;
}

const NO_PINS: readonly never[] = [];

/** The pinned messages of the open chat, the latest first. */
export function usePinnedMessages({ conversationId, groupId }: Inputs) {
  const id = chatIdOf({ conversationId, groupId, userId: me() });
  const key = id && chatKey(id);
  const { latest, pinned: pins } = useChats((state) => chatIn(state, key ?? ''));
  const [request, setRequest] = useState({ loading: false, error: null as string | null });

  // Those of the newest page are there with it. Who came another way has none yet.
  const isMissing = latest === 'none' && !pins;
  useEffect(() => {
    const chat = chatIdOf({ conversationId, groupId, userId: me() });
    // A failed load is swallowed here, so it does not show up in `error`.
    if (isMissing && chat) loadPins(chat).catch(() => {});
  }, [isMissing, conversationId, groupId]);

  const operations = useMemo(() => {
    const chat = chatIdOf({ conversationId, groupId, userId: me() });
    // Both operations share one request state, so starting either clears the error of the other. A
    // failure is noted and also thrown on, so the caller has to handle the rejection. Without a
    // chat the call resolves and does nothing.
    const followed = async (work: (chat: ChatId) => Promise<void>, failed: string) => {
      if (!chat) return;
      setRequest({ loading: true, error: null });
      try {
        await work(chat);
        setRequest({ loading: false, error: null });
      } catch (error) {
        setRequest({ loading: false, error: failed });
        throw error;
      }
    };
    return {
      pinMessage: (messageId: string, info: PinInfo) =>
        followed((to) => pinMessage(to, messageId, info), 'Failed to pin message'),
      unpinMessage: (messageId: string, userId?: Id) =>
        followed((to) => unpinMessage(to, messageId, userId), 'Failed to unpin message'),
    };
  }, [conversationId, groupId]);

  return { pinnedMessages: pins ?? NO_PINS, ...request, ...operations };
}
