/** What employees think of a message or a reply, one emoji each. */
import { reactionTo } from '../../demo/activities';
import type { Message, Reaction } from '../../demo/messages';
import { type EmployeeContext, type Endpoints, invalid, texts } from '../../server/endpoints';
import { serverTime } from '../../time';
import { tellOf } from '../activities';
import { cardOf } from '../people';
import { chatOf, mustWrite, readableMessage } from './chats';
import { previewOf, reactionsSummary } from './message-record';
import { shownAt } from './thread-summary';

/**
 * An update means that one emoji took the place of another by the same employee. Thread channels
 * don't hear this word: they get "removed" and then "added".
 */
type Action = 'add' | 'update' | 'remove';

/** Tells the chat, and the author wherever they are. */
function tellChat(context: EmployeeContext, message: Message, action: Action, reaction: Reaction): void {
  const { records, me, person, now, emit } = context;
  const chat = chatOf(records, message);
  // For a reply, message_id carries what shownAt returns, and the reply's own id travels as
  // reply_id.
  const shown = shownAt(records, message);
  const event = {
    type: 'message_reaction',
    action,
    message_id: shown,
    ...(message.thread !== null && { thread_id: message.thread, reply_id: message.id }),
    ...chat.place,
    ...(chat.group?.task && { task_id: chat.group.task }),
    user_id: me.id,
    user_name: person.name,
    user_avatar: person.picture,
    emoji: reaction.emoji,
    custom_emoji: reaction.custom,
    timestamp: serverTime(now),
  };
  const own = `private-message_reaction.${message.sender}`;
  // The order of these checks decides who hears what. When Owen reacts to a group message by Ines,
  // the group's channel and her own channel get the event, and she also gets a notification. For a
  // reply both message events are left out, since tellThread serves the thread. Reacting to one's
  // own message ends after the chat's event, and a removal ends before the notification.
  if (message.thread === null) emit(chat.channel, 'message_event', event);
  if (message.sender === me.id) return;
  if (message.thread === null) emit(own, 'message_event', event);
  if (action === 'remove') return;
  emit(own, 'reaction_notification', { ...event, message_preview: previewOf(records, message) });
  tellOf(context, reactionTo(message, me.id, person.name, reaction.emoji, shown));
}

function tellThread(
  { records, me, emit }: EmployeeContext,
  reply: Message,
  action: string,
  given: Reaction,
): void {
  // Does nothing for a message outside a thread, so callers need not check first.
  if (reply.thread === null) return;
  emit(`private-thread_${reply.thread}`, 'thread_reaction', {
    reply_id: reply.id,
    action,
    reaction: { emoji: given.emoji, custom_emoji: given.custom },
    reactor: cardOf(records, me.id),
  });
}

function react(context: EmployeeContext): object {
  const { records, me, body, params } = context;
  // The same handler serves messages and replies: where the path names a reply, that one is meant,
  // not the message in :id.
  const message = readableMessage(context, params.reply ?? params.id);
  const { emoji } = texts(body, 'emoji');
  mustWrite(chatOf(records, message), me);
  if (message.deleted) throw invalid({ message: ['The message was deleted.'] });
  const before = message.reactions.find(({ employee }) => employee === me.id);
  // Sending the same emoji again changes nothing and tells nobody, but still returns the summary.
  if (before?.emoji !== emoji) {
    const reaction = { employee: me.id, emoji, custom: body.custom_emoji ? `${body.custom_emoji}` : null };
    // Drops the employee's earlier reaction, which keeps it at one each, and appends the new one.
    // If A gave a thumb and B a heart, and A changes to a heart, the list becomes B, A and the
    // summary has one entry with count 2. With no earlier reaction the filter keeps everything.
    message.reactions = [...message.reactions.filter((other) => other !== before), reaction];
    // Threads hear of a change as of its two halves.
    if (before) tellThread(context, message, 'removed', before);
    tellThread(context, message, 'added', reaction);
    tellChat(context, message, before ? 'update' : 'add', reaction);
  }
  return { status: true, data: { reactions_summary: reactionsSummary(records, message, me.id) } };
}

function takeOff(context: EmployeeContext): object {
  const { records, me, body, params, query } = context;
  const message = readableMessage(context, params.reply ?? params.id);
  // The query goes before the body. If neither names an emoji, the employee's reaction is removed
  // whichever it is.
  const emoji = query.emoji ?? body.emoji;
  const given = message.reactions.find(({ employee }) => employee === me.id);
  // Another one may have taken the place of the emoji that is to go.
  if (given && (!emoji || emoji === given.emoji)) {
    message.reactions = message.reactions.filter((reaction) => reaction !== given);
    tellThread(context, message, 'removed', given);
    tellChat(context, message, 'remove', given);
  }
  // The answer has the same form whether or not something was taken off, so repeating the request
  // does no harm.
  return { status: true, data: { reactions_summary: reactionsSummary(records, message, me.id) } };
}

export const reactions: Endpoints<EmployeeContext> = {
  'POST /chat/messages/:id/reactions': react,
  'POST /chat/messages/:id/reactions/:reply': react,
  'POST /chat/threads/replies/:reply/reactions': react,

  'DELETE /chat/messages/:id/reactions': takeOff,
  'DELETE /chat/messages/:id/reactions/:reply': takeOff,
  'DELETE /chat/threads/replies/:reply/reactions': takeOff,

  'GET /chat/threads/replies/:reply/reactions': (context) => {
    const reply = readableMessage(context, context.params.reply);
    return {
      status: true,
      data: { reactions_summary: reactionsSummary(context.records, reply, context.me.id) },
    };
  },
};
