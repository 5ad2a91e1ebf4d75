/*
 * Builds the requests by which messages are read, sent, forwarded, changed and reacted to.
 * Conversations of two and channels share their builders: pagesOf, aroundIn and afterIn take an
 * address and give back the request for it, while send and sendToGroup post a text together with
 * what bodyOfFile or bodyOfFiles made of its files. Where a `read` from the forms is given, the
 * caller gets its result instead of the server's own form. Nothing is remembered here between
 * calls.
 */
import type { Id } from '../../../../bridge';
import { networkManager } from '../../../core/network';
import type { RequestOptions } from '../../../core/request';
import { normalizeTypography } from '../../../core/text';
import { extensionOf } from '../records/file-names';
import type { UploadedAttachment } from '../records/message';
import type { ServerChatMessage } from '../records/server';
import { wholeSeconds } from '../records/times';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import {
  type MessagesAfter,
  type MessagesAround,
  type MessagesPage,
  messageList,
  messagesAfter,
  messagesAround,
  messagesPage,
  sentMessage,
} from './forms';

/** What the chats answer; `message` is for logs. */
export interface Answer<Data> {
  status?: boolean;
  message?: string;
  data?: Data;
}

/** Where a message goes: one of the two. */
export interface ForwardTarget {
  group_id?: number;
  receiver_id?: number;
}

/** The one file of a message. */
export interface SentFile {
  fileUrl: string;
  type?: string;
  /**
   * Where it is missing or empty, the type is judged by fileUrl.
   */
  fileName?: string;
  fileSize?: number;
  durationSeconds?: number;
}

/**
 * Stands in for a page size that is left out or undefined; chatReader relies on that when its own
 * caller names no size.
 */
export const PAGE_SIZE = 20;
/** A server may refuse to start from a message that it does not know. The caller tells of that, or goes on without it. */
const UNKNOWN = [400, 404, 422];
/** The server gives no more messages that follow one. */
const MOST_AFTER = 15;
/**
 * The limit counts targets, not messages: forwardMessage still takes 20 and refuses 21.
 */
export const MAX_FORWARD_TARGETS = 20;

/** A request that makes something is never sent twice: the first may have been heard. Its sender tells of failures. */
export const ONCE = { _noRetry: true };

/**
 * The types that resolveAttachmentType takes over as they are given. Any other, such as "audio",
 * is ignored, and the extension decides.
 */
const TYPES = new Set(['image', 'video', 'voice', 'pdf', 'file']);
/**
 * The patterns are anchored, in lower case and without a dot, so "jpg" matches while ".jpg" and
 * "JPG" do not; extensionOf has to give the extension in that form.
 */
const TYPE_BY_EXTENSION: readonly [type: string, extensions: RegExp][] = [
  ['image', /^(jpg|jpeg|png|gif|webp|svg|bmp|heic|avif)$/],
  ['video', /^(mp4|mov|avi|mkv|webm|flv|wmv|3gp|m4v)$/],
  ['pdf', /^pdf$/],
];

/** The type by which the server files an attachment. */
export function resolveAttachmentType(type: string | undefined, fileUrl: string, fileName?: string): string {
  if (type && TYPES.has(type)) return type;
  const extension = extensionOf(fileName || fileUrl);
  // An extension that no row knows ends as "file": "audio" with "note.mp3" passes by the given
  // type, finds no pattern and becomes "file".
  return TYPE_BY_EXTENSION.find(([, extensions]) => extensions.test(extension))?.[0] ?? 'file';
}

/**
 * A size that is missing, zero or negative leaves the field out, so an unknown size is never sent
 * as 0.
 */
const sizeOf = (bytes: number | undefined) => (bytes && bytes > 0 ? { file_size: bytes } : {});

/**
 * Gives the part of the body that describes the file. Without a file it is empty, and spreading it
 * into the body leaves a plain text message.
 */
