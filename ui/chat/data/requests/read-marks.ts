import type { Id } from '../../../../bridge';
import { RecentKeys } from '../../../core/data/recent-keys';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import type { Answer } from './messages';

/** A chat that is looked at is marked again and again; the server is told once in a while. */
const recentPartners = new RecentKeys(3000);
const recentGroups = new RecentKeys(10_000);
const recentLists = new RecentKeys(10_000);

/** A mark that fails is made up for by the next one. */
const quietly = (request: Promise<unknown>): Promise<unknown> => request.catch(() => undefined);

export const readMarkRequests = {
  /** Anyone who reads a message has read those before it. */
  markSingleMessageAsRead: (messageId: Id, isReply = false): Promise<unknown> =>
    quietly(chatClient.post(CHAT_ENDPOINTS.MARK_MESSAGE_READ(messageId, isReply))),

  markMultipleMessagesAsRead: async (messageIds: readonly Id[], groupId: Id): Promise<unknown> => {
    if (recentLists.isRepeat(String(groupId))) return undefined;
    const body = { message_ids: messageIds, group_id: groupId };
    return chatClient.post(CHAT_ENDPOINTS.MARK_MULTIPLE_READ, body, {
      notice: 'Failed to Mark Messages as Read',
    });
  },

  /** Marks everything from one colleague. `upTo` is the newest message: once there is another one, the mark is no repetition. */
  markAsRead: async (partner: Id, upTo?: Id): Promise<unknown> =>
    recentPartners.isRepeat(`${partner} ${upTo ?? ''}`)
      ? undefined
      : quietly(chatClient.post(CHAT_ENDPOINTS.MARK_ALL_MESSAGES_READ, { dm: true, contact_id: partner })),

  /** The same for a channel. */
  markGroupAsRead: async (groupId: Id, upTo?: Id): Promise<unknown> =>
    recentGroups.isRepeat(`${groupId} ${upTo ?? ''}`)
      ? undefined
      : quietly(chatClient.post(CHAT_ENDPOINTS.MARK_ALL_MESSAGES_READ, { group_id: groupId })),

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
