/**
 * Keeps a copy of each chat on the server. Any request may fail, and any answer may be lost: what is recorded of the copy
 * is such that the next attempt finds out what is missing, and no message is lost on either side.
 */
import { retryDelayMs, sleep } from '../../../core/request';
import {
  type AssistantChatMirror,
  chatTitleFrom,
  listAssistantChats,
  loadAssistantChatMessages,
  saveAssistantChat,
  setAssistantChatMirror,
} from '../../core/chats';
import { currentScope, type WorkspaceScope } from '../../core/scope';
import type { AssistantMessage } from '../../core/types';
import {
  AiApiError,
  conversationsApi,
  isRefusal,
  type ServerAssistantMessage,
  serverModeSync,
} from '../client';
import {
  assistantMessageHash,
  fromServerAssistantMessage,
  hashOf,
  localIdOf,
  toServerAssistantMessage,
} from './messages';
import { queued } from './queue';
import { changeRecord, dropRecords, hashesOf, isUploaded, readRecord } from './records';

const BATCH = 10;
const PAGE = 50;
const MOST_PAGES = 20;
const MOST_ATTEMPTS = 3;

export const queueChatSync = <Result>(
  chatId: string,
  { scope, signal }: WorkspaceScope,
  job: () => Promise<Result>,
) =>
  queued(`${scope}:${chatId}`, () => {
    signal.throwIfAborted();
    return job();
  });

const isGone = (error: unknown) => error instanceof AiApiError && error.status === 404;

/** Deletes the server's conversation, which may be gone already. */
async function removeConversation(chatId: string, { signal }: WorkspaceScope): Promise<void> {
  await conversationsApi.remove(chatId, signal).catch((error) => {
    if (!isGone(error)) throw error;
  });
}

async function ensureServerConversation(
  chatId: string,
  title: string,
  workspace: WorkspaceScope,
): Promise<number> {
  const known = readRecord(chatId, workspace.scope)?.serverId;
  if (known !== undefined) return known;
  const { id } = await conversationsApi.create(chatId, title, workspace.signal);
  workspace.signal.throwIfAborted();
  changeRecord(chatId, workspace.scope, { serverId: id });
  return id;
}

interface ReadLimit {
  /** The message after which they begin. */
  after?: string;
  pages?: number;
}

/** The newest messages of the server's copy, and whether there are older ones. */
async function readMessages(
  chatId: string,
  { signal }: WorkspaceScope,
  { after, pages = Number.POSITIVE_INFINITY }: ReadLimit,
) {
  let read: ServerAssistantMessage[] = [];
  for (let count = 1; ; count++) {
    const before = read[0] && (read[0].client_id || String(read[0].id));
    const { messages, hasMore } = await conversationsApi.messages(chatId, before, PAGE, signal);
    signal.throwIfAborted();
    read = [...messages, ...read];
    const start = read.findIndex((message) => localIdOf(message) === after) + 1;
    if (start > 0) return { messages: read.slice(start), hasMore: false };
    if (!hasMore || messages.length === 0 || count === pages) return { messages: read, hasMore };
  }
}

/** Takes back what the employee has edited away, but nothing that another device has added since. */
async function cutBack(
  chatId: string,
  title: string,
  common: number,
  workspace: WorkspaceScope,
): Promise<void> {
  const { scope, signal } = workspace;
  const { ids, hashes, others = [] } = readRecord(chatId, scope) ?? { ids: [], hashes: {} };
  const last = ids.slice(0, common).findLastIndex((id) => hashes[id]);
  const kept = ids.slice(0, last + 1);
  const end = kept.at(-1);
  const { messages } = await readMessages(chatId, workspace, { after: end });
  signal.throwIfAborted();
  const strange = messages
    .filter((message) => !ids.includes(localIdOf(message)))
    .map(({ id, ...message }) => ({ ...message, client_id: localIdOf({ id, ...message }) }));
  if (strange.length > 0 && !changeRecord(chatId, scope, { others: [...others, ...strange] }))
    throw new Error('There is no room to keep the messages of other devices.');
  if (end) await conversationsApi.deleteAfter(chatId, end, signal);
  else {
    await removeConversation(chatId, workspace);
    signal.throwIfAborted();
    changeRecord(chatId, scope, { serverId: undefined });
    await ensureServerConversation(chatId, title, workspace);
  }
  signal.throwIfAborted();
  changeRecord(chatId, scope, {
    ids: kept,
    hashes: Object.fromEntries(kept.flatMap((id) => (hashes[id] ? [[id, hashes[id]]] : []))),
  });
}

