import type { Id } from '../../../../bridge';
import type { RequestOptions } from '../../../core/request';
import { normalizeTypography } from '../../../core/text';
import { storageUploadService } from '../../../core/uploads';
import type { UploadedAttachment } from '../records/message';
import type { ServerChatMessage } from '../records/server';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import {
  type MessagesAfter,
  type MessagesPage,
  messagesPage,
  sentMessage,
  type TaskChatDetails,
  type TaskChatSummary,
  taskChatDetails,
  taskChats,
} from './forms';
import {
  type Answer,
  bodyOfFile,
  bodyOfFiles,
  ONCE,
  resolveAttachmentType,
  type Sent,
  type SentFile,
} from './messages';

const { TASK_CHAT } = CHAT_ENDPOINTS;

/** The tasks know a file by its address. */
const addressOf = (keyPath: string): string =>
  keyPath.startsWith('http') ? keyPath : storageUploadService.addressOf(keyPath);

const send = (task: Id, text: string, files: object): Sent =>
  chatClient.post(
    `${TASK_CHAT(task)}/send`,
    { message: normalizeTypography(text), ...files },
    { ...ONCE, read: sentMessage },
  );

const pathOf = (task: Id, message: Id, below = ''): string =>
  `${TASK_CHAT(task)}/messages/${message}${below}`;

/** The employee API's chats of tasks. */
export const taskChatService = {
  /** Those in which the employee takes part. */
  getTaskChats: (options?: RequestOptions): Promise<TaskChatSummary[]> =>
    chatClient.get(CHAT_ENDPOINTS.GET_TASK_CHATS, { read: taskChats, ...options }),

  getTaskChatDetails: (task: Id, options?: RequestOptions): Promise<TaskChatDetails> =>
    chatClient.get(TASK_CHAT(task), { read: taskChatDetails, ...options }),

  /** The newest first. */
  getTaskChatMessages: (task: Id, per_page = 50, page = 1, options?: RequestOptions): Promise<MessagesPage> =>
    chatClient.get(`${TASK_CHAT(task)}/messages`, {
      query: { per_page, page },
      notice: 'Failed to load task messages',
      read: messagesPage,
      ...options,
    }),

  sendMessage: (task: Id, text: string, file?: SentFile) =>
    send(task, text, file ? bodyOfFile({ ...file, fileUrl: addressOf(file.fileUrl) }) : { type: 'text' }),

  sendMessageWithAttachments(task: Id, text: string, files: readonly UploadedAttachment[]) {
    // Among others a recording is a file like them.
    const typeOf = ({ type, keyPath, fileName }: UploadedAttachment) =>
      type === 'voice' ? 'file' : resolveAttachmentType(type, keyPath, fileName);
    const sent = files.map((file) => ({ ...file, type: typeOf(file), keyPath: addressOf(file.keyPath) }));
    return send(task, text, { ...bodyOfFiles(sent), type: sent[0]?.type ?? 'file' });
  },

  /** The caller tells of a failure, as of one to delete or unpin it. */
  editMessage: (task: Id, message: Id, text: string): Promise<unknown> =>
    chatClient.put(pathOf(task, message), { message: text }),

  deleteMessage: (task: Id, message: Id): Promise<unknown> => chatClient.delete(pathOf(task, message)),

  unpinMessage: (task: Id, message: Id): Promise<unknown> => chatClient.delete(pathOf(task, message, '/pin')),

  addReaction: (task: Id, message: Id, emoji: string, customEmoji?: string | null): Promise<unknown> =>
    chatClient.post(
      pathOf(task, message, '/reactions'),
      { emoji, ...(customEmoji && { custom_emoji: customEmoji }) },
      { notice: 'Failed to add reaction' },
    ),

  /** Fails with 404, without a notice, where the reaction is gone already. */
  removeReaction: (task: Id, message: Id, emoji: string): Promise<unknown> =>
    chatClient.delete(
      pathOf(task, message, '/reactions'),
      { emoji },
      { notice: 'Failed to remove reaction', _silentStatuses: [404] },
    ),

  /** Returns up to which message the chat is empty now. The caller tells of a failure. */
  clearChat: (task: Id, scope: 'me' | 'everyone'): Promise<Answer<{ cleared_before_id?: number }>> =>
    chatClient.post(`${TASK_CHAT(task)}/clear-for-${scope}`),
};

const LARGE_PAGE = 100;

/** Reads the chat of a task as any other. It can be asked for pages only. */
export const taskChatReader = (task: Id, options?: RequestOptions) => ({
  page: (page: number, size = 20): Promise<MessagesPage> =>
    taskChatService.getTaskChatMessages(task, size, page, options),

  around: (): Promise<never> => Promise.reject(new Error('The chat of a task is read from its end')),

  async after(message: Id): Promise<MessagesAfter> {
    // What comes meanwhile moves the pages on.
    const messages = new Map<Id, ServerChatMessage>();
    for (let page = 1, isLast = false; !isLast; page++) {
      const { messages: rows, hasMore } = await this.page(page, LARGE_PAGE);
      const newer = rows.filter(({ id = 0 }) => id > Number(message));
      for (const row of newer) messages.set(row.id ?? 0, row);
      isLast = newer.length < rows.length || rows.length === 0 || !hasMore;
    }
    return { messages: [...messages.values()].reverse(), hasMore: false };
  },
});
