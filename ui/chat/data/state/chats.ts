import type { DmConversation, GroupConversation } from '../records/conversation';
import type { TimelineItem } from '../records/message';
import type { ServerPerson } from '../records/server';
import type { OutboxEntry } from './outbox';

/** A chat by its channel's id, else by its conversation's, "dm_3_7". */
export interface ChatId {
  groupId?: number;
  conversationId?: string;
}

/** Under which the window keeps a chat: "group_12", "dm_dm_3_7". */
export const chatKey = ({ groupId, conversationId }: ChatId): string =>
  groupId ? `group_${groupId}` : `dm_${conversationId}`;

/** What this window knows of a chat. */
export interface Chat {
  /** The newest messages that the server has, without a gap, and the lines between them. In their order. */
  timeline: readonly TimelineItem[];
  /** The server's latest messages are here and nothing was missed since: it can be shown without a request. */
  isFresh: boolean;
  /** The server has older ones. */
  hasOlder: boolean;
  /** The messages around one far back, while they are shown in place of the latest. */
  around?: Around;
  /** Who takes part, as the server told with the latest messages. */
  members?: readonly ServerPerson[];
}

export interface Around {
  timeline: readonly TimelineItem[];
  hasOlder: boolean;
  hasNewer: boolean;
}

/** Everything that the chats of this window show. It is changed by plain functions, one for each thing that happens. */
export interface ChatState {
  /** In the server's order; the chat of the latest message moves up. Nothing until they were loaded. */
  conversations?: readonly DmConversation[];
  groups?: readonly GroupConversation[];
  chats: Readonly<Record<string, Chat>>;
  /** What the employee has sent and the server has not accepted yet. The oldest first. */
  outbox: readonly OutboxEntry[];
}

export type Change = (state: ChatState) => ChatState;

export const NO_CHATS: ChatState = { chats: {}, outbox: [] };

export const UNKNOWN_CHAT: Chat = { timeline: [], isFresh: false, hasOlder: true };

/** Changes one chat, or leaves the state as it is where `change` does. */
export function inChat(state: ChatState, id: ChatId, change: (chat: Chat) => Chat): ChatState {
  const key = chatKey(id);
  const before = state.chats[key] ?? UNKNOWN_CHAT;
  const after = change(before);
  return after === before ? state : { ...state, chats: { ...state.chats, [key]: after } };
}

/** Changes one entry of a list, or leaves the list as it is. */
export function changeAt<T>(list: readonly T[], index: number, change: (entry: T) => T): readonly T[] {
  const before = list[index];
  if (before === undefined) return list;
  const after = change(before);
  return after === before ? list : list.with(index, after);
}
