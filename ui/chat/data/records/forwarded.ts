/*
 * Reads where a forwarded message comes from and gives it one shape, or nothing when neither a
 * flag, a message id nor a sender id tells of forwarding. The message's own fields go before the
 * event's, and a nested origin before the flat fields.
 */
import type { ForwardedInfo } from './message';
import { pictureOf } from './sender';
import type { ServerChatMessage } from './server';

type Carrier = Pick<ServerChatMessage, 'is_forwarded' | 'caption' | 'forwarded_from'>;

/** Where a forwarded message comes from. The event that carried it may say what the message itself leaves out. */
export function extractForwardedInfo(
  message: ServerChatMessage,
  event: Carrier = {},
): ForwardedInfo | undefined {
  const isForwarded = message.is_forwarded ?? event.is_forwarded;
  const origin = message.forwarded_from ?? event.forwarded_from;
  // A nested origin answers alone: where it has no message_id, the flat id is not tried.
  const messageId = origin ? origin.message_id : message.forwarded_from_message_id;
  const senderId = message.forwarded_from_sender_id;
  // An id is enough without the flag, even where the flag is false.
  if (!isForwarded && !messageId && !senderId) return undefined;
  const sender = origin ? origin.sender : message.forwarded_from_sender;
  const group = origin ? origin.group : message.forwarded_from_group;
  return {
    isForwarded: true,
    forwardedCaption: message.caption ?? event.caption ?? null,
    forwardedFrom: {
      messageId: messageId ?? null,
      senderName: sender?.name ?? null,
      senderId: sender?.id ?? senderId ?? null,
      senderAvatar: pictureOf(sender) || null,
      groupName: group?.name ?? null,
      groupId: group?.id ?? message.forwarded_from_group_id ?? null,
      originalMessage: origin?.original_message ?? null,
    },
  };
}
