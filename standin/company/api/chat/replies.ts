/** Writing in threads. */
import { mentionsOf, replyTo } from '../../demo/activities';
import type { Message } from '../../demo/messages';
import { type EmployeeContext, type Endpoints, found, invalid, texts } from '../../server/endpoints';
import { serverTime } from '../../time';
import { tellOf } from '../activities';
import { cardOf } from '../people';
import { chatOf, readableMessage } from './chats';
import { changeText, ownMessage, takeBack } from './editing';
import { messageRecord, previewOf } from './message-record';
import { contentOf, storeMessage } from './sending';
import { repliesOf, summaryOf } from './thread-summary';
import { threadNamed, threadRecord } from './threads';

/** Stores a reply. Everyone in the chat is told, since each window shows how many replies a message has. */
function answer(context: EmployeeContext, parent: Message, textField: string): object {
  const { records, me, person, now, body, emit } = context;
  // The two routes carry the text under different names, hence textField. Content is read before
  // anything is stored.
  const content = contentOf(body, textField);
  // Threads are one level deep: a reply cannot start a thread of its own.
  if (parent.deleted || parent.thread !== null)
    throw invalid({ message_id: ['This message cannot be answered.'] });
  const chat = chatOf(records, parent);
  const before = records.threads.find((thread) => thread.parent === parent.id);
  // The id is drawn before the reply is stored, since the reply has to carry it. The thread itself
  // is recorded afterwards, so if storing throws, no thread without a reply is left behind.
  const thread = before ?? { id: ++records.lastId, parent: parent.id, creator: me.id, at: now };
  // Read before the new reply is stored, so that replyTo gets the earlier ones apart from it.
  const earlier = repliesOf(records, thread);
  const reply = storeMessage(context, chat, { ...content, thread: thread.id });
  if (!before) records.threads.push(thread);

  const sender = cardOf(records, me.id);
  const about = {
    ...chat.place,
    thread_id: thread.id,
    parent_message_id: parent.id,
    parent_message_sender_id: parent.sender,
    reply_count: summaryOf(records, thread)?.reply_count,
    message_preview: previewOf(records, reply),
    timestamp: serverTime(now),
  };
  // A later reply goes in full to the thread's channel, while each member gets the same event
  // without the record. The first reply announces the new thread instead, to the chat's channel
  // and to each member.
  if (before) {
    const event = { ...about, type: 'thread_reply', reply_id: reply.id, sender };
    const record = messageRecord(records, reply);
    emit(`private-thread_${thread.id}`, 'thread_reply', { ...event, reply: record });
    for (const member of chat.members) emit(`private-user_${member}`, 'thread_notification', event);
  } else {
    const event = { ...about, creator: sender, created_by: me.id };
    emit(chat.channel, 'thread_created', event);
    for (const member of chat.members) emit(`private-user_${member}`, 'thread_created', event);
  }

  const mentions = mentionsOf(reply, person.name, chat.group, parent.id);
  for (const { employee } of mentions)
    emit(`private-message_mention.${employee}`, 'mention_notification', {
      ...about,
      message_id: parent.id,
      sender_id: me.id,
      sender,
      sender_name: person.name,
    });
  // Whoever is mentioned is told of that and not of the reply as well. If mentions hold 105 and
  // replyTo yields 101 and 105, then 105 hears once, as mentioned, and 101 hears of the reply.
  const isMentioned = (employee: number) => mentions.some((told) => told.employee === employee);
  const others = replyTo(parent, reply, earlier, person.name).filter(
    ({ employee }) => !isMentioned(employee),
  );
  for (const told of [...mentions, ...others]) tellOf(context, told);
  return {
    status: true,
    data: { thread: threadRecord(context, thread), reply: messageRecord(records, reply, me.id) },
  };
}

/**
 * Used by edit and remove, so both reject a message outside a thread and send their events to the
 * thread's channel, not the chat's.
 */
function replyNamed(context: EmployeeContext): { reply: Message; channel: string } {
  const reply = ownMessage(context, context.params.reply);
  if (reply.thread === null) throw invalid({ reply: ['This message is no reply.'] });
  return { reply, channel: `private-thread_${reply.thread}` };
}

function edit(context: EmployeeContext): object {
  const { reply, channel } = replyNamed(context);
  changeText(reply, texts(context.body, 'message').message);
  // Takes the text from the reply after the change, so listeners get what is stored and not what
  // was sent in.
  context.emit(channel, 'thread_reply_edited', { reply_id: reply.id, message: reply.text });
  return { status: true, message: 'Reply updated.' };
}

function remove(context: EmployeeContext): object {
  const { records, now, emit } = context;
  const { reply, channel } = replyNamed(context);
  // A second removal gets the same answer, but neither runs takeBack again nor raises another
  // event.
  if (!reply.deleted) {
    takeBack(reply, now);
    const thread = found(records.threads, reply.thread);
    // Counted after the reply is taken back. Where summaryOf gives nothing, listeners still get a
    // number, 0.
    const reply_count = summaryOf(records, thread)?.reply_count ?? 0;
    emit(channel, 'thread_reply_deleted', { reply_id: reply.id, reply_count });
  }
  return { status: true, message: 'Reply deleted.' };
}

/**
 * Both ways of writing end in answer with a parent message. The route that names a thread passes
 * its parent, from which answer finds the same thread again; this works because a message never
 * gets a second thread there.
 */
export const replies: Endpoints<EmployeeContext> = {
  'POST /chat/threads': (context) =>
    answer(context, readableMessage(context, context.body.message_id), 'reply_message'),
  'POST /chat/threads/:id/reply': (context) =>
    answer(context, readableMessage(context, threadNamed(context).parent), 'message'),

  'PUT /chat/threads/replies/:reply': edit,
  'POST /chat/messages/update/:id/:reply': edit,
  'DELETE /chat/threads/replies/:reply': remove,
  'GET /chat/messages/delete/:id/:reply': remove,
};
