/** Sending a message, to one colleague or to a channel, and reacting to one. */
import { mentionsIn, placeOf, reactionTo } from '../demo/activities';
import type { Attachment } from '../demo/messages';
import { type EmployeeContext, type Endpoints, found, invalid, Refusal, texts } from '../server/endpoints';
import { serverTime } from '../time';
import { tellOf } from './activities';

/**
 * What send needs to know about a chat, so that it can treat both kinds alike.
 */
interface Destination {
  /** `dm_101_103`, or `group_501`. */
  conversation: string;
  /** Realtime channel of the chat. */
  channel: string;
  /** The channel's name; a conversation of two has none. */
  name?: string;
  /** Employee ids, the sender's included. */
  members: number[];
  /**
   * Each route sets one of these two ids. It is copied into the message and the events, and
   * group_id also decides between "group" and "dm".
   */
  receiver_id?: number;
  group_id?: number;
}

function send(
  context: EmployeeContext,
  { conversation, channel, name, members, ...ids }: Destination,
): object {
  const { records, me, person, now, body, emit } = context;
  const text = `${body.message ?? ''}`;
  const attachments = body.attachments ?? [];
  // Blank text passes if there is at least one attachment; anything but a list counts as none.
  if (!text.trim() && !(Array.isArray(attachments) && attachments.length))
    throw invalid({ message: ['The message field is required.'] });
  const sender = { id: me.id, name: person.name, profile_image: person.picture };
  // This is the form that clients get, both in the answer and inside the events. The stored one is
  // built separately below.
  const message = {
    id: ++records.lastId,
    ...ids,
    sender_id: me.id,
    sender,
    message: text,
    type: body.type ?? 'text',
    attachments,
    created_at: serverTime(now),
  };
  // For windows that have the chat open. The notice below adds the sender and a preview at the top
  // level, for the personal channels.
  const about = {
    conversation_id: conversation,
    ...ids,
    sender_id: me.id,
    sender,
    timestamp: serverTime(now),
    message,
  };
  const notice = {
    ...about,
    conversation_type: ids.group_id ? 'group' : 'dm',
    message_id: message.id,
    sender_name: person.name,
    sender_avatar: person.picture,
    message_preview: text,
  };
  // Here the id that does not apply is null instead of absent, and the time stays a Date rather
  // than text.
  const kept = {
    id: message.id,
    sender: me.id,
    group: ids.group_id ?? null,
    receiver: ids.receiver_id ?? null,
    text,
    attachments: attachments as Attachment[],
    at: now,
  };
  records.messages.push(kept);
  // Mentions are narrowed to members, so naming an outsider in a channel does not send them its
  // text.
  const mentions = mentionsIn(kept, person.name, name).filter(({ employee }) => members.includes(employee));

  emit(channel, 'new_message', about);
  for (const { employee } of mentions)
    emit(`private-message_mention.${employee}`, 'mention_notification', notice);
  // The sender gets no notice of their own message. A mentioned member gets this one in addition
  // to the mention.
  for (const member of members.filter((id) => id !== me.id))
    emit(`private-user_${member}`, 'incoming_message', notice);
  for (const told of mentions) tellOf(context, told);
  return { status: true, message: 'Message sent.', data: message };
}

export const chat: Endpoints<EmployeeContext> = {
  'POST /chat/send': (context) => {
    const { records, me, body } = context;
    const receiver = found(records.employees, body.receiver_id);
    if (receiver.workspace !== me.workspace) throw new Refusal(403, 'You do not work with this person.');
    // Sorting gives both directions the same conversation: 103 writing to 101 and 101 writing to
    // 103 both use dm_101_103. The comparison must be numeric, as the default sort goes by text
    // and would put 101 before 99.
    const pair = [me.id, receiver.id].sort((one, other) => one - other);
    const conversation = `dm_${pair.join('_')}`;
    const channel = `private-conversation_${conversation}`;
    return send(context, { conversation, channel, members: pair, receiver_id: receiver.id });
  },

  'POST /chat/group/send': (context) => {
    const { records, me, body } = context;
    const group = found(records.channels, body.group_id);
    // Membership is checked before send, which itself trusts the destination it is given.
    if (!group.members.includes(me.id)) throw new Refusal(403, 'You are not a member of this channel.');
    return send(context, {
      conversation: `group_${group.id}`,
      channel: `private-group_${group.id}`,
      name: group.name,
      members: group.members,
      group_id: group.id,
    });
  },

  'POST /chat/messages/:id/reactions': (context) => {
    const { records, me, person, now, body, params, emit } = context;
    const message = found(records.messages, params.id);
    const { emoji } = texts(body, 'emoji');
    // The place is worked out from the stored message and not taken from the body, so the event
    // goes to the chat the message belongs to.
    const { group_id, conversation_id, message_id } = placeOf(message);
    const reaction = {
      type: 'message_reaction',
      action: 'add',
      message_id,
      group_id,
      conversation_id,
      user_id: me.id,
      user_name: person.name,
      user_avatar: person.picture,
      emoji,
      custom_emoji: body.custom_emoji ?? null,
      timestamp: serverTime(now),
    };
    // A group_id means a channel; without one the event goes to the conversation of two.
    emit(
      group_id ? `private-group_${group_id}` : `private-conversation_${conversation_id}`,
      'message_event',
      reaction,
    );
    // Reacting to one's own message still shows in the chat but brings no notice and no activity.
    if (message.sender !== me.id) {
      const notice = { ...reaction, message_preview: message.text };
      emit(`private-message_reaction.${message.sender}`, 'reaction_notification', notice);
      tellOf(context, reactionTo(message, me.id, person.name, emoji));
    }
    return { status: true };
  },
};