export function bodyOfFile(file: SentFile | undefined): object {
  if (!file) return {};
  const { fileUrl, fileName, fileSize, durationSeconds } = file;
  const type = resolveAttachmentType(file.type, fileUrl, fileName);
  // Only a voice message carries a duration; one given for a video is dropped.
  const duration = type === 'voice' ? wholeSeconds(durationSeconds) : undefined;
  // An empty name is left out, but a duration is compared with undefined, so that 0 seconds would
  // still be sent.
  const sent = {
    type,
    file_url: fileUrl,
    ...(fileName && { file_name: fileName }),
    ...(duration !== undefined && { duration }),
  };
  // The file is described twice, in the fields of the message and as the single entry of
  // `attachments`; the size stands only beside them, not in the entry.
  return { ...sent, attachments: [sent], ...sizeOf(fileSize) };
}

/**
 * The message has one size for all its files, and a file without a size counts as 0: sizes of 100,
 * none and 50 give 150. If none is known the sum is 0, and sizeOf leaves the field out.
 */
export const bodyOfFiles = (files: readonly UploadedAttachment[]): object => ({
  type: 'attachment',
  attachments: files.map(({ keyPath, fileName, type }) => ({
    file_url: keyPath,
    file_name: fileName,
    type: resolveAttachmentType(type, keyPath, fileName),
  })),
  ...sizeOf(files.reduce((sum, { fileSize = 0 }) => sum + fileSize, 0)),
});

/** Without a record the server has the message as well: it comes by the events, or with those that are new. */
export type Sent = Promise<ServerChatMessage | undefined>;

/**
 * Shared by everything that posts a new message: it is not repeated, and sentMessage picks the
 * record out of the answer or gives undefined.
 */
const POSTED = { ...ONCE, read: sentMessage };

const send = (receiver: Id, text: string, files: object): Sent =>
  chatClient.post(
    CHAT_ENDPOINTS.SEND_MESSAGE,
    { receiver_id: receiver, message: normalizeTypography(text), ...files },
    POSTED,
  );

/**
 * Unlike the optional fields of a file, reply_to is part of the body even when it is null, as for
 * a message that answers no other.
 */
const sendToGroup = (group: Id, text: string, files: object, reply_to: Id | null): Sent =>
  chatClient.post(
    CHAT_ENDPOINTS.SEND_GROUP_MESSAGE,
    { group_id: group, message: normalizeTypography(text), reply_to, ...files },
    POSTED,
  );

/** A channel and a conversation of two are read by the same requests, each at its own address. */
type AddressOf = (chat: Id) => string;

/**
 * The options are spread last, here and in the two builders below, so a caller can replace the
 * notice or any other setting; a `query` among them would replace the whole query, not add to it.
 */
const pagesOf =
  (addressOf: AddressOf, notice: string) =>
  (chat: Id, page = 1, per_page = PAGE_SIZE, options?: RequestOptions): Promise<MessagesPage> =>
    chatClient.get(addressOf(chat), {
      query: { page, per_page },
      notice,
      read: messagesPage,
      ...options,
    });

/**
 * Uses the same address as the pages; the query alone tells the server that the messages around
 * one are wanted.
 */
const aroundIn =
  (addressOf: AddressOf) =>
  (chat: Id, messageId: Id, options?: RequestOptions): Promise<MessagesAround> =>
    chatClient.get(addressOf(chat), {
      query: { around_message_id: messageId },
      notice: 'Failed to jump to message',
      _silentStatuses: UNKNOWN,
      read: messagesAround,
      ...options,
    });

/**
 * The limit comes before the options, so a caller who has only options passes undefined for it and
 * gets MOST_AFTER.
 */
const afterIn =
  (addressOf: AddressOf) =>
  (chat: Id, afterId: Id, limit = MOST_AFTER, options?: RequestOptions): Promise<MessagesAfter> =>
    chatClient.get(addressOf(chat), {
      query: { after_id: afterId, limit },
      notice: 'Failed to load newer messages',
      _silentStatuses: UNKNOWN,
      read: messagesAfter,
      ...options,
    });

