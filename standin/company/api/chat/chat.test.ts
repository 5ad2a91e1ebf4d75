/*
 * Exercises two sides of a conversation between two people: one message seen by writer and reader,
 * and a long history read in parts. The first test follows a message from sending to reading,
 * comparing the events, the ids they carry and the unread count at each step. The second writes to
 * a different partner, so the first test's message does not disturb its total of 45.
 */
import { expect, test } from 'vitest';
import { INES, OWEN } from '../../testing';
import { type Data, names, testChat } from './testing';

const { as, told, rowOf } = testChat();
const HANA = 'hana.sakamoto@tarnfield.com';

test('a message stands in both windows, and everyone is told of it once, by one id', async () => {
  // Reading clears whatever was unread before, so the count of 1 expected below comes from the new
  // message alone.
  await as(INES, 'GET', '/messages/103');
  let sent: Data;
  const events = await told(async () => {
    sent = await as(OWEN, 'POST', '/send', { receiver_id: 101, message: '@101 look', type: 'image' });
  });
  expect(names(events)).toEqual([
    'private-conversation_dm_101_103 new_message',
    'private-message_mention.101 mention_notification',
    'private-user_103 incoming_message',
    'private-user_101 incoming_message',
    'private-activity.101 new_activity',
    'private-workspace-user_1 cross_workspace_activity',
  ]);
  expect(events.slice(0, 4).map(({ data }) => data.message.id)).toEqual(Array(4).fill(sent.id));
  expect(sent).toMatchObject({
    type: 'text',
    receiver_id: 101,
    is_read: false,
    mentions_data: [{ type: 'user', employee: { id: 101, name: 'Ines Halvorsen' }, position_end: 4 }],
  });

  expect(await rowOf(INES, 103)).toMatchObject({ unread_count: 1, last_message: '@Ines Halvorsen look' });
  expect(names(await told(() => as(INES, 'GET', '/messages/103')))).toEqual([
    'private-conversation_dm_101_103 message_read',
    'private-user_101 chat.unread.sync',
  ]);
  expect(await rowOf(INES, 103)).toMatchObject({ unread_count: 0 });
  expect((await as(OWEN, 'GET', '/messages/101')).messages.data[0]).toMatchObject({
    id: sent.id,
    is_read: true,
  });
});

test('a chat is read by pages, around a message and after one', async () => {
  const ids: number[] = [];
  // Sent one after another, so ids stands in the order of writing, which the slices below rely on.
  for (let index = 0; index < 45; index++)
    ids.push((await as(OWEN, 'POST', '/send', { receiver_id: 105, message: `${index}` })).id);
  const read = (query: string) => as(HANA, 'GET', `/messages/103?${query}`);
  const idsOf = (messages: { id: number }[]) => messages.map(({ id }) => id);

  const first = await read('page=1&per_page=20');
  expect(idsOf(first.messages.data)).toEqual(ids.toReversed().slice(0, 20));
  expect(first.messages).toMatchObject({ current_page: 1, last_page: 3, total: 45 });
  // Without per_page a page holds 20: two pages take 40 of the 45, which leaves the oldest five.
  expect(idsOf((await read('page=3')).messages.data)).toEqual(ids.slice(0, 5).toReversed());

  // The fifth message has only four before it, so the window reaches the start and ends ten after
  // it.
  const jump = await read(`around_message_id=${ids[4]}`);
  expect(jump).toMatchObject({
    jump_mode: true,
    has_older: false,
    has_newer: true,
    target_message_id: ids[4],
  });
  expect(idsOf(jump.messages)).toEqual(ids.slice(0, 15));
  expect(await read(`after_id=${ids[39]}&limit=5`)).toMatchObject({ cursor_mode: true, has_more: false });
  expect((await read(`after_id=${ids[20]}`)).has_more).toBe(true);
  await expect(read(`after_id=${ids[20]}&limit=16`)).rejects.toThrow('422');
  await expect(read('after_id=1')).rejects.toThrow('404');
});
