/*
 * Passes single events through one form at a time and compares what would be told, without a
 * server or a connection. Each row of the table gives a rule, a form, the plain event and the
 * properties that should differ; the tests after it cover forms that look up messages, add a
 * second event or withhold one. The records are opened once and shared, so the ids used here must
 * exist in them wherever a form looks a message up.
 */
import { expect, test } from 'vitest';
import { openRecords } from '../records';
import type { Told } from './events';
import { Dialect } from './index';

const records = openRecords(new Date());

/**
 * A choice of one form leaves the other rules plain, so a difference comes from the form under
 * test. The result is a list, because a form may turn one event into none or several.
 */
const tell = (told: Told, rule: string, form: string) =>
  new Dialect({ forms: { [rule]: form } }).tell(told, records);

const on = (channel: string, event: string, data: object): Told => ({ channel, event, data });
/**
 * Channel names matter to the forms: this one is an employee's own, the next one is that of a
 * group.
 */
const toInes = (event: string, data: object) => on('private-user_101', event, data);
const inGroup = (event: string, data: object) => on('private-group_501', event, data);

/**
 * Both ids name the same group. Some forms drop them together, others keep the number alone.
 */
const group = { group_id: 501, conversation_id: 'group_501' };
const sender = { sender_id: 103, receiver_id: 101 };
/**
 * A notice from 103 to 101. Its conversation_id is a text that names both, which `by its number`
 * replaces with the other person's id.
 */
const notice = { ...sender, conversation_id: 'dm_101_103', message_id: 7, message: { id: 7 } };
/**
 * Message 2265 must be in the records, as the form for activities looks up its author there.
 */
const reaction = {
  type: 'message_reaction',
  action: 'add',
  message_id: 2265,
  user_id: 101,
  user_name: 'Ines',
};

// The last column is laid over the plain event, so its `data` replaces the whole of `data` and an
// empty object means that nothing may change. The two rows for a notice on the channels of 101 and
// 103 show that the same notice gets the number 103 for one and 101 for the other.
test.each<[rule: string, form: string, plain: Told, other: Partial<Told>]>([
  ['events of a deed', 'after the answer', toInes('new_message', {}), { lateMs: 150 }],
  ['other names of events', 'all', inGroup('message_read', {}), { event: 'message.read' }],
  ['other names of events', 'all', toInes('chat.unread.sync', {}), { event: 'chat_unread_sync' }],
  ['event of a message', 'the message itself', inGroup('new_message', notice), { data: { id: 7 } }],
  [
    'event of a message',
    'the message alone',
    inGroup('new_message', notice),
    { data: { message: { id: 7 } } },
  ],
  [
    'chat of a notice',
    'by its number',
    toInes('incoming_message', notice),
    { data: { ...notice, conversation_id: 103 } },
  ],
  [
    'chat of a notice',
    'by its number',
    on('private-user_103', 'incoming_message', notice),
    { data: { ...notice, conversation_id: 101 } },
  ],
  [
    'chat of a notice',
    'by its number',
    toInes('incoming_message', { ...group, conversation_type: 'group' }),
    { data: { conversation_id: 501, conversation_type: 'group' } },
  ],
  [
    'content of a notice',
    'without ids',
    toInes('incoming_message', notice),
    { data: { ...sender, conversation_id: 'dm_101_103' } },
  ],
  // The chat of a task takes its messages from there.
  ['content of a notice', 'without ids', toInes('incoming_message', { ...notice, is_task: true }), {}],
  [
    'name of a notice',
    'new_chat_notification',
    toInes('incoming_message', {}),
    { event: 'new_chat_notification' },
  ],
  ['edited text', 'message', inGroup('message_edited', { new_content: 'Tea' }), { data: { message: 'Tea' } }],
  [
    'event of a reaction',
    'reaction_added, reaction_removed',
    inGroup('message_event', reaction),
    { event: 'reaction_added', data: { message_id: 2265, user_id: 101, user_name: 'Ines' } },
  ],
  [
    'event of a reaction',
    'to its author by new_activity',
    inGroup('message_event', reaction),
    { except: records.messages.find(({ id }) => id === 2265)?.sender },
  ],
  [
    'name of who reacted',
    'none',
    inGroup('message_event', reaction),
    { data: { ...reaction, user_name: undefined } },
  ],
  [
    'event of a channel',
    'by its type',
    inGroup('group_notification', { type: 'member_left', ...group }),
    { event: 'member_left', data: group },
  ],
  [
    'place of an event',
    'the channel alone',
    inGroup('message_deleted', { id: 7, ...group }),
    { data: { id: 7 } },
  ],
  // Without its group it would be about a conversation of two.
  ['place of an event', 'the channel alone', inGroup('message_read', group), {}],
  ['place of an event', 'the channel alone', toInes('group_notification', group), {}],
  ['ids in events', 'as texts', toInes('chat.unread.sync', { group_id: 5 }), { data: { group_id: '5' } }],
  [
    'parent of a reply',
    'none',
    on('private-thread_3001', 'thread_reply', {
      parent_message_id: 1,
      reply: { id: 7, parent_message_id: 1 },
    }),
    { data: { reply: { id: 7 } } },
  ],
  [
    'emptied chat of a task',
    'task_id alone',
    toInes('task_chat_cleared', { task_id: 901, group_id: 5901 }),
    { data: { task_id: 901 } },
  ],
])('%s, %s', (rule, form, plain, other) => {
  // `toEqual` treats a property that is undefined like one that is absent, which is how the row
  // with `user_name: undefined` checks that the name was removed.
  expect(tell(plain, rule, form)).toEqual([{ ...plain, ...other }]);
});

test('the first of the messages of two stands for all that were read', () => {
  const own = records.messages.filter((message) => message.sender === 101 && message.receiver === 103);
  // Names the last message from 101 to 103, so that the first one in the expected result cannot
  // come from the event itself.
  const plain = on('private-conversation_dm_101_103', 'message_read', { message_id: own.at(-1)?.id });
  const [told] = tell(plain, 'message that was read', 'the first of two');
  expect(told?.data).toEqual({ message_id: own[0]?.id });
});

test('a reply comes as a message too, which names its thread alone', () => {
  // Reply 2038 is in the records and belongs to thread 3001, which the second event has to name.
  const plain = toInes('thread_notification', { reply_id: 2038, sender: { id: 106 }, ...group });
  const told = tell(plain, 'notice of a reply', 'incoming_message too');
  // The order counts: the plain notification stays first and the message follows it.
  expect(told.map(({ event }) => event)).toEqual(['thread_notification', 'incoming_message']);
  expect(told[1]?.data.message).toMatchObject({ id: 2038, thread_id: 3001 });
  expect(told[1]?.data.message).not.toHaveProperty('parent_message_id');
});

test('an author hears of a reaction by the activity and on no other road', () => {
  // This channel is not that of a chat, so the form withholds the event there instead of leaving
  // somebody out.
  const plain = on('private-message_reaction.103', 'message_event', reaction);
  expect(tell(plain, 'event of a reaction', 'to its author by new_activity')).toEqual([]);
});
