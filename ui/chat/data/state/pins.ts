/** The pinned messages of a chat. Everybody's pin is their own, so that one message may be pinned by several people. */
import type { Id } from '../../../../bridge';
import type { PinnedMessage } from '../records/pin';
import { isSameId, nameOf, pictureOf } from '../records/sender';
import type { ServerPin } from '../records/server';
import { instantOf } from '../records/times';
import { type Change, type ChatId, inChat } from './chats';

/** A pin by the message and the person: the numbers that the server gives to pins are not in all of its answers. */
export function pinOf(pin: ServerPin): PinnedMessage {
  const { sender, pinned_by = sender, attachments, created_at = '' } = pin;
  const messageId = String(pin.message_id ?? pin.id ?? '');
  return {
    id: `${messageId}_${pinned_by?.id ?? ''}`,
    messageId,
    message: pin.message ?? '',
    senderName: nameOf(sender),
    senderAvatar: pictureOf(sender),
    timestamp: created_at,
    pinnedBy: nameOf(pinned_by),
    pinnedById: pinned_by?.id,
    pinnedAt: pin.pinned_at ?? created_at,
    isDeleted: false,
    ...(pin.is_edited && { isEdited: true }),
    type: pin.type,
    fileUrl: pin.file_url ?? pin.file_path,
    attachments: Array.isArray(attachments) ? attachments : undefined,
  };
}

type Pins = readonly PinnedMessage[];

/** One pin for each message: the employee's own where there is one, since they can take that away, else the latest. */
export const pinnedOnce = (pins: Pins, me: Id): Pins =>
  pins.filter(({ messageId, id }) => {
    const same = pins.filter((pin) => pin.messageId === messageId);
    return id === (same.find(({ pinnedById }) => isSameId(me, pinnedById)) ?? same[0])?.id;
  });

/** The latest first. */
const sorted = (pins: Pins): Pins =>
  [...pins].sort((one, other) => instantOf(other.pinnedAt) - instantOf(one.pinnedAt));

export const pinsOf = (pins: readonly ServerPin[] = []): Pins => sorted(pins.map(pinOf));

/** Changes the pins of a chat, if they are known. */
const inPins =
  (id: ChatId, change: (pins: Pins) => Pins): Change =>
  (state) =>
    inChat(state, id, (chat) => {
      const pins = chat.pinned && change(chat.pinned);
      return pins === chat.pinned ? chat : { ...chat, pinned: pins };
    });

export const pinned = (chat: ChatId, pin: PinnedMessage): Change =>
  inPins(chat, (pins) => sorted([pin, ...pins.filter(({ id }) => id !== pin.id)]));

/** Takes away the pin that a person has made, or without a person all pins of the message. */
export const unpinned = (chat: ChatId, messageId: string, userId?: Id): Change =>
  inPins(chat, (pins) => {
    const left = pins.filter(
      (pin) =>
        pin.messageId !== messageId ||
        (userId !== undefined && pin.pinnedById !== undefined && !isSameId(userId, pin.pinnedById)),
    );
    return left.length === pins.length ? pins : left;
  });

export const pinsEdited = (chat: ChatId, messageId: string, message: string): Change =>
  inPins(chat, (pins) =>
    pins.some((pin) => pin.messageId === messageId)
      ? pins.map((pin) => (pin.messageId === messageId ? { ...pin, message, isEdited: true } : pin))
      : pins,
  );
