/*
 * Sends requests to the chat endpoints as several employees, and checks the answers, the refusals
 * and the events that others receive. The helpers from one testChat call serve all tests: one
 * sends a request as an employee, one gathers the events raised while its callback runs, and one
 * fetches a chat's row from an employee's list. Refusals surface as rejected promises whose
 * message contains the status code. Within a test the steps build on each other, so counts and
 * orders depend on what was sent, pinned or read before.
 */
import { expect, test } from 'vitest';
import { INES, OWEN } from '../../testing';
import { type Data, names, testChat } from './testing';

const { as, told, rowOf } = testChat();
const HANA = 'hana.sakamoto@tarnfield.com';

test('only its author changes a message, and takes it back with its file', async () => {
  const picture = { file_url: 'VAVIRORORO/post.jpg', file_name: 'post.jpg', type: 'image' };
  const { id } = await as(INES, 'POST', '/group/send', {
    group_id: 501,
    message: 'Lok!',
    attachments: [picture],
  });
  // Owen can read this chat, as the listing further down shows, so these refusals concern
  // authorship and not access.
  await expect(as(OWEN, 'POST', `/messages/update/${id}`, { message: 'Mine' })).rejects.toThrow('403');
  await expect(as(OWEN, 'GET', `/messages/delete/${id}`)).rejects.toThrow('403');

  const [edit] = await told(() => as(INES, 'POST', `/messages/update/${id}`, { message: 'Look!' }));
  expect(edit).toMatchObject({ event: 'message_edited', data: { message_id: id, new_content: 'Look!' } });
  // The event still names the file, although the message read afterwards has no attachments:
  // whoever listens learns which file went.
  const [removal] = await told(() => as(INES, 'GET', `/messages/delete/${id}`));
  expect(removal).toMatchObject({
    channel: 'private-group_501',
    event: 'message_deleted',
    data: { message_id: id, attachments: [{ file_url: 'VAVIRORORO/post.jpg' }] },
  });
  // Deleting again succeeds but raises no event.
  expect(await told(() => as(INES, 'GET', `/messages/delete/${id}`))).toEqual([]);
  const [left] = (await as(OWEN, 'GET', '/group/messages/501')).messages.data;
  expect(left).toMatchObject({ id, is_deleted: true, message: 'This message was deleted', attachments: [] });
  // The deleted message keeps its place as the chat's last one; the row does not fall back to the
  // message before it.
  expect(await rowOf(HANA, 501)).toMatchObject({ last_message: { message: 'This message was deleted' } });
});

test('a message is pinned by each for themselves', async () => {
  const { id } = await as(INES, 'POST', '/send', { receiver_id: 103, message: 'The code is 4417.' });
  await as(INES, 'POST', `/messages/${id}/pin`, { receiver_id: 103 });
  // Each side names the other as receiver, 103 for Ines and 101 for Owen, and both mean the same
  // conversation.
  const [event] = await told(() => as(OWEN, 'POST', `/messages/${id}/pin`, { receiver_id: 101 }));
  expect(event).toMatchObject({ event: 'message_pinned', data: { message_id: id, pinned_by: { id: 103 } } });
  const pins = async () =>
    (await as(INES, 'GET', '/pinned-messages?conversation_id=dm_101_103')).map(
      (pin: Data) => pin.pinned_by.id,
    );
  // The latest pin comes first, so Owen's 103 stands before Ines's 101.
  expect(await pins()).toEqual([103, 101]);
  await as(INES, 'DELETE', `/messages/${id}/unpin`, { receiver_id: 103 });
  expect(await pins()).toEqual([103]);
  // Owen's pin is still there, but it does not count for Ines, whose own is gone.
  await expect(as(INES, 'DELETE', `/messages/${id}/unpin`, { receiver_id: 103 })).rejects.toThrow('404');
});

