/** The employee's chats with the assistant, as this device keeps them. */
import { local } from '../../core/storage/local';
import { assistantScope } from './scope';
import { newId, readScopedJson, scopesOf, writeScopedJson } from './storage';
import type { AssistantMessage } from './types';
import { cut, oneLine } from './words';

const CHATS = 'rivive.gpt.chats.v1';
const MESSAGES = 'rivive.gpt.chat.v1';
/** The one chat of an earlier version. */
const LEGACY_CHAT = 'rivive.gpt.conversation';
export const MAX_ASSISTANT_CHATS = 100;
/** Half of what the device has room for: there everything else is kept as well that is written and not sent. */
const MOST_CHARACTERS = 2_500_000;
const TITLE_LENGTH = 48;
const PREVIEW_LENGTH = 120;

export interface AssistantChat {
  id: string;
  title: string;
  /** The employee has chosen the title. */
  isNamed?: true;
  preview: string;
  createdAt: string;
  updatedAt: string;
  /** Its messages are on the server only. */
  remote?: true;
}

/** Keeps a copy of the chats elsewhere. Each operation returns at once. */
export interface AssistantChatMirror {
  /** `isHere` is false where this device has no room for the messages. */
  save(chatId: string, messages: readonly AssistantMessage[], isHere: boolean): void;
  rename(chatId: string, title: string): void;
  remove(chatId: string): void;
  /** Whether all that this device has of the chat is there as well. */
  holds(chatId: string, scope: string): boolean;
}

let chatMirror: AssistantChatMirror | undefined;
export const setAssistantChatMirror = (mirror: AssistantChatMirror | undefined): void => {
  chatMirror = mirror;
};
/** Where the employee is no more, nothing can be sent: it is found unsent when they are back. */
const mirrorOf = (scope: string) => (scope === assistantScope() ? chatMirror : undefined);

export const newChatId = (): string => newId(36);

export function chatTitleFrom(text: string): string {
  const line = oneLine(text);
  return line.length > TITLE_LENGTH ? `${cut(line, TITLE_LENGTH - 1)}…` : line || 'New chat';
}

export const chatPreviewOf = (messages: readonly AssistantMessage[]): string =>
  cut(oneLine(messages.findLast(({ content }) => oneLine(content))?.content), PREVIEW_LENGTH);

function readIndex(scope: string): AssistantChat[] {
  const chats = readScopedJson<AssistantChat[]>(CHATS, [], scope);
  return Array.isArray(chats) ? chats : [];
}

const newestFirst = (chats: readonly AssistantChat[]): AssistantChat[] =>
  chats.toSorted((a, b) => b.updatedAt.localeCompare(a.updatedAt));

const messagesKey = (chatId: string, scope: string) => `${MESSAGES}:${scope}:${chatId}`;

export function loadAssistantChatMessages(chatId: string, scope = assistantScope()): AssistantMessage[] {
  const messages = local.getJson<AssistantMessage[]>(messagesKey(chatId, scope));
  return Array.isArray(messages) ? messages : [];
}

/** Calls back with each chat that another window has changed. */
export function onChatStored(changed: (chatId: string) => void): void {
  window.addEventListener('storage', ({ key, storageArea }) => {
    const prefix = messagesKey('', assistantScope());
    if (storageArea === localStorage && key?.startsWith(prefix)) changed(key.slice(prefix.length));
  });
}

/** Makes room: the oldest chats go from this device, but none that is nowhere else, and not the one in use. */
function evict(chats: AssistantChat[], inUse: string, scope: string): AssistantChat[] {
  let characters = 0;
  const spare = newestFirst(chats.filter(({ remote }) => !remote)).filter(({ id }, index) => {
    characters += local.get(messagesKey(id, scope))?.length ?? 0;
    const isTooMuch = index >= MAX_ASSISTANT_CHATS || characters > MOST_CHARACTERS;
    return isTooMuch && id !== inUse && (!chatMirror || chatMirror.holds(id, scope));
  });
  for (const { id } of spare) local.remove(messagesKey(id, scope));
  return chats.flatMap((chat) => {
    if (!spare.includes(chat)) return chat;
    return chatMirror ? { ...chat, remote: true as const } : [];
  });
}

