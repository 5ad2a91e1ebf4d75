/*
 * Sends a scope's chats, memory facts and chosen settings to the server in batches, then stores a
 * mark that makes later calls return at once. The mark comes last, so an error that is thrown
 * leaves the scope unmarked and the next call tries again. Chats get their records here, and a
 * chat with a record is left to the ordinary sync from then on.
 */
import { type AssistantChat, listAssistantChats, loadAssistantChatMessages } from '../../core/chats';
import { listMemoryFactsNewestFirst, syncMemoryChanges } from '../../core/memory';
import type { WorkspaceScope } from '../../core/scope';
import { hasSavedSettings, readAssistantSettings } from '../../core/settings';
import { readScopedJson, writeScopedJson } from '../../core/storage';
import { importLocal, isMissing } from '../client';
import { toServerAssistantMessage } from './messages';
import { changeRecord, hashesOf, readRecord } from './records';
import { settingsFields } from './settings';

const IMPORTED = 'rivive.gpt.imported.v1';
const CHATS_AT_ONCE = 20;
const MOST_MESSAGES = 1000;

/**
 * The account exchange asks this too: until the mark is there, it takes the server's memory only
 * where this device has no facts.
 */
export const isImported = (scope: string): boolean => readScopedJson(IMPORTED, '', scope) !== '';

function conversationOf({ id, title, createdAt, updatedAt }: AssistantChat, scope: string) {
  // Keeps the oldest, so the recorded ids are a prefix of the chat: of 1200 messages, the later
  // sync finds no fork and sends the remaining 200.
  const messages = loadAssistantChatMessages(id, scope).slice(0, MOST_MESSAGES);
  return {
    messages,
    sent: {
      client_id: id,
      title,
      pinned: false,
      created_at: createdAt,
      updated_at: updatedAt,
      messages: messages.map(toServerAssistantMessage),
    },
  };
}

const factsOf = (scope: string) =>
  listMemoryFactsNewestFirst(scope).map((fact) => {
    const { id, category, subject, value, source, origin, createdAt, updatedAt } = fact;
    const times = { created_at: createdAt, updated_at: updatedAt };
    return { id, scope: fact.scope, category, subject, value, ...(source && { source }), origin, ...times };
  });

async function sendBatches(
  chats: readonly AssistantChat[],
  { scope, signal }: WorkspaceScope,
): Promise<void> {
  // Defaults that nobody has chosen would undo what was chosen on another device.
  const settings = hasSavedSettings(scope) && settingsFields(readAssistantSettings(scope));
  const account = { memory: factsOf(scope), ...(settings && { settings }) };
  // Runs once even without chats, so that facts alone still go out; 45 chats make batches of 20,
  // 20 and 5.
  for (let start = 0; start === 0 || start < chats.length; start += CHATS_AT_ONCE) {
    const batch = chats.slice(start, start + CHATS_AT_ONCE).map((chat) => conversationOf(chat, scope));
    // Recorded before the request: if its answer is lost, the next attempt skips these chats and
    // the ordinary sync compares them with the server.
    for (const { sent } of batch) changeRecord(sent.client_id, scope, {});
    const conversations = batch.map(({ sent }) => sent);
    await importLocal({ conversations, ...(start === 0 && account) }, signal);
    signal.throwIfAborted();
    for (const { sent, messages } of batch)
      changeRecord(sent.client_id, scope, { ids: messages.map(({ id }) => id), hashes: hashesOf(messages) });
  }
}

/**
 * Sends, once, what was kept on this device before there was a server for it. A chat of which anything was sent before goes
 * the usual way instead, which finds out what is missing; so does everything where the server takes no batches.
 */
export async function importLocalChats(workspace: WorkspaceScope): Promise<void> {
  const { scope, signal } = workspace;
  if (isImported(scope)) return;
  const chats = listAssistantChats(scope).filter(({ id, remote }) => !remote && !readRecord(id, scope));
  const facts = listMemoryFactsNewestFirst(scope);
  if (chats.length + facts.length > 0)
    await sendBatches(chats, workspace).catch((error) => {
      // Only a 404 or 405 goes on to the mark.
      if (!isMissing(error)) throw error;
      signal.throwIfAborted();
      void syncMemoryChanges(
        facts.map((fact) => ({ type: 'added', fact })),
        workspace,
      );
    });
  writeScopedJson(IMPORTED, new Date().toISOString(), scope);
}
