/** Which chat is open, and how the next visit finds it again. */
import { buildDmConversationId } from '../../core/realtime';
import { local } from '../../core/storage/local';
import { type DmConversation, type GroupConversation, isFormer } from '../data/records/conversation';
import type { ChatId, ChatState } from '../data/state/chats';
import { partnerIn } from '../data/state/contacts';

/** A channel, a conversation of two, or nothing. */
export interface Selection extends ChatId {
  /** A label until the lists have loaded. It never tells which chat is meant: two colleagues may have one name. */
  name?: string;
}

export interface Lists {
  groups: readonly GroupConversation[];
  conversations: readonly DmConversation[];
}

export const listsIn = ({ groups = [], conversations = [] }: ChatState): Lists => ({ groups, conversations });

export const isSameChat = (one: ChatId, other: ChatId): boolean =>
  one.groupId === other.groupId && one.conversationId === other.conversationId;

export const isNothing = ({ groupId, conversationId }: ChatId): boolean => !groupId && !conversationId;

const KEYS = {
  groupId: 'chat_selectedGroupId',
  channel: 'chat_selectedChannel',
  conversationId: 'chat_selectedConversationId',
  colleague: 'chat_selectedDM',
};

export function readSelection(): Selection {
  const groupId = Number(local.get(KEYS.groupId));
  if (groupId) return { groupId, name: local.get(KEYS.channel) ?? undefined };
  const conversationId = local.get(KEYS.conversationId);
  return conversationId ? { conversationId, name: local.get(KEYS.colleague) ?? undefined } : {};
}

export function keepSelection({ groupId, conversationId, name }: Selection): void {
  const kept = {
    [KEYS.groupId]: groupId,
    [KEYS.channel]: groupId && name,
    [KEYS.conversationId]: conversationId,
    [KEYS.colleague]: conversationId && name,
  };
  for (const [key, value] of Object.entries(kept)) {
    if (value) local.set(key, String(value));
    else local.remove(key);
  }
}

/** The entry of a chat in the lists. */
export function entryOf({ groupId, conversationId = '' }: ChatId, lists: Lists, me: number) {
  if (groupId) return lists.groups.find(({ id }) => id === groupId);
  const partner = partnerIn(conversationId, me);
  return lists.conversations.find(({ employeeId }) => employeeId === partner);
}

export const chatOfEntry = (entry: GroupConversation | DmConversation, me: number): Selection => ({
  ...(entry.type === 'group'
    ? { groupId: entry.id }
    : { conversationId: buildDmConversationId(me, entry.employeeId) }),
  name: entry.name,
});

/**
 * What is open once the lists are there: what was open before, unless it is gone. At the first visit it is the chat in which a
 * message `isBegun`, else the first channel, else the first colleague.
 */
export function restored(
  before: Selection,
  lists: Lists,
  me: number,
  isBegun: (entry: GroupConversation | DmConversation) => boolean,
): Selection {
  const { groups, conversations } = lists;
  if (isNothing(before)) {
    const entries = [...groups.filter((group) => !isFormer(group)), ...conversations];
    const first = entries.find(isBegun) ?? entries[0];
    return first ? chatOfEntry(first, me) : before;
  }
  const list = before.groupId ? groups : conversations;
  // An empty list says nothing of what was open.
  return list.length === 0 || entryOf(before, lists, me) ? before : {};
}

/** What is open after the employee has left a channel: the first colleague, else another channel. */
export function afterLeaving(left: number, { groups, conversations }: Lists, me: number): Selection {
  const next = conversations[0] ?? groups.find((group) => group.id !== left && !isFormer(group));
  return next ? chatOfEntry(next, me) : {};
}

/** The chat before or after the open one, round in a circle. */
export function neighbourOf(
  open: ChatId,
  entries: readonly (GroupConversation | DmConversation)[],
  me: number,
  step: 1 | -1,
): Selection | undefined {
  const chats = entries.map((entry) => chatOfEntry(entry, me));
  const index = chats.findIndex((chat) => isSameChat(chat, open));
  return index < 0 ? chats.at(step < 0 ? -1 : 0) : chats.at((index + step) % chats.length);
}