async function upload(
  chatId: string,
  messages: readonly AssistantMessage[],
  workspace: WorkspaceScope,
): Promise<void> {
  const { scope, signal } = workspace;
  const title =
    listAssistantChats(scope).find(({ id }) => id === chatId)?.title ??
    chatTitleFrom(messages.find(({ role }) => role === 'user')?.content ?? '');
  await ensureServerConversation(chatId, title, workspace);
  signal.throwIfAborted();
  const ids = messages.map(({ id }) => id);
  const sentBefore = readRecord(chatId, scope)?.ids ?? [];
  const fork = sentBefore.findIndex((id, index) => id !== ids[index]);
  if (fork >= 0) await cutBack(chatId, title, fork, workspace);
  signal.throwIfAborted();

  const { hashes = {}, others = [] } = readRecord(chatId, scope) ?? {};
  const changed = messages
    .filter((message) => hashes[message.id] !== hashOf(message))
    .map(toServerAssistantMessage);
  const unsent = [...others, ...changed];
  changeRecord(chatId, scope, { ids });
  for (let start = 0; start < unsent.length; start += BATCH) {
    const batch = unsent.slice(start, start + BATCH);
    await conversationsApi.saveMessages(chatId, batch, signal);
    signal.throwIfAborted();
    for (const message of batch)
      if (ids.includes(localIdOf(message))) hashes[localIdOf(message)] = assistantMessageHash(message);
    changeRecord(chatId, scope, { hashes });
  }
  if (others.length > 0) changeRecord(chatId, scope, { others: undefined });
}

/** Brings the server's copy up to date. */
export async function syncAssistantChat(
  chatId: string,
  messages: readonly AssistantMessage[],
  workspace: WorkspaceScope,
): Promise<void> {
  try {
    await upload(chatId, messages, workspace);
  } catch (error) {
    if (!isGone(error)) throw error;
    workspace.signal.throwIfAborted();
    // Another device has deleted the chat, which went on here.
    changeRecord(chatId, workspace.scope, { serverId: undefined, ids: [], hashes: {} });
    await upload(chatId, messages, workspace);
  }
}

async function sendTitle(chatId: string, workspace: WorkspaceScope): Promise<void> {
  const title = readRecord(chatId, workspace.scope)?.title;
  if (title === undefined) return;
  await ensureServerConversation(chatId, title, workspace);
  await conversationsApi.rename(chatId, title, workspace.signal).catch((error) => {
    // Another device has deleted it.
    if (!isGone(error)) throw error;
  });
  workspace.signal.throwIfAborted();
  if (readRecord(chatId, workspace.scope)?.title === title)
    changeRecord(chatId, workspace.scope, { title: undefined });
}

/** Sends whatever the server lacks of a chat: its messages, its title or its end. */
export function sendChat(chatId: string, workspace = currentScope()): Promise<void> {
  return queueChatSync(chatId, workspace, async () => {
    if (readRecord(chatId, workspace.scope)?.removed) {
      await removeConversation(chatId, workspace);
      workspace.signal.throwIfAborted();
      // Unless the employee went on with it meanwhile.
      dropRecords(workspace.scope, (id, { removed }) => id === chatId && removed === true);
      return;
    }
    const messages = loadAssistantChatMessages(chatId, workspace.scope);
    if (!isUploaded(chatId, workspace.scope)) await syncAssistantChat(chatId, messages, workspace);
    workspace.signal.throwIfAborted();
    await sendTitle(chatId, workspace);
  });
}

