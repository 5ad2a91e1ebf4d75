/** Messages that employees keep at hand for everybody in the chat. */
import type { Message, Pin } from '../../demo/messages';
import { type EmployeeContext, type Endpoints, invalid, Refusal } from '../../server/endpoints';
import { serverTime } from '../../time';
import { cardOf } from '../people';
import { type Chat, chatNamedIn, chatOf, historyOf, mustWrite, partnerIn, readableMessage } from './chats';
import { messageRecord } from './message-record';

/** The latest first; a message stands there once for each employee who pinned it. */
export function pinsOf({ records, me }: EmployeeContext, chat: Chat): object[] {
  // A pin stores no chat, so the chat's history decides which pins belong here: a pin whose
  // message is not in this map is skipped.
  const messages = new Map(historyOf(records, me, chat).map((message) => [message.id, message]));
  // Walks the pins and not the messages, which gives one entry per pin. New pins are pushed at the
  // end, so reversing puts the latest first; flatMap has made a new array, so records.pins keeps
  // its order.
  return records.pins
    .flatMap((pin) => {
      const message = messages.get(pin.message);
      if (!message || message.deleted) return [];
      return { ...messageRecord(records, message, me.id), ...pinFields({ records }, pin) };
    })
    .reverse();
}

/**
 * Shared by the list and the event, so that both describe a pin alike.
 */
function pinFields({ records }: Pick<EmployeeContext, 'records'>, { employee, at }: Pin) {
  const { id, name } = cardOf(records, employee);
  return { pinned_by: { id, name }, pinned_at: serverTime(at) };
}

/** The message that the path names, in the chat that the body names. */
function subject(context: EmployeeContext): { message: Message; chat: Chat } {
  const { records, me, body, params } = context;
  const message = readableMessage(context, params.id);
  const chat = chatOf(records, message);
  mustWrite(chat, me);
  // The check applies when the body names a chat at all. A message of group 501 sent with group_id
  // 503 is refused; with no group or partner in the body, the message's own chat is used.
  if ((body.group_id || partnerIn(body)) && chatNamedIn(context, body).id !== chat.id)
    throw invalid({ message: ['The message is not in this chat.'] });
  return { message, chat };
}

function pin(context: EmployeeContext): object {
  const { records, me, now, emit } = context;
  const { message, chat } = subject(context);
  if (message.deleted) throw invalid({ message: ['The message was deleted.'] });
  // Keeps at most one pin per employee and message, which unpin relies on when it takes the first
  // match. A repeated request gets the same answer but raises no event.
  if (records.pins.some((other) => other.message === message.id && other.employee === me.id))
    return { status: true, message: 'Message pinned.' };
  const added: Pin = { id: ++records.lastId, message: message.id, employee: me.id, at: now };
  records.pins.push(added);
  // The record is built without a reader because everybody on the channel gets the same event; it
  // cannot hold what is true for one employee.
  emit(chat.channel, 'message_pinned', {
    pinned_message_id: added.id,
    message_id: message.id,
    message: messageRecord(records, message),
    ...pinFields(context, added),
    ...chat.place,
  });
  return { status: true, message: 'Message pinned.' };
}

function unpin(context: EmployeeContext): object {
  const { records, me, person, emit } = context;
  const { message, chat } = subject(context);
  // Looks for the caller's own pin, so nobody can remove a colleague's.
  const own = records.pins.find((other) => other.message === message.id && other.employee === me.id);
  if (!own) throw new Refusal(404, 'You have not pinned this message.');
  records.pins = records.pins.filter((other) => other !== own);
  emit(chat.channel, 'message_unpinned', {
    pinned_message_id: own.id,
    message_id: message.id,
    unpinned_by: { id: me.id, name: person.name },
    ...chat.place,
  });
  return { status: true, message: 'Message unpinned.' };
}

export const pins: Endpoints<EmployeeContext> = {
  'POST /chat/messages/:id/pin': pin,
  'POST /chat/messages/:id/pin/:type': pin,
  'DELETE /chat/messages/:id/unpin': unpin,
  'POST /chat/messages/:id/unpin': unpin,
  'DELETE /chat/messages/:id/unpin/:type': unpin,

  'GET /chat/pinned-messages': (context) => {
    const { me, query } = context;
    // For dm_101_103, employee 101 gets partner 103 and employee 103 gets 101. Without a matching
    // conversation_id both parts are undefined, and the chat has to come from the other query
    // fields, which also override partner_id because they are spread last.
    const [, one, other] = /^dm_(\d+)_(\d+)$/.exec(query.conversation_id ?? '') ?? [];
    const partner_id = Number(one) === me.id ? other : one;
    return { status: true, data: pinsOf(context, chatNamedIn(context, { partner_id, ...query })) };
  },
};
