/*
 * Follows threads and reactions through the chat API as several employees would use them, checking
 * both the answers and the events sent to others. The first test takes one thread from its
 * beginning through replies, reading and a removal; the second swaps reactions on a message and on
 * a reply. Within a test the steps build on each other, so counts and positions hold only in the
 * order written.
 */
import { expect, test } from 'vitest';
import { INES, OWEN } from '../../testing';
import { type Data, names, testChat } from './testing';

/**
 * Both tests share this one server, so what the first has written is still there when the second
 * runs.
 */
const { as, told } = testChat();
const HANA = 'hana.sakamoto@tarnfield.com';

test('a thread is begun once, read by each for themselves, and counts what was not taken back', async () => {
  const parent = await as(INES, 'POST', '/group/send', {
    group_id: 501,
    message: 'Who has the long ladder?',
  });
  let first: Data;
  // `told` returns only the events and not the answer of the deed, which is why the answer is
  // carried out through `first`.
  const beginning = await told(async () => {
    first = await as(OWEN, 'POST', '/threads', { message_id: parent.id, reply_message: 'I do.' });
  });
  // The filter leaves out events whose names lack 'thread'. The comparison is strict about order:
  // the channel first, then the members as listed here.
  expect(names(beginning).filter((name) => name.includes('thread'))).toEqual([
    'private-group_501 thread_created',
    ...[106, 105, 102, 101, 103, 104, 111].map((id) => `private-user_${id} thread_created`),
  ]);
  const { thread } = first;
  expect(thread).toMatchObject({ parent_message_id: parent.id, reply_count: 1 });
  expect(first.reply).toMatchObject({ parent_message_id: parent.id, thread_id: thread.id, sender_id: 103 });

  // Whoever began at the same moment answers in the same thread.
  const second = await as(HANA, 'POST', '/threads', {
    message_id: parent.id,
    reply_message: 'And the short one?',
  });
  expect(second.thread).toMatchObject({ id: thread.id, reply_count: 2 });
  const answer = { message: '', attachments: [{ file_url: 'VAVIRORORO/ladder.jpg', type: 'image' }] };
  const events = await told(() => as(OWEN, 'POST', `/threads/${thread.id}/reply`, answer));
  // Only the first event is pinned down, the one on the thread's own channel; others may follow
  // it.
  expect(events[0]).toMatchObject({
    channel: `private-thread_${thread.id}`,
    event: 'thread_reply',
    data: { reply_count: 3, parent_message_id: parent.id, group_id: 501, reply: { type: 'image' } },
  });

  const ofMessage = () => as(INES, 'GET', `/messages/${parent.id}/thread`);
  // Ines wrote none of the three replies, so all of them are new to her. Hana still has two after
  // Ines has read: one's own reply does not count, and reading marks it for the reader alone.
  expect(await ofMessage()).toMatchObject({ has_thread: true, unread_count: 3 });
  await as(INES, 'POST', `/threads/${thread.id}/read`);
  expect(await ofMessage()).toMatchObject({ unread_count: 0 });
  expect(await as(HANA, 'GET', `/messages/${parent.id}/thread`)).toMatchObject({ unread_count: 2 });

  const [gone] = await told(() => as(HANA, 'DELETE', `/threads/replies/${second.reply.id}`));
  // `toEqual` admits no further fields here. Three replies less the one taken back make 2.
  expect(gone?.data).toEqual({ reply_id: second.reply.id, reply_count: 2 });
  const { replies } = await as(INES, 'GET', `/threads/${thread.id}/replies`);
  // The reply that was taken back keeps its place between Owen's two, marked as deleted, although
  // the count leaves it out.
  expect(replies.data.map((reply: Data) => reply.is_deleted)).toEqual([false, true, false]);

  // The newest message comes first, and replies do not show up among the messages of the group, so
  // this is the parent. Both replies that are left are Owen's, hence one participant.
  const [shown] = (await as(INES, 'GET', '/group/messages/501')).messages.data;
  expect(shown).toMatchObject({
    id: parent.id,
    has_thread: true,
    thread_info: { reply_count: 2, participant_count: 1 },
  });
  expect((await as(INES, 'GET', '/groups/501/threads')).threads.data[0]).toMatchObject({ id: thread.id });
});

test('a reaction takes the place of one’s other one, in chats and in threads', async () => {
  const { id } = await as(INES, 'POST', '/send', { receiver_id: 103, message: 'Four posts done.' });
  // Reads one field of the reactions on the newest message as Ines sees them, so `reacted_by_me`
  // speaks of her.
  const emoji = async (of: string) =>
    (await as(INES, 'GET', '/messages/103')).messages.data[0].reactions_summary.map((one: Data) => one[of]);
  await as(INES, 'POST', `/messages/${id}/reactions`, { emoji: '👍' });
  await as(OWEN, 'POST', `/messages/${id}/reactions`, { emoji: '👍' });
  // Owen's thumb gives way to the 🎉 in a single `update`. Ines keeps hers, which leaves each sign
  // with a count of 1, and only the first is her own.
  const [change] = await told(() => as(OWEN, 'POST', `/messages/${id}/reactions`, { emoji: '🎉' }));
  expect(change).toMatchObject({ event: 'message_event', data: { action: 'update', user_id: 103 } });
  expect([await emoji('emoji'), await emoji('count'), await emoji('reacted_by_me')]).toEqual([
    ['👍', '🎉'],
    [1, 1],
    [true, false],
  ]);
  // A removal that comes late takes nothing else off.
  expect(await told(() => as(OWEN, 'DELETE', `/messages/${id}/reactions?emoji=👍`, { emoji: '👍' }))).toEqual(
    [],
  );

  const { reply } = await as(OWEN, 'POST', '/threads', { message_id: id, reply_message: 'Five.' });
  await as(INES, 'POST', `/threads/replies/${reply.id}/reactions`, { emoji: '👍' });
  // The same reply is reached by another path, below the message it answers. Here the swap is told
  // as two events, the removal before the addition, where a message in the chat has one `update`.
  const changes = await told(() =>
    as(INES, 'POST', `/messages/${id}/reactions/${reply.id}`, { emoji: '🎉' }),
  );
  expect(changes.slice(0, 2).map(({ data }) => [data.action, data.reaction.emoji])).toEqual([
    ['removed', '👍'],
    ['added', '🎉'],
  ]);
});
