/** What an employee has read, and who is told of it. */
import type { Message } from '../../demo/messages';
import { type EmployeeContext, type Endpoints, found, invalid } from '../../server/endpoints';
import { serverTime } from '../../time';
import { cardOf } from '../people';
import { byChat, type Chat, chatNamedIn, chatOf, groupChat, historyOf, readableMessage } from './chats';

export const isUnread = ({ readers }: Message, employee: number): boolean => readers.get(employee) === null;

const scopeOf = ({ group, members }: Chat, me: number) =>
  group
    ? { scope: 'group', group_id: group.id }
    : { scope: 'dm', partner_id: members.find((id) => id !== me) };

/** Tells the employee's other windows what no longer is unread. */
function sync({ me, emit }: EmployeeContext, scope: object): void {
  emit(`private-user_${me.id}`, 'chat.unread.sync', { employee_id: me.id, ...scope });
}

/** Marks messages of one chat read, and tells their authors. Returns how many were unread. */
function read({ me, now, emit }: EmployeeContext, chat: Chat, messages: Message[]): number {
  const unread = messages.filter((message) => isUnread(message, me.id));
  // An author sees a message read once the first of its receivers has read it.
  const news = unread.filter(({ readers }) => [...readers.values()].every((at) => at === null));
  for (const { readers } of unread) readers.set(me.id, now);
  // In a conversation of two, one such event stands for all messages before it.
  for (const { id } of chat.group ? news : news.slice(-1))
    emit(chat.channel, 'message_read', { message_id: id, ...chat.place }, me.id);
  return unread.length;
}

export function markRead(context: EmployeeContext, chat: Chat, messages: Message[]): number {
  const count = read(context, chat, messages);
  if (count) sync(context, scopeOf(chat, context.me.id));
  return count;
}

/** Replies are read apart from the chat in which their thread stands. */
export function markRepliesRead(context: EmployeeContext, replies: Message[]): void {
  const { records, me, now } = context;
  const unread = replies.filter((reply) => isUnread(reply, me.id));
  for (const { readers } of unread) readers.set(me.id, now);
  const [first, ...others] = unread;
  if (!first) return;
  const isOneThread = others.every(({ thread }) => thread === first.thread);
  sync(context, { scope: 'thread', ...(isOneThread && chatOf(records, first).place) });
}

/** Marks this message alone, and none before it. */
function readOne(context: EmployeeContext): object {
  const { records, me, params } = context;
  const message = readableMessage(context, params.id);
  if (message.sender === me.id) throw invalid({ message: ['You cannot mark your own message as read.'] });
  const chat = chatOf(records, message);
  if (message.thread === null) markRead(context, chat, [message]);
  else markRepliesRead(context, [message]);
  return { status: true, message: 'Message marked as read.' };
}

export const readMarks: Endpoints<EmployeeContext> = {
  'POST /chat/messages/:id/read': readOne,
  'POST /chat/messages/:id/read/reply': readOne,

  'GET /chat/messages/:id/read-status': (context) => {
    const { readers } = readableMessage(context, context.params.id);
    const read_by = [...readers].flatMap(([id, at]) =>
      at ? { ...cardOf(context.records, id), read_at: serverTime(at) } : [],
    );
    return { status: true, data: { is_read: read_by.length > 0, read_by } };
  },

  'POST /chat/messages/mark-multiple-read': (context) => {
    const { records, body } = context;
    const chat = groupChat(context, body.group_id);
    const ids: unknown[] = Array.isArray(body.message_ids) ? body.message_ids : [];
    const messages = ids.map((id) => found(records.messages, id));
    if (messages.some(({ group }) => group !== chat.group?.id))
      throw invalid({ message_ids: ['The messages must be of this channel.'] });
    return { status: true, data: { marked_count: markRead(context, chat, messages) } };
  },

  /**
   * Of the channel that is named; else all but those of tasks, or with `dm` all conversations of two, whoever else is
   * named.
   */
  'POST /chat/messages/mark-all-read': (context) => {
    const { records, me, body } = context;
    if (body.group_id) {
      const chat = groupChat(context, body.group_id);
      const total_marked = markRead(context, chat, historyOf(records, me, chat));
      return { status: true, data: { total_marked } };
    }
    const unread = records.messages.filter(
      (message) =>
        message.thread === null &&
        isUnread(message, me.id) &&
        !(body.dm && message.group !== null) &&
        !chatOf(records, message).group?.task,
    );
    for (const [first, ...others] of byChat(unread).values())
      if (first) read(context, chatOf(records, first), [first, ...others]);
    if (unread.length) sync(context, { scope: body.dm ? 'dm' : 'all' });
    return { status: true, data: { total_marked: unread.length } };
  },

  'POST /chat/mark-unread': (context) => {
    const { records, me, body, emit } = context;
    const chat = chatNamedIn(context, body);
    const last = historyOf(records, me, chat).findLast(({ readers }) => readers.has(me.id));
    if (!last) throw invalid({ [chat.group ? 'group_id' : 'contact_id']: ['Nobody has written here yet.'] });
    last.readers.set(me.id, null);
    emit(`private-user_${me.id}`, 'message_unread', {
      chat_type: chat.group ? 'group' : 'dm',
      ...chat.place,
    });
    return { status: true, data: { last_unread_message_id: last.id } };
  },
};
