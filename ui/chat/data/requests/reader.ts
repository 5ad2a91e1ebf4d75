import type { Id } from '../../../../bridge';
import type { RequestOptions } from '../../../core/request';
import { messageRequests } from './messages';
import { taskChatReader } from './task-chats';

/** Which chat it is: that of a task, a channel, or the conversation with a colleague. */
interface Place {
  taskId?: Id;
  groupId?: Id;
  partner?: Id;
}

/** The requests by which a chat is read. */
export function chatReader({ taskId, groupId, partner = '' }: Place, options?: RequestOptions) {
  if (taskId) return taskChatReader(taskId, options);
  const who = groupId || partner;
  const { getGroupMessages, getMessages, getGroupMessagesAroundId, getMessagesAroundId } = messageRequests;
  const { getGroupMessagesAfterId, getMessagesAfterId } = messageRequests;
  return {
    page: (page: number, size?: number) =>
      (groupId ? getGroupMessages : getMessages)(who, page, size, options),
    around: (message: Id) =>
      (groupId ? getGroupMessagesAroundId : getMessagesAroundId)(who, message, options),
    after: (message: Id) =>
      (groupId ? getGroupMessagesAfterId : getMessagesAfterId)(who, message, undefined, options),
  };
}