export const messageRequests = {
  sendMessage: (receiver: Id, text: string, file?: SentFile): Sent => send(receiver, text, bodyOfFile(file)),

  sendGroupMessage: (group: Id, text: string, file?: SentFile, replyTo: Id | null = null): Sent =>
    sendToGroup(group, text, bodyOfFile(file), replyTo),

  sendMessageWithAttachments: (receiver: Id, text: string, files: readonly UploadedAttachment[]): Sent =>
    send(receiver, text, bodyOfFiles(files)),

  sendGroupMessageWithAttachments: (
    group: Id,
    text: string,
    files: readonly UploadedAttachment[],
    replyTo: Id | null = null,
  ): Sent => sendToGroup(group, text, bodyOfFiles(files), replyTo),

  // The checks run before anything is sent, and since the method is async, each refusal reaches
  // the caller as a rejected promise, not as a throw at the call.
  async forwardMessage(messageId: Id, targets: readonly ForwardTarget[], caption?: string) {
    if (!targets.length) throw new Error('Select at least one chat to forward to.');
    if (targets.length > MAX_FORWARD_TARGETS)
      throw new Error(`You can forward to at most ${MAX_FORWARD_TARGETS} chats at once.`);
    if (!networkManager.isOnline)
      throw new Error("You're offline. Connect to the internet to forward messages.");
    // The caption is trimmed before it is tested, so one of blanks alone becomes empty and is left
    // out of the body.
    const text = normalizeTypography(caption).trim();
    const body = { message_id: messageId, targets, ...(text && { caption: text }) };
    return chatClient.post<Answer<{ forwarded_count?: number; messages?: ServerChatMessage[] }>>(
      CHAT_ENDPOINTS.FORWARD_MESSAGE,
      body,
      ONCE,
    );
  },

  getMessages: pagesOf(CHAT_ENDPOINTS.GET_MESSAGES, 'Failed to load messages'),
  getGroupMessages: pagesOf(CHAT_ENDPOINTS.GET_GROUP_MESSAGES, 'Failed to load channel messages'),

  getMessagesAroundId: aroundIn(CHAT_ENDPOINTS.GET_MESSAGES),
  getGroupMessagesAroundId: aroundIn(CHAT_ENDPOINTS.GET_GROUP_MESSAGES),

  getMessagesAfterId: afterIn(CHAT_ENDPOINTS.GET_MESSAGES),
  getGroupMessagesAfterId: afterIn(CHAT_ENDPOINTS.GET_GROUP_MESSAGES),

  /** The days are UTC times, "YYYY-MM-DD HH:MM:SS". */
  getMessagesBetweenDates: (
    query: ForwardTarget & { start_date: string; end_date: string },
    options?: RequestOptions,
  ): Promise<ServerChatMessage[]> =>
    chatClient.get(CHAT_ENDPOINTS.SEARCH_MESSAGES_BY_DATE, {
      query: { ...query },
      notice: 'Failed to load messages by date',
      read: messageList,
      ...options,
    }),

  /** The callers tell of what fails, here and below: the server may have heard it all the same. */
  editMessage: (messageId: Id, text: string, replyId?: Id): Promise<unknown> =>
    chatClient.post(CHAT_ENDPOINTS.EDIT_MESSAGE(messageId, replyId), { message: text }),

  deleteMessage: (messageId: Id, replyId?: Id): Promise<unknown> =>
    chatClient.get(CHAT_ENDPOINTS.DELETE_MESSAGE(messageId, replyId)),

  // With a replyId the address is made for that reply within the message's thread. An empty or
  // null customEmoji adds no field.
  addReaction: (messageId: Id, emoji: string, replyId?: Id | null, customEmoji?: string | null) =>
    chatClient.post<unknown>(
      CHAT_ENDPOINTS.ADD_REACTION(messageId, replyId),
      { emoji, ...(customEmoji && { custom_emoji: customEmoji }) },
      { notice: 'Failed to add reaction' },
    ),

  // The emoji goes out both in the body and in the query, so it still arrives where the body of a
  // DELETE is dropped on the way.
  removeReaction: (messageId: Id, emoji: string, replyId?: Id | null): Promise<unknown> =>
    chatClient.delete(
      CHAT_ENDPOINTS.REMOVE_REACTION(messageId, replyId),
      { emoji },
      { query: { emoji }, notice: 'Failed to remove reaction' },
    ),
};
