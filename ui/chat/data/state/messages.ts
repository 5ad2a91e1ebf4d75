/** What happens to the messages of a chat. */
import type { Id } from '../../../../bridge';
import { type ChatMessage, isSystemMessage, type TimelineItem } from '../records/message';
import { isSameId } from '../records/sender';
import { DELETED_TEXT } from '../records/transform-message';
import { type Change, type ChatId, type ChatState, chatIn, chatKey, inChat, isThread } from './chats';
import { claimed } from './outbox';
import { hasMessage, inMessage, insert, inTimelines, numberOf, takingOver, withLine } from './timeline';

const isOf = (item: TimelineItem, employeeId: Id): item is ChatMessage =>
  !isSystemMessage(item) && isSameId(employeeId, item.sender_id);

/** Who wrote a message, in whichever chat it stands. */
export function senderOf({ chats }: ChatState, messageId: string): Id | undefined {
  for (const chat of chats) {
    const item = isThread(chat) ? undefined : chat.timeline.find(({ id }) => id === messageId);
    if (item && !isSystemMessage(item)) return item.sender_id;
  }
  return undefined;
}

const readRow = (row: ChatMessage): ChatMessage => (row.status === 'read' ? row : { ...row, status: 'read' });

/** The partner of a conversation has read what was written to them up to a message. */
export const ownRead =
  (me: Id, upTo = Number.POSITIVE_INFINITY) =>
  (timeline: readonly TimelineItem[]): readonly TimelineItem[] => {
    const isNews = (item: TimelineItem) =>
      isOf(item, me) && item.status !== 'read' && numberOf(item.id) <= upTo;
    return timeline.some(isNews)
      ? timeline.map((item) => (isNews(item) ? readRow(item as ChatMessage) : item))
      : timeline;
  };

export interface Arrival {
  chat: ChatId;
  message: ChatMessage;
  me: Id;
}

/** A message has arrived: in the open chat or another one, from anybody, for the first or the third time. */
export const messageArrived =
  ({ chat: id, message, me }: Arrival): Change =>
  (state) => {
    if (hasMessage(chatIn(state, chatKey(id)).timeline, message.id)) return state;
    const isOwn = isSameId(me, message.sender_id);
    const [outbox, entry] = isOwn ? claimed(state.outbox, id, message) : [state.outbox];
    const row = entry ? takingOver(entry.row, message) : message;
    return inChat({ ...state, outbox }, id, (chat) => {
      const timeline = insert(chat.timeline, row);
      // Anyone who answers has read what was written before.
      const read = id.groupId || isOwn ? timeline : ownRead(me, numberOf(row.id))(timeline);
      return {
        ...chat,
        timeline: read,
        ...(!isOwn && !id.threadOf && { unseen: [...(chat.unseen ?? []), row.id] }),
        ...(chat.around && { around: { ...chat.around, newer: 'waiting' } }),
      };
    });
  };

export const lineArrived =
  (id: ChatId, line: TimelineItem): Change =>
  (state) =>
    inChat(state, id, (chat) => {
      const timeline = withLine(chat.timeline, line);
      return timeline === chat.timeline ? chat : { ...chat, timeline };
    });

/** Changes a message of a chat that is known here. */
export const messageChanged =
  (id: ChatId, messageId: string, change: (message: ChatMessage) => ChatMessage): Change =>
  (state) =>
    inChat(state, id, (chat) => inMessage(chat, messageId, change));

export const edited =
  (text: string) =>
  (message: ChatMessage): ChatMessage =>
    message.is_deleted || (message.is_edited && message.message === text)
      ? message
      : { ...message, message: text, is_edited: true };

/** What is left of a message that was taken back. */
export const deleted = (message: ChatMessage): ChatMessage =>
  message.is_deleted ? message : { ...message, is_deleted: true, message: DELETED_TEXT, reactions: [] };

/** Everything up to a message is gone for the employee, and nothing comes before what is left. */
export const cleared =
  (id: ChatId, last: number): Change =>
  (state) =>
    inChat(state, id, (chat) => {
      const isLeft = (messageId: string) => !numberOf(messageId) || numberOf(messageId) > last;
      const timeline = chat.timeline.filter((item) => isLeft(item.id));
      if (timeline.length === chat.timeline.length && chat.older === 'none') return chat;
      const pinned = chat.pinned?.filter(({ messageId }) => isLeft(messageId));
      return { ...chat, timeline, pinned, older: 'none' };
    });

/** In a conversation of two, whichever message is named, the partner has read all that is there. */
export const messageRead =
  (id: ChatId, messageId: string, me: Id): Change =>
  (state) =>
    inChat(state, id, (chat) =>
      id.groupId ? inMessage(chat, messageId, readRow) : inTimelines(chat, ownRead(me)),
    );

/** The server knows that the employee has read these messages, or without a list all. */
export const marked =
  (id: ChatId, ids?: readonly string[]): Change =>
  (state) =>
    inChat(state, id, (chat) => {
      const unseen = ids && chat.unseen?.filter((one) => !ids.includes(one));
      return chat.unseen?.length ? { ...chat, unseen } : chat;
    });

/** The employee keeps a message for later: the server has to hear when they read it again. */
export const kept =
  (id: ChatId, messageId: string): Change =>
  (state) =>
    inChat(state, id, (chat) =>
      chat.unseen?.includes(messageId) ? chat : { ...chat, unseen: [...(chat.unseen ?? []), messageId] },
    );