/** Returns whether the messages were kept. */
export function saveAssistantChat(
  chatId: string,
  messages: readonly AssistantMessage[],
  { mirror = true, scope = assistantScope() } = {},
): boolean {
  if (messages.length === 0) return false;
  const keep = () => local.setJson(messagesKey(chatId, scope), messages);
  const makeRoom = () => writeScopedJson(CHATS, evict(readIndex(scope), chatId, scope), scope);
  const isHere = keep() || (makeRoom() && keep());
  if (mirror) mirrorOf(scope)?.save(chatId, messages, isHere);
  if (!isHere) return false;
  const now = new Date().toISOString();
  const chats = readIndex(scope);
  const { remote: _, ...before } = chats.find(({ id }) => id === chatId) ?? {
    id: chatId,
    updatedAt: now,
    title: chatTitleFrom(messages.find(({ role }) => role === 'user')?.content ?? ''),
    createdAt: now,
  };
  // What was only read from the server is no newer for it.
  const updatedAt = mirror ? now : before.updatedAt;
  const chat = { ...before, preview: chatPreviewOf(messages), updatedAt };
  const others = chats.filter(({ id }) => id !== chatId);
  writeScopedJson(CHATS, evict([...others, chat], chatId, scope), scope);
  return true;
}

function migrateLegacyChat(scope: string): void {
  if (local.get(LEGACY_CHAT) === null) return;
  const messages = local.getJson<{ messages?: AssistantMessage[] }>(LEGACY_CHAT)?.messages;
  const hasMessages = Array.isArray(messages) && messages.length > 0;
  // It goes only once it is kept anew.
  if (!hasMessages || saveAssistantChat(newChatId(), messages, { scope })) local.remove(LEGACY_CHAT);
}

/** The newest first. */
export function listAssistantChats(scope = assistantScope()): AssistantChat[] {
  migrateLegacyChat(scope);
  return newestFirst(readIndex(scope));
}

export function renameAssistantChat(chatId: string, title: string, isNamed?: true): void {
  const scope = assistantScope();
  const chats = readIndex(scope);
  const name = title.trim();
  if (!name || !chats.some(({ id }) => id === chatId)) return;
  writeScopedJson(
    CHATS,
    chats.map((chat) => (chat.id === chatId ? { ...chat, title: name, isNamed } : chat)),
    scope,
  );
  mirrorOf(scope)?.rename(chatId, name);
}

export function deleteAssistantChat(chatId: string, scope = assistantScope()): void {
  mirrorOf(scope)?.remove(chatId);
  writeScopedJson(
    CHATS,
    readIndex(scope).filter(({ id }) => id !== chatId),
    scope,
  );
  local.remove(messagesKey(chatId, scope));
}

/** Of every company in which the employee has had a chat on this device. */
export const chatScopes = (): string[] => scopesOf(CHATS);

/** A chat as the server lists it. */
export type ListedChat = Pick<AssistantChat, 'id' | 'createdAt' | 'updatedAt'> &
  Partial<Pick<AssistantChat, 'title' | 'preview'>>;

/**
 * Takes over the server's list. What it lacks goes from this device, unless `isKept`: these chats stay as they are here,
 * in the list or not.
 */
export function replaceAssistantChatIndex(
  list: readonly ListedChat[],
  {
    isKept = () => false,
    scope = assistantScope(),
  }: { isKept?(chat: AssistantChat): boolean; scope?: string } = {},
): void {
  const before = readIndex(scope);
  const kept = before.filter(isKept);
  const listed = list.filter(({ id }) => !kept.some((chat) => chat.id === id));
  for (const { id } of before)
    if (![...kept, ...listed].some((chat) => chat.id === id)) local.remove(messagesKey(id, scope));
  const taken = listed.map(({ id, title, preview = '', createdAt, updatedAt }): AssistantChat => {
    const here = before.find((chat) => chat.id === id);
    const known = title || here?.title || 'New chat';
    const isNamed = here?.isNamed && here.title === known;
    const isHere = local.get(messagesKey(id, scope)) !== null;
    const marks = { ...(isNamed && { isNamed }), ...(!isHere && { remote: true as const }) };
    return { id, title: known, preview, createdAt, updatedAt, ...marks };
  });
  writeScopedJson(CHATS, [...taken, ...kept], scope);
}
