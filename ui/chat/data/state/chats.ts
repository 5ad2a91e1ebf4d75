import type { DmConversation, GroupConversation } from '../records/conversation';
import type { TimelineItem } from '../records/message';
import type { PinnedMessage } from '../records/pin';
import type { ServerPerson, ThreadInfo } from '../records/server';
import type { OutboxEntry } from './outbox';

/** A chat by its channel's id, else by its conversation's, "dm_3_7". */
export interface ChatId {
  groupId?: number;
  conversationId?: string;
  /** The task whose chat the channel is: such a chat has requests of its own. */
  taskId?: number;
  /** The message whose thread is meant, which is kept and written to like a chat of its own. */
  threadOf?: string;
}

/** Under which the window keeps a chat: "group_12", "dm_dm_3_7", "thread_41". */
export function chatKey({ groupId, conversationId, threadOf }: ChatId): string {
  if (threadOf) return `thread_${threadOf}`;
  return groupId ? `group_${groupId}` : `dm_${conversationId}`;
}

/** The chat that is kept under a key. Of a task's chat the task stays unknown. */
export function chatOfKey(key: string): ChatId {
  const [, kind, id = ''] = /^(group|dm|thread)_(.*)$/.exec(key) ?? [];
  if (kind === 'thread') return { threadOf: id };
  return kind === 'group' ? { groupId: Number(id) } : { conversationId: id };
}

export const isThread = ({ key }: Chat): boolean => key.startsWith('thread_');

/** What the server holds beyond what is here. */
export type Rest = 'waiting' | 'loading' | 'failed' | 'none';

/** What this window knows of a chat. */
export interface Chat {
  key: string;
  /** The newest messages that the server has, without a gap, and the lines between them. In their order. */
  timeline: readonly TimelineItem[];
  /** Whether the newest messages came from the server, or only what has arrived since the window was opened. */
  latest: Rest;
  older: Rest;
  /** Something may have been missed: the next opening asks the server. */
  isStale?: boolean;
  /** The messages that may have changed at the server since they came. They are asked for again when they are seen. */
  outdated?: ReadonlySet<string>;
  /** When the newest messages came, in milliseconds. The server took them for read then. */
  loadedAt?: number;
  /** What others have written since, until the server was told that it was read. */
  unseen?: readonly string[];
  /** The messages around one far back, shown in place of the newest. */
  around?: Around;
  /** Who takes part, and what is pinned, as the server told with the newest messages. */
  members?: readonly ServerPerson[];
  pinned?: readonly PinnedMessage[];
  /** The server's record of a thread, once there is one, and how many replies were unread when it was opened. */
  thread?: ThreadInfo;
  unread?: number;
}

export interface Around {
  timeline: readonly TimelineItem[];
  older: Rest;
  newer: Rest;
}

/** Everything that the chats of this window show. It is changed by plain functions, one for each thing that happens. */
export interface ChatState {
  contacts: Rest;
  /** In the server's order; the chat of the latest message moves up. Nothing until they were loaded. */
  conversations?: readonly DmConversation[];
  groups?: readonly GroupConversation[];
  /** The channels that the employee has come to since the window was opened. */
  joined?: readonly number[];
  /** A list: changing one of hundreds copies it at every event, which for a record costs ten times as much. */
  chats: readonly Chat[];
  /** What the employee has sent and the server has not accepted yet. The oldest first. */
  outbox: readonly OutboxEntry[];
}

export type Change = (state: ChatState) => ChatState;

export const NO_CHATS: ChatState = { contacts: 'waiting', chats: [], outbox: [] };

export const UNKNOWN_CHAT: Chat = { key: '', timeline: [], latest: 'waiting', older: 'waiting' };

/** A chat by its key. One that nothing is known of is empty. */
export const chatIn = ({ chats }: ChatState, key: string): Chat =>
  chats.find((chat) => chat.key === key) ?? UNKNOWN_CHAT;

/** Changes one chat, or leaves the state as it is where `change` does. */
export function inChat(state: ChatState, id: ChatId, change: (chat: Chat) => Chat): ChatState {
  const key = chatKey(id);
  const index = state.chats.findIndex((chat) => chat.key === key);
  const before = state.chats[index] ?? UNKNOWN_CHAT;
  const after = change(before);
  if (after === before) return state;
  if (index >= 0) return { ...state, chats: state.chats.with(index, after) };
  return { ...state, chats: [...state.chats, { ...after, key }] };
}

/** Changes one entry of a list, or leaves the list as it is. */
export function changeAt<T>(list: readonly T[], index: number, change: (entry: T) => T): readonly T[] {
  const before = list[index];
  if (before === undefined) return list;
  const after = change(before);
  return after === before ? list : list.with(index, after);
}
