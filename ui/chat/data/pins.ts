/** The pinned messages of chats, and what the employee does with them. */
import type { Id } from '../../../bridge';
import { nowIso } from '../../core/time';
import { chatNow, take } from './answers';
import type { PinnedMessage } from './records/pin';
import { isSameId } from './records/sender';
import { pinRequests } from './requests/pins';
import type { Change, ChatId } from './state/chats';
import { partnerIn } from './state/contacts';
import { pinned, pinOf, pinsOf, unpinned } from './state/pins';
import { applyChange, me } from './store';

/** Loads the pins of a chat. They come with its newest page as well. */
export async function loadPins(id: ChatId): Promise<void> {
  await take(id, pinRequests.getPinnedMessages(id), (chat, pins) => ({ ...chat, pinned: pinsOf(pins) }));
}

/** What the pinned row shows, and who pins it. */
export interface PinInfo {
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
export async function pinMessage(chat: ChatId, id: string, info: PinInfo): Promise<void> {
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

/** Takes a pin away, the employee's own or without `userId` all of the message. A refusal is the caller's. */
export async function unpinMessage(chat: ChatId, id: string, userId?: Id): Promise<void> {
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
    const now = chatNow(chat).pinned;
    const isIt = ({ messageId, pinnedById = userId }: PinnedMessage) =>
      messageId === id && (userId === undefined || isSameId(userId, pinnedById));
    if (!now || now.some(isIt)) throw error;
  }
}
