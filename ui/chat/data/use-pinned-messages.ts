import { useEffect, useMemo, useState } from 'react';
import type { Id } from '../../../bridge';
import { nowIso } from '../../core/time';
import { chatNow } from './answers';
import { loadPins } from './pins';
import { pinRequests } from './requests/pins';
import { type Change, type ChatId, chatIn, chatKey } from './state/chats';
import { partnerIn } from './state/contacts';
import { pinned, pinOf, unpinned } from './state/pins';
import { applyChange, me, useChats } from './store';
import { chatIdOf } from './use-messages';

/** What the pinned row shows, and who pins it. */
interface PinInfo {
  message?: string;
  senderName?: string;
  senderAvatar?: string;
  timestamp?: string;
  currentUserId: Id;
  currentUserName?: string;
}

const placeOf = ({ groupId, conversationId = '' }: ChatId) =>
  groupId ? { groupId } : { receiverId: partnerIn(conversationId, me()) };

const isUnknown = (error: unknown): boolean => {
  const { response, status = response?.status } = error as {
    status?: number;
    response?: { status?: number };
  };
  return status === 404;
};

/** After a request that failed: it may have been heard. Where the server cannot be asked, `undo` takes the change back. */
const askForPins = (chat: ChatId, ...undo: Change[]): Promise<void> =>
  loadPins(chat).catch(() => applyChange(...undo));

/** Pins a message for the employee. What the server refuses is taken back and goes to the caller, who tells of it. */
async function pin(chat: ChatId, id: string, info: PinInfo): Promise<void> {
  const before = chatNow(chat).pinned ?? [];
  const mine = pinOf({
    message_id: id,
    message: info.message,
    sender: { name: info.senderName, profile_image: info.senderAvatar },
    created_at: info.timestamp ?? nowIso(),
    pinned_by: { id: info.currentUserId, name: info.currentUserName ?? 'You' },
    pinned_at: nowIso(),
  });
  const isPinned = before.some((one) => one.id === mine.id);
  if (!isPinned) applyChange(pinned(chat, mine));
  try {
    await pinRequests.pinMessage(Number(id), placeOf(chat));
  } catch (error) {
    if (isPinned) throw error;
    await askForPins(chat, unpinned(chat, id, info.currentUserId));
    if (!chatNow(chat).pinned?.some((one) => one.id === mine.id)) throw error;
  }
}

async function unpin(chat: ChatId, id: string, userId?: Id): Promise<void> {
  const before = chatNow(chat).pinned ?? [];
  applyChange(unpinned(chat, id, userId));
  const left = chatNow(chat).pinned ?? [];
  try {
    await pinRequests.unpinMessage(Number(id), placeOf(chat));
  } catch (error) {
    // It is not pinned any more.
    if (isUnknown(error)) return;
    const gone = before.filter((one) => !left.includes(one));
    await askForPins(chat, ...gone.map((one) => pinned(chat, one)));
    if (chatNow(chat).pinned?.some(({ id: pin }) => gone.some((one) => one.id === pin))) throw error;
  }
}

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
    if (isMissing && chat) loadPins(chat).catch(() => {});
  }, [isMissing, conversationId, groupId]);

  const operations = useMemo(() => {
    const chat = chatIdOf({ conversationId, groupId, userId: me() });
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
        followed((to) => pin(to, messageId, info), 'Failed to pin message'),
      unpinMessage: (messageId: string, userId?: Id) =>
        followed((to) => unpin(to, messageId, userId), 'Failed to unpin message'),
    };
  }, [conversationId, groupId]);

  return { pinnedMessages: pins ?? NO_PINS, ...request, ...operations };
}
