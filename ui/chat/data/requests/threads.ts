/*
 * Turns what the employee does with threads into calls of the chat client: starting one,
 * answering, reading, editing and reacting. A new reply passes through two steps: bodyOf or
 * bodyOfFiles shapes the attachments, then create or reply adds the text and posts it with the
 * options in POSTED. Lists go through a reader that makes pages of them. Nothing is kept here
 * between calls, so whoever calls holds the ids and the page reached.
 */
import type { Id } from '../../../../bridge';
import type { RequestOptions } from '../../../core/request';
import type { UploadedAttachment } from '../records/message';
import type { ServerThreadReply, ThreadInfo } from '../records/server';
import { wholeSeconds } from '../records/times';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import {
  groupThreads,
  type MessageThread,
  messageThread,
  type Page,
  pageOf,
  type SentReply,
  sentReply,
} from './forms';
import { type Answer, ONCE, type SentFile } from './messages';

type WithReply = Promise<SentReply>;

/**
 * Shared by create and reply, so that the answer to a first reply and to a later one is read in
 * the same way.
 */
const POSTED = { ...ONCE, read: sentReply };

/**
 * The types that are sent under their own name; bodyOf and bodyOfFiles send anything else as
 * "file".
 */
const TYPES = new Set(['image', 'video', 'voice', 'pdf']);
/** The server takes no more files with one reply. */
const MOST_FILES = 10;

/**
 * Returns an object to spread into a body. A file of unknown size counts as 0: sizes of 1200,
 * unknown and 300 give 1500. Where nothing is known the field is left out instead of claiming 0
 * bytes.
 */
const sizeOf = (files: readonly { fileSize?: number }[]) => {
  const file_size = files.reduce((sum, { fileSize = 0 }) => sum + fileSize, 0);
  return file_size > 0 ? { file_size } : {};
};

/**
 * The duration stands twice, in the attachment and beside it. Without a file the result is empty,
 * and the reply is text alone.
 */
function bodyOf(file: SentFile | undefined): object {
  if (!file) return {};
  // Compared with undefined, not by truth, so that a length of 0 would still be sent.
  const duration = wholeSeconds(file.durationSeconds);
  const length = duration === undefined ? {} : { duration };
  const type = TYPES.has(file.type ?? '') ? file.type : 'file';
  return {
    attachments: [{ file_url: file.fileUrl, file_name: file.fileName, type, ...length }],
    ...sizeOf([file]),
    ...length,
  };
}

/**
 * Of 12 files the first ten are attached, in the order given. Unlike in bodyOf, no duration is
 * sent.
 */
const bodyOfFiles = (files: readonly UploadedAttachment[]): object =>
  files.length === 0
    ? {}
    : {
        attachments: files.slice(0, MOST_FILES).map(({ keyPath, fileName, type }) => ({
          file_url: keyPath,
          file_name: fileName,
          type: TYPES.has(type) ? type : 'file',
        })),
        ...sizeOf(files),
      };

/**
 * Here the message is named in the body and the text is "reply_message"; reply has the thread in
 * the path and calls the text "message".
 */
const create = (message_id: Id, reply_message: string, files: object): WithReply =>
  chatClient.post(CHAT_ENDPOINTS.CREATE_THREAD, { message_id, reply_message, ...files }, POSTED);

const reply = (threadId: Id, message: string, files: object): WithReply =>
  chatClient.post(CHAT_ENDPOINTS.REPLY_TO_THREAD(threadId), { message, ...files }, POSTED);

export const threadRequests = {
  /** The first reply to a message makes its thread. */
  createThread: (parentMessageId: Id, text: string, file?: SentFile): WithReply =>
    create(parentMessageId, text, bodyOf(file)),

  createThreadWithAttachments: (
    parentMessageId: Id,
    text: string,
    files: readonly UploadedAttachment[],
  ): WithReply => create(parentMessageId, text, bodyOfFiles(files)),

  replyToThread: (threadId: Id, text: string, file?: SentFile): WithReply =>
    reply(threadId, text, bodyOf(file)),

  replyToThreadWithAttachments: (
    threadId: Id,
    text: string,
    files: readonly UploadedAttachment[],
  ): WithReply => reply(threadId, text, bodyOfFiles(files)),

  // Takes no page number, so a longer list needs a larger per_page.
  getThreads: (per_page = 15): Promise<Page<ThreadInfo>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_THREADS, {
      query: { per_page },
      notice: 'Failed to load threads',
      read: groupThreads,
    }),

  /** Those of a channel, the last active first. */
  getGroupThreads: (groupId: Id, page: number, per_page: number): Promise<Page<ThreadInfo>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_GROUP_THREADS(groupId), {
      query: { page, per_page },
      read: groupThreads,
    }),

  // Has no reader of its own, so the thread has to be taken out of the answer and may be missing.
  getThread: (threadId: Id): Promise<Answer<{ thread?: ThreadInfo }>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_THREAD(threadId), { notice: 'Failed to load thread' }),

  /** The oldest first. */
  getThreadReplies: (
    threadId: Id,
    per_page = 20,
    page = 1,
    options?: RequestOptions,
  ): Promise<Page<ServerThreadReply>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_THREAD_REPLIES(threadId), {
      query: { per_page, page },
      notice: 'Failed to load thread replies',
      read: pageOf<ServerThreadReply>('replies'),
      ...options,
    }),

  // Asks by the message, not by the thread's id. The options are spread last, so a notice or
  // reader among them replaces the one here.
  getMessageThread: (parentMessageId: Id, options?: RequestOptions): Promise<MessageThread> =>
    chatClient.get(CHAT_ENDPOINTS.GET_MESSAGE_THREAD(parentMessageId), {
      notice: 'Failed to load message thread',
      read: messageThread,
      ...options,
    }),

  markThreadAsRead: (threadId: Id): Promise<unknown> =>
    chatClient.post(CHAT_ENDPOINTS.MARK_THREAD_READ(threadId), undefined, {
      notice: 'Failed to mark thread as read',
    }),

  /** The callers tell of what fails, here and below: the server may have heard it all the same. */
  editThreadReply: (replyId: Id, message: string): Promise<unknown> =>
    chatClient.put(CHAT_ENDPOINTS.EDIT_THREAD_REPLY(replyId), { message }),

  deleteThreadReply: (replyId: Id): Promise<unknown> =>
    chatClient.delete(CHAT_ENDPOINTS.DELETE_THREAD_REPLY(replyId)),

  // A custom emoji that is null or empty is left out of the body altogether.
  addThreadReplyReaction: (replyId: Id, emoji: string, customEmoji?: string | null): Promise<unknown> =>
    chatClient.post(
      CHAT_ENDPOINTS.ADD_THREAD_REPLY_REACTION(replyId),
      { emoji, ...(customEmoji && { custom_emoji: customEmoji }) },
      { notice: 'Failed to add reaction' },
    ),

  // Only the reply is named, not the emoji; undefined holds the place of the body before the
  // options.
  removeThreadReplyReaction: (replyId: Id): Promise<unknown> =>
    chatClient.delete(CHAT_ENDPOINTS.REMOVE_THREAD_REPLY_REACTION(replyId), undefined, {
      notice: 'Failed to remove reaction',
    }),

  getThreadReplyReactions: (replyId: Id): Promise<Answer<unknown>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_THREAD_REPLY_REACTIONS(replyId), {
      notice: 'Failed to load reactions',
    }),
};