const MOST_RETRIES = 7;
/** For each chat. What is sent after it sends all that is missing: the one before is not tried again. */
const lastSent = new Map<string, symbol>();

/**
 * Nobody waits for it. What fails is tried again for some minutes, since the employee may go on at another device, and then
 * whenever the chats are listed.
 */
async function sendSoon(chatId: string): Promise<void> {
  if (!serverModeSync()) return;
  const workspace = currentScope();
  const mine = Symbol(chatId);
  lastSent.set(chatId, mine);
  for (let retries = 0; retries <= MOST_RETRIES; retries++) {
    try {
      return await sendChat(chatId, workspace);
    } catch (error) {
      if (isRefusal(error)) return;
      await sleep(retryDelayMs(retries));
      if (workspace.signal.aborted || lastSent.get(chatId) !== mine) return;
    }
  }
}

const mirror: AssistantChatMirror = {
  save(chatId, messages, isHere) {
    const workspace = currentScope();
    // The employee goes on with a chat that they had deleted.
    if (readRecord(chatId, workspace.scope)?.removed)
      changeRecord(chatId, workspace.scope, { removed: undefined });
    if (isHere) void sendSoon(chatId);
    else if (serverModeSync())
      void queueChatSync(chatId, workspace, () => syncAssistantChat(chatId, messages, workspace)).catch(
        () => {},
      );
  },
  rename(chatId, title) {
    const { scope } = currentScope();
    // Without a copy the title goes with the first messages.
    if (serverModeSync() || readRecord(chatId, scope)) changeRecord(chatId, scope, { title });
    void sendSoon(chatId);
  },
  remove(chatId) {
    changeRecord(chatId, currentScope().scope, { removed: true });
    void sendSoon(chatId);
  },
  holds: isUploaded,
};
setAssistantChatMirror(mirror);

/** Keeps what the server has of a chat. Only this device knows what tools were given and said: that stays. */
function takeOver(chatId: string, read: readonly ServerAssistantMessage[], hasMore: boolean, scope: string) {
  const here = loadAssistantChatMessages(chatId, scope);
  const loaded = read.map(fromServerAssistantMessage).map((message) => {
    const own = here.find(({ id }) => id === message.id);
    return own && hashOf(own) === hashOf(message) ? own : message;
  });
  const start = hasMore ? here.findIndex(({ id }) => id === loaded[0]?.id) : 0;
  const older = here.slice(0, Math.max(0, start));
  const messages = [...older, ...loaded];
  // Deleted while it was loading.
  if (readRecord(chatId, scope)?.removed) return messages;
  saveAssistantChat(chatId, messages, { mirror: false, scope });
  changeRecord(chatId, scope, { ids: messages.map(({ id }) => id), hashes: hashesOf(messages) });
  return messages;
}

/**
 * Loads a chat from the server, once that has all that was written here. Until it has answered, the employee can't write in
 * the chat: they don't see yet what they would answer to. Failures reach the caller.
 */
export async function loadAssistantChat(chatId: string): Promise<AssistantMessage[]> {
  const workspace = currentScope();
  const { scope } = workspace;
  const here = () => loadAssistantChatMessages(chatId, scope);
  return queueChatSync(chatId, workspace, async () => {
    for (let attempt = 0; attempt < MOST_ATTEMPTS; attempt++) {
      if (!isUploaded(chatId, scope)) await syncAssistantChat(chatId, here(), workspace);
      const { messages, hasMore } = await readMessages(chatId, workspace, { pages: MOST_PAGES });
      workspace.signal.throwIfAborted();
      // A chat is never emptied on purpose.
      if (messages.length === 0) changeRecord(chatId, scope, { ids: [], hashes: {} });
      // What was written meanwhile goes there first.
      if (isUploaded(chatId, scope))
        return messages.length > 0 ? takeOver(chatId, messages, hasMore, scope) : [];
    }
    return here();
  });
}
