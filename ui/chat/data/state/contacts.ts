/** The lists of conversations and channels: their order and what is unread. */
import {
  type CountedMessage,
  type DmConversation,
  type GroupConversation,
  isFormer,
  isTaskChatGroup,
} from '../records/conversation';
import { instantOf } from '../records/times';
import type { Change, ChatId, ChatState } from './chats';

type Entry = DmConversation | GroupConversation;

/** So many later messages of a chat are remembered: what is told twice is told within moments. */
const REMEMBERED = 20;

const momentOf = (entry: Entry): number => instantOf(entry.lastMessageTime) || 0;

/** The partner of a conversation, "dm_3_7". With oneself it is oneself. */
export function partnerIn(conversationId: string, me: number): number | undefined {
  const [, one, other] = /^dm_(\d+)_(\d+)$/.exec(conversationId) ?? [];
  return one && other ? Number(Number(one) === me ? other : one) : undefined;
}

/** Changes one entry of a list. The chat of the latest message moves up, past those that were quiet for longer. */
function changed<E extends Entry>(
  list: readonly E[] | undefined,
  isMeant: (entry: E) => boolean,
  change: (entry: E) => Partial<Entry> | undefined,
): readonly E[] | undefined {
  const index = list?.findIndex(isMeant) ?? -1;
  const entry = list?.[index];
  const fields = entry && change(entry);
  if (!list || !fields) return list;
  const next = { ...entry, ...fields } as E;
  const moment = momentOf(next);
  const place = moment > momentOf(entry) ? list.findIndex((other) => momentOf(other) <= moment) : index;
  if (place >= index) return list.with(index, next);
  const moved = [...list];
  moved.copyWithin(place + 1, place, index);
  moved[place] = next;
  return moved;
}

/** Changes the entry of a chat by what `change` returns. */
export function inEntry(
  state: ChatState,
  { groupId, conversationId = '' }: ChatId,
  me: number,
  change: (entry: Entry) => Partial<Entry> | undefined,
): ChatState {
  if (groupId) {
    const groups = changed(state.groups, ({ id }) => id === groupId, change);
    return groups === state.groups ? state : { ...state, groups };
  }
  const partner = partnerIn(conversationId, me);
  const conversations = changed(state.conversations, ({ employeeId }) => employeeId === partner, change);
  return conversations === state.conversations ? state : { ...state, conversations };
}

export function unreadIn(state: ChatState, { groupId, conversationId = '' }: ChatId, me: number): number {
  const partner = partnerIn(conversationId, me);
  const entry = groupId
    ? state.groups?.find(({ id }) => id === groupId)
    : state.conversations?.find(({ employeeId }) => employeeId === partner);
  return entry?.unreadCount ?? 0;
}

export interface Notice {
  chat: ChatId;
  me: number;
  messageId: string;
  /** One line of the message. */
  preview: string;
  time: string;
  /** Somebody else wrote it, and the employee is not looking at it. */
  isUnread: boolean;
  /** What the colleague is called now, and looks like. */
  name?: string;
  avatar?: string | null;
}

/** By the server's times, and within a second by the numbers. What has no time or no number has just come. */
const isLater = (one: CountedMessage, other: CountedMessage): boolean => {
  const apart = (one.moment || Number.POSITIVE_INFINITY) - (other.moment || 0);
  return apart > 0 || (apart === 0 && !(Number(one.id) < Number(other.id)));
};

/** The list hears of a message. However often it is told of one, it counts once. */
export const messageNoticed =
  ({ chat, me, messageId: id, preview, time, isUnread, name, avatar }: Notice): Change =>
  (state) =>
    inEntry(state, chat, me, (entry) => {
      const counted = entry.counted ?? [];
      const now = { id, moment: instantOf(time) };
      const isKnown =
        counted.some((one) => one.id === id) ||
        now.moment < (instantOf(entry.countedUntil) || 0) ||
        (time === entry.countedUntil && preview === entry.countedText);
      if (isKnown) return undefined;
      return {
        ...(name && { name }),
        ...(avatar && { avatar }),
        counted: [...counted.slice(1 - REMEMBERED), now],
        // The time that the entry shows may be this computer's.
        ...(counted.every((one) => isLater(now, one)) && { lastMessageTime: time }),
        ...(isUnread && { unreadCount: (entry.unreadCount ?? 0) + 1 }),
      };
    });

/** The employee has read a chat. */
export const chatRead =
  (chat: ChatId, me: number): Change =>
  (state) =>
    inEntry(state, chat, me, ({ unreadCount }) => (unreadCount ? { unreadCount: undefined } : undefined));

/** The employee keeps a chat for later. */
export const chatUnread =
  (chat: ChatId, me: number): Change =>
  (state) =>
    inEntry(state, chat, me, ({ unreadCount }) => (unreadCount ? undefined : { unreadCount: 1 }));

/** What the list says to be unread: nothing in chats that are muted or over. Those of tasks are counted there. */
export function unreadTotal({ conversations = [], groups = [] }: ChatState): number {
  const channels = groups.filter((group) => !isTaskChatGroup(group) && !isFormer(group));
  return [...conversations, ...channels].reduce(
    (sum, { unreadCount = 0, isMuted }) => sum + (isMuted ? 0 : unreadCount),
    0,
  );
}
