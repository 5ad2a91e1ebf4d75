/** What employees think of a message, one emoji each. */
import { reactionTo } from '../../demo/activities';
import { type EmployeeContext, type Endpoints, texts } from '../../server/endpoints';
import { serverTime } from '../../time';
import { tellOf } from '../activities';
import { chatOf, readableMessage } from './chats';
import { previewOf } from './message-record';

function tell(context: EmployeeContext, action: string, emoji: string, custom_emoji: string | null): void {
  const { records, me, person, now, params, emit } = context;
  const message = readableMessage(context, params.id);
  const chat = chatOf(records, message);
  const reaction = {
    type: 'message_reaction',
    action,
    message_id: message.id,
    ...chat.place,
    user_id: me.id,
    user_name: person.name,
    user_avatar: person.picture,
    emoji,
    custom_emoji,
    timestamp: serverTime(now),
  };
  emit(chat.channel, 'message_event', reaction);
  if (message.sender === me.id) return;
  const own = `private-message_reaction.${message.sender}`;
  emit(own, 'message_event', reaction);
  if (action === 'remove') return;
  emit(own, 'reaction_notification', { ...reaction, message_preview: previewOf(records, message) });
  tellOf(context, reactionTo(message, me.id, person.name, emoji));
}

export const reactions: Endpoints<EmployeeContext> = {
  'POST /chat/messages/:id/reactions': (context) => {
    const { me, body, params } = context;
    const message = readableMessage(context, params.id);
    const { emoji } = texts(body, 'emoji');
    const custom = body.custom_emoji ? `${body.custom_emoji}` : null;
    const before = message.reactions.find(({ employee }) => employee === me.id);
    if (before?.emoji === emoji) return { status: true };
    message.reactions = message.reactions.filter((reaction) => reaction !== before);
    message.reactions.push({ employee: me.id, emoji, custom });
    tell(context, before ? 'update' : 'add', emoji, custom);
    return { status: true };
  },

  'DELETE /chat/messages/:id/reactions': (context) => {
    const { me, body, params, query } = context;
    const message = readableMessage(context, params.id);
    const emoji = query.emoji ?? body.emoji;
    const given = message.reactions.find(({ employee }) => employee === me.id);
    // Another one may have taken its place since.
    if (!given || (emoji && emoji !== given.emoji)) return { status: true };
    message.reactions = message.reactions.filter((reaction) => reaction !== given);
    tell(context, 'remove', given.emoji, given.custom);
    return { status: true };
  },
};
