/** The places that messages are written to, and who may read and write there. */
import type { Channel } from '../../demo/channels';
import type { Message } from '../../demo/messages';
import { type Employee, known, type Records } from '../../records';
import { type Body, type EmployeeContext, found, invalid, Refusal } from '../../server/endpoints';

export interface Chat {
  /** `group_501`, or `dm_101_103`. */
  id: string;
  /** A conversation of two has none. */
  group: Channel | null;
  /** Employee ids of those who take part. */
  members: number[];
  /** Name of its realtime channel. */
  channel: string;
  /** How events say that they are about it. */
  place: { group_id?: number; conversation_id: string };
}

export function chatOfGroup(group: Channel): Chat {
  const id = `group_${group.id}`;
  const place = { group_id: group.id, conversation_id: id };
  return { id, group, members: group.members, channel: `private-${id}`, place };
}

const idOfTwo = (one: number, other: number) => `dm_${Math.min(one, other)}_${Math.max(one, other)}`;

export function chatOfTwo(one: number, other: number): Chat {
  const id = idOfTwo(one, other);
  const place = { conversation_id: id };
  return { id, group: null, members: [one, other], channel: `private-conversation_${id}`, place };
}

/** Messages by the id of their chat, in their order. */
export function byChat(messages: Message[]): Map<string, Message[]> {
  const chats = new Map<string, Message[]>();
  for (const message of messages) {
    const { group, sender, receiver } = message;
    const id = group === null ? idOfTwo(sender, receiver ?? sender) : `group_${group}`;
    const chat = chats.get(id);
    if (chat) chat.push(message);
    else chats.set(id, [message]);
  }
  return chats;
}

/** Where a message stands. */
export const chatOf = ({ channels }: Records, { group, sender, receiver }: Message): Chat =>
  group === null ? chatOfTwo(sender, receiver ?? sender) : chatOfGroup(known(channels, group));

/** The channel that a request names, for anyone who is or was a member. */
export function groupChat({ records, me }: EmployeeContext, id: unknown): Chat {
  const group = found(records.channels, id);
  if (!group.members.includes(me.id) && !group.former.has(me.id))
    throw new Refusal(403, 'You are not a member of this channel.');
  return chatOfGroup(group);
}

export function directChat({ records, me }: EmployeeContext, partner: unknown): Chat {
  const colleague = found(records.employees, partner);
  if (colleague.workspace !== me.workspace) throw new Refusal(403, 'You do not work with this person.');
  if (colleague.id === me.id) throw invalid({ receiver_id: ['You cannot write to yourself.'] });
  return chatOfTwo(me.id, colleague.id);
}

/** The partner of a conversation of two goes by several names. */
export const partnerIn = ({ receiver_id, contact_id, partner_id }: Body): unknown =>
  receiver_id || contact_id || partner_id;

/** The chat that a body or a query names. */
export function chatNamedIn(context: EmployeeContext, fields: Body): Chat {
  if (fields.group_id) return groupChat(context, fields.group_id);
  const partner = partnerIn(fields);
  if (partner) return directChat(context, partner);
  throw invalid({ group_id: ['The group id or the receiver id is required.'] });
}

export function mayWrite({ group, members }: Chat, me: Employee): boolean {
  return members.includes(me.id) && !group?.deleted;
}

export function mustWrite(chat: Chat, me: Employee): void {
  if (chat.group?.deleted) throw new Refusal(403, 'This channel was deleted.');
  if (!mayWrite(chat, me)) throw new Refusal(403, 'You are not a member of this channel.');
}

/** Anyone who is no longer a member keeps what was written until then. */
export const isVisible = ({ group, members }: Chat, me: Employee, { at }: { at: Date }): boolean =>
  members.includes(me.id) || at <= (group?.former.get(me.id)?.at ?? 0);

export const mayRead = (records: Records, me: Employee, message: Message): boolean =>
  isVisible(chatOf(records, message), me, message);

const standsIn = ({ group, members }: Chat, { group: id, sender, receiver }: Message): boolean =>
  group ? id === group.id : id === null && members.includes(sender) && members.includes(receiver ?? 0);

/** What stands in a chat, without what was answered in threads; the oldest first. */
export const historyOf = (records: Records, me: Employee, chat: Chat): Message[] =>
  records.messages.filter(
    (message) => message.thread === null && standsIn(chat, message) && isVisible(chat, me, message),
  );

/** A message that the request names and its sender may read. */
export function readableMessage({ records, me }: EmployeeContext, id: unknown): Message {
  const message = found(records.messages, id);
  if (!mayRead(records, me, message)) throw new Refusal(403, 'You cannot read this message.');
  return message;
}
