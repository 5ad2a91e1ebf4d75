import { type AssistantChat, listAssistantChats, replaceAssistantChatIndex } from '../../core/chats';
import { describeAssistantError } from '../../core/describe-error';
import { currentScope, type WorkspaceScope } from '../../core/scope';
import { conversationsApi, type ServerConversation, serverModeSync } from '../client';
import { sendChat } from './chats';
import { changeRecords, dropRecords, readRecords, unsentChats } from './records';
import { syncStatus } from './status';

const PAGE = 50;
const MOST_PAGES = 10;

const chatIdOf = ({ client_id, id }: ServerConversation) => client_id || String(id);

/** The newest chats on the server, and whether there are no others. */
async function readList({ signal }: WorkspaceScope) {
  // One that changes meanwhile may be on two pages.
  const read = new Map<string, ServerConversation>();
  for (let page = 1; ; page++) {
    const { items, lastPage } = await conversationsApi.list(page, PAGE, signal);
    signal.throwIfAborted();
    for (const item of items) read.set(chatIdOf(item), item);
    const isWhole = page >= lastPage || items.length === 0;
    if (isWhole || page === MOST_PAGES) return { conversations: [...read.values()], isWhole };
  }
}

async function takeList(workspace: WorkspaceScope): Promise<void> {
  const { scope } = workspace;
  const before = new Map(listAssistantChats(scope).map(({ id, updatedAt }) => [id, updatedAt]));
  const { conversations, isWhole } = await readList(workspace);
  workspace.signal.throwIfAborted();
  const records = readRecords(scope);
  const here = new Set(listAssistantChats(scope).map(({ id }) => id));
  const unsent = new Set(unsentChats(scope).map(({ id }) => id));

  // The server's list may be older than what the employee has deleted meanwhile.
  const isDeleted = (id: string) => records[id]?.removed || (before.has(id) && !here.has(id));
  const listed = conversations.filter((one) => !isDeleted(chatIdOf(one)));
  const ids = new Set(listed.map(chatIdOf));
  // Only what the server has surely had, and has no more, was deleted on another device.
  const isKept = ({ id, remote, updatedAt }: AssistantChat) =>
    unsent.has(id) ||
    records[id]?.title !== undefined ||
    (!isWhole && !ids.has(id)) ||
    (!remote && updatedAt !== before.get(id));
  replaceAssistantChatIndex(
    listed.map((one) => ({
      id: chatIdOf(one),
      title: one.title,
      preview: one.preview,
      createdAt: one.created_at ?? '',
      updatedAt: one.updated_at ?? '',
    })),
    { isKept, scope },
  );
  changeRecords(scope, Object.fromEntries(listed.map((one) => [chatIdOf(one), { serverId: one.id }])));
  const chats = new Set(listAssistantChats(scope).map(({ id }) => id));
  dropRecords(scope, (id, { removed }) => !removed && !chats.has(id));
  syncStatus.setState({ listError: null, serverCount: listed.length });

  // What the server lacks is sent behind the screen.
  const changed = Object.keys(records).filter(
    (id) => records[id]?.removed || records[id]?.title !== undefined,
  );
  for (const id of new Set([...unsent, ...changed])) void sendChat(id, workspace).catch(() => {});
}

/** Brings the list of chats up to date with the server, and returns whether that worked. */
export async function loadAssistantChatList(): Promise<boolean> {
  if (!serverModeSync()) return false;
  const workspace = currentScope();
  try {
    await takeList(workspace);
    return true;
  } catch (error) {
    if (!workspace.signal.aborted) syncStatus.setState({ listError: describeAssistantError(error) });
    return false;
  }
}