test('a message is passed on to all chats or to none', async () => {
  const { id } = await as(OWEN, 'POST', '/send', { receiver_id: 105, message: '@105 the post is in.' });
  const forward = (...targets: object[]) =>
    as(OWEN, 'POST', '/messages/forward', { message_id: id, targets, caption: ' Good news ' });
  // Group 501 alone would be accepted, as the next call shows, and it comes first in the list. The
  // empty list of events proves that nothing was sent there before 503 was refused.
  expect(
    await told(() => expect(forward({ group_id: 501 }, { group_id: 503 })).rejects.toThrow('403')),
  ).toEqual([]);

  const copies = await forward({ group_id: 501 }, { receiver_id: 101 });
  expect(copies.forwarded_count).toBe(2);
  // The caption has lost its outer blanks. The group is null because the original stood in a
  // conversation of two, and its text keeps the raw id, while the row checked below shows the
  // name.
  expect(copies.messages[1]).toMatchObject({
    receiver_id: 101,
    caption: 'Good news',
    forwarded_from: {
      message_id: id,
      sender: { id: 103 },
      group: null,
      original_message: '@105 the post is in.',
    },
  });
  expect(await rowOf(INES, 501)).toMatchObject({
    last_message: { message: '@Hana Sakamoto the post is in.' },
  });
});

test('what is read in one window is read in the others, and can be made unread', async () => {
  // Clears whatever was unread before, so that the counts below come from this test's messages
  // alone.
  await as(INES, 'POST', '/messages/mark-all-read', {});
  const sent: number[] = [];
  for (const message of ['One', 'Two', 'Three'])
    sent.push((await as(OWEN, 'POST', '/group/send', { group_id: 501, message })).id);
  await as(HANA, 'POST', '/send', { receiver_id: 101, message: 'Four' });

  // Reading the middle message leaves "One" and "Three" unread, hence the count of 2. One event
  // goes to the chat for the author, the other to Ines's own windows.
  const events = await told(() => as(INES, 'POST', `/messages/${sent[1]}/read`));
  expect(names(events)).toEqual(['private-group_501 message_read', 'private-user_101 chat.unread.sync']);
  expect(await rowOf(INES, 501)).toMatchObject({ unread_count: 2 });
  await expect(as(OWEN, 'POST', `/messages/${sent[1]}/read`)).rejects.toThrow('422');

  await as(OWEN, 'POST', '/send', { receiver_id: 101, message: 'Five' });
  const all = { dm: true, contact_id: 103 };
  // Although contact 103 is named, dm covers all conversations of two: "Four" from Hana and "Five"
  // from Owen make 2. The group's messages stay unread.
  expect(await as(INES, 'POST', '/messages/mark-all-read', all)).toEqual({ total_marked: 2 });
  // Three ids are sent but 2 are counted, as "Two" was read before.
  expect(
    await as(INES, 'POST', '/messages/mark-multiple-read', { message_ids: sent, group_id: 501 }),
  ).toEqual({
    marked_count: 2,
  });
  // Only the last message turns unread again, so the row then counts 1 and not 3.
  expect(await as(INES, 'POST', '/mark-unread', { group_id: 501 })).toEqual({
    last_unread_message_id: sent[2],
  });
  expect(await rowOf(INES, 501)).toMatchObject({ unread_count: 1 });
});

test('a chat is searched by words and days, and its files are listed by kind', async () => {
  const file = (type: string, file_name: string) => ({
    file_url: `VAVIRORORO/${file_name}`,
    file_name,
    type,
  });
  const send = (message: string, ...attachments: object[]) =>
    as(OWEN, 'POST', '/send', { receiver_id: 106, message, attachments });
  await send('The river rises', file('image', 'a.jpg'), file('video', 'b.mp4'));
  await send('', file('voice', 'voice_1.webm'));
  await send('The log', file('file', 'river.csv'));
  const messages = async (path: string, list: (data: Data) => Data[]) =>
    list(await as(OWEN, 'GET', path)).map(({ message }) => message);

  // The search ignores case and looks at file names too: "The log" matches through river.csv. The
  // latest match comes first.
  expect(await messages('/dm/search?contact_id=106&type=all&query=RIVER', (data) => data.messages)).toEqual([
    'The log',
    'The river rises',
  ]);
  // Gives a UTC date. The range from yesterday to tomorrow leaves a day on either side, so the
  // check holds near midnight as well.
  const day = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10);
  const between = (from: number, to: number) =>
    `/search-messages?receiver_id=106&start_date=${day(from)} 00:00:00&end_date=${day(to)} 23:59:59`;
  expect(await messages(between(-1, 1), (data) => data.messages)).toHaveLength(3);
  expect(await messages(between(-9, -8), (data) => data.messages)).toEqual([]);
  // The message with a picture and a video stands in both lists, once in each; the voice message
  // stands in neither.
  expect(await messages('/dm/106/images', (data) => data.images.data)).toEqual(['The river rises']);
  expect(await messages('/dm/106/files', (data) => data.files.data)).toEqual(['The log', 'The river rises']);
});
