/*
 * Tells the server what has been read, from a single message up to all threads, and asks for the
 * read status of a message. The calls go straight to chatClient, except that marking a list first
 * asks recentLists, which all callers share, and may end there.
 */
import type { Id } from '../../../../bridge';
import { RecentKeys } from '../../../core/data/recent-keys';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import type { Answer } from './messages';

/** A channel that is looked at is marked again and again; the server is told once in a while. */
const recentLists = new RecentKeys(10_000);

export const readMarkRequests = {
  /** Marks that message and no other. */
  markSingleMessageAsRead: (messageId: Id, isReply = false): Promise<unknown> =>
    chatClient.post(CHAT_ENDPOINTS.MARK_MESSAGE_READ(messageId, isReply)),

  markMultipleMessagesAsRead: async (messageIds: readonly Id[], groupId: Id): Promise<unknown> => {
    // The key is the channel alone, whatever the message ids are. A repeat sends nothing and gives
    // undefined, so callers can't take that for an answer of the server.
    if (recentLists.isRepeat(String(groupId))) return undefined;
    const body = { message_ids: messageIds, group_id: groupId };
    return chatClient.post(CHAT_ENDPOINTS.MARK_MULTIPLE_READ, body, {
      notice: 'Failed to Mark Messages as Read',
    });
  },

  /** Marks everything in a channel. */
  markGroupAsRead: (groupId: Id): Promise<unknown> =>
    chatClient.post(CHAT_ENDPOINTS.MARK_ALL_MESSAGES_READ, { group_id: groupId }),

  // Goes to the same address as markGroupAsRead; only the missing group_id sets it apart.
  markAllMessagesAsRead: (): Promise<Answer<{ total_marked?: number }>> =>
    chatClient.post(
      CHAT_ENDPOINTS.MARK_ALL_MESSAGES_READ,
      {},
      { notice: 'Failed to mark all messages as read' },
    ),

  markAllThreadsAsRead: (): Promise<Answer<{ threads_marked?: number }>> =>
    chatClient.post(
      CHAT_ENDPOINTS.MARK_ALL_THREADS_READ,
      {},
      { notice: 'Failed to mark all threads as read' },
    ),

  getMessageReadStatus: (messageId: Id): Promise<Answer<unknown>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_MESSAGE_READ_STATUS(messageId)),
};
