import type { Id } from '../../../../bridge';
import type { ServerPin } from '../records/server';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import { pins } from './forms';

interface PinPlace {
  groupId?: Id | null;
  /** The colleague of a conversation. */
  receiverId?: Id | null;
  /** What is pinned, where it is no message of the chat itself. */
  type?: string;
}

const bodyOf = ({ groupId, receiverId }: PinPlace) => ({
  ...(groupId && { group_id: groupId }),
  ...(receiverId && { receiver_id: receiverId }),
});

/** The callers tell of what fails. */
export const pinRequests = {
  pinMessage: (messageId: Id, place: PinPlace): Promise<unknown> =>
    chatClient.post(CHAT_ENDPOINTS.PIN_MESSAGE(messageId, place.type), bodyOf(place)),

  unpinMessage: (messageId: Id, place: PinPlace): Promise<unknown> =>
    chatClient.delete(CHAT_ENDPOINTS.UNPIN_MESSAGE(messageId, place.type), bodyOf(place)),

  getPinnedMessages: ({
    groupId,
    conversationId,
  }: {
    groupId?: Id;
    conversationId?: string;
  }): Promise<ServerPin[]> =>
    chatClient.get(CHAT_ENDPOINTS.GET_PINNED_MESSAGES, {
      query: groupId ? { group_id: groupId } : { conversation_id: conversationId },
      read: pins,
    }),
};
