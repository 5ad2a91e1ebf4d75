/** What this device knows of the server's copy of each chat. */
import {
  type AssistantChat,
  chatScopes,
  listAssistantChats,
  loadAssistantChatMessages,
} from '../../core/chats';
import { isOwnScope } from '../../core/scope';
import { readScopedJson, writeScopedJson } from '../../core/storage';
import type { AssistantMessage } from '../../core/types';
import type { ServerAssistantMessage } from '../client';
import { hashOf } from './messages';

const SYNCED = 'rivive.gpt.synced.v1';

export interface ChatSyncRecord {
  /** Of the conversation, once it is known. */
  serverId?: number;
  /** The messages that the server may have, in their order: the answer to an upload can be lost. */
  ids: string[];
  /** By message id, what it surely has. */
  hashes: Record<string, string>;
  /** A new title that it doesn't have yet. */
  title?: string;
  /** The employee deleted the chat, and the server still has it. */
  removed?: true;
  /** Messages of other devices that it is to get back. */
  others?: ServerAssistantMessage[];
}

type Records = Record<string, ChatSyncRecord>;

export const readRecords = (scope: string): Records => readScopedJson<Records>(SYNCED, {}, scope);

export const readRecord = (chatId: string, scope: string): ChatSyncRecord | undefined =>
  readRecords(scope)[chatId];

/** Returns whether the changes were kept. */
export function changeRecords(scope: string, changes: Record<string, Partial<ChatSyncRecord>>): boolean {
  const records = readRecords(scope);
  for (const [chatId, change] of Object.entries(changes))
    records[chatId] = { ids: [], hashes: {}, ...records[chatId], ...change };
  return writeScopedJson(SYNCED, records, scope);
}

export const changeRecord = (chatId: string, scope: string, change: Partial<ChatSyncRecord>): boolean =>
  changeRecords(scope, { [chatId]: change });

export function dropRecords(
  scope: string,
  isSpare: (chatId: string, record: ChatSyncRecord) => boolean,
): void {
  const kept = Object.entries(readRecords(scope)).filter(([id, record]) => !isSpare(id, record));
  writeScopedJson(SYNCED, Object.fromEntries(kept), scope);
}

export const hashesOf = (messages: readonly AssistantMessage[]): Record<string, string> =>
  Object.fromEntries(messages.map((message) => [message.id, hashOf(message)]));

const holds = (record: ChatSyncRecord | undefined, messages: readonly AssistantMessage[]): boolean =>
  messages.every((message) => record?.hashes[message.id] === hashOf(message));

/** Whether the server has all that this device has of a chat. */
export const isUploaded = (chatId: string, scope: string): boolean =>
  holds(readRecord(chatId, scope), loadAssistantChatMessages(chatId, scope));

/** Chats of which this device has something that is nowhere else. */
export function unsentChats(scope: string): AssistantChat[] {
  const records = readRecords(scope);
  return listAssistantChats(scope).filter(
    ({ id, remote }) => !remote && !holds(records[id], loadAssistantChatMessages(id, scope)),
  );
}

/** Signing out takes these from the device, of each of the employee's companies. */
export const countUnsent = (): number =>
  chatScopes()
    .filter(isOwnScope)
    .flatMap((scope) => unsentChats(scope)).length;
