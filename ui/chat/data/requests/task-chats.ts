import type { Id } from '../../../../bridge';
import { normalizeTypography } from '../../../core/text';
import { storageUploadService } from '../../../core/uploads';
import type { UploadedAttachment } from '../records/message';
import type { ServerChatMessage, ServerPerson } from '../records/server';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import {
  type Answer,
  bodyOfFile,
  bodyOfFiles,
  type MessagesAfter,
  type MessagesPage,
  ONCE,
  resolveAttachmentType,
  type SentFile,
} from './messages';

/** The channel in which a task is talked about. */
export interface TaskChatDetails {
  group_id: number;
  members?: ServerPerson[];
  unread_count?: number;
  /** Missing where nobody can clear the chat. */
  can_clear_for_everyone?: boolean;
  task?: { project_name?: string };
}

/** The newest first. */
interface TaskChatPage {
  messages?: ServerChatMessage[];
  pagination?: { current_page?: number; last_page?: number; total?: number };
  unread_count?: number;
}

const { TASK_CHAT } = CHAT_ENDPOINTS;

/** The tasks know a file by its address. */
const addressOf = (keyPath: string): string =>
  keyPath.startsWith('http') ? keyPath : storageUploadService.addressOf(keyPath);

const send = (task: Id, text: string, files: object): Promise<Answer<ServerChatMessage>> =>
  chatClient.post(`${TASK_CHAT(task)}/send`, { message: normalizeTypography(text), ...files }, ONCE);

const pathOf = (task: Id, message: Id, below = ''): string =>
  `${TASK_CHAT(task)}/messages/${message}${below}`;

/** The employee API's chats of tasks. */
export const taskChatService = {
  getTaskChatDetails: (task: Id): Promise<Answer<TaskChatDetails>> => chatClient.get(TASK_CHAT(task)),

  getTaskChatMessages: (task: Id, per_page = 50, page = 1): Promise<Answer<TaskChatPage>> =>
    chatClient.get(`${TASK_CHAT(task)}/messages`, {
      query: { per_page, page },
      notice: 'Failed to load task messages',
    }),

  sendMessage: (task: Id, text: string, file?: SentFile) =>
    send(task, text, file ? bodyOfFile({ ...file, fileUrl: addressOf(file.fileUrl) }) : { type: 'text' }),

  sendMessageWithAttachments(task: Id, text: string, files: readonly UploadedAttachment[]) {
    const [first] = files;
    const type = resolveAttachmentType(first?.type, first?.keyPath ?? '', first?.fileName);
    const sent = files.map((file) => ({ ...file, keyPath: addressOf(file.keyPath) }));
    return send(task, text, { ...bodyOfFiles(sent), type });
  },

  editMessage: (task: Id, message: Id, text: string): Promise<unknown> =>
    chatClient.put(pathOf(task, message), { message: text }, { notice: 'Failed to edit message' }),

  /** The caller tells of a failure, as of one to unpin it. */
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
export const taskChatReader = (task: Id) => ({
  async page(page: number, size = 20): Promise<Answer<MessagesPage>> {
    const { data, ...answer } = await taskChatService.getTaskChatMessages(task, size, page);
    return { ...answer, data: data && { messages: { data: data.messages, ...data.pagination } } };
  },

  around: (): Promise<never> => Promise.reject(new Error('The chat of a task is read from its end')),

  async after(message: Id): Promise<Answer<MessagesAfter>> {
    // What comes meanwhile moves the pages on.
    const messages = new Map<Id, ServerChatMessage>();
    for (let page = 1, last = 1; page <= last; page++) {
      const { data } = await this.page(page, LARGE_PAGE);
      const rows = data?.messages?.data ?? [];
      const newer = rows.filter(({ id = 0 }) => id > Number(message));
      for (const row of newer) messages.set(row.id ?? 0, row);
      if (newer.length < rows.length) break;
      last = data?.messages?.last_page ?? 1;
    }
    return { data: { messages: [...messages.values()].reverse(), has_more: false } };
  },
});
