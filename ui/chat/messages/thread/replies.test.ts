/*
 * Checks the functions that shape a thread: how replies merge into rows, below which reply the new
 * ones begin, how far an own reply has come and who is typing. The replies come from `reply`,
 * which sets them on one time axis, so a test names id, sender and second and overrides only what
 * matters to it.
 */
import { expect, test } from 'vitest';
import type { ThreadReply } from '../../data/records';
import { mergeThreadReplies, newRepliesAfter, replyStatus, typingText } from './replies';

const INES = 101;
const OWEN = 103;

const reply = (
  id: number,
  sender_id: number,
  seconds: number,
  given: Partial<ThreadReply> = {},
): ThreadReply => ({
  id: String(id),
  sender_id,
  created_at: new Date(1_800_000_000_000 + seconds * 1000).toISOString(),
  name: '',
  time: '',
  message: 'Hello',
  avatar: '',
  status: 'sent',
  is_edited: false,
  is_deleted: false,
  reactions: [],
  ...given,
});
/**
 * The text is a blank, not empty, since a reply counts as wordless after trimming.
 */
const picture = (name: string) => ({
  message: ' ',
  imageAttachment: { src: name, alt: '', width: 1, height: 1 },
});
const deleted = { is_deleted: true, message: 'This message was deleted' };

test('files that follow a reply at once stand in its row', () => {
  const rows = mergeThreadReplies([
    reply(1, OWEN, 0),
    reply(2, OWEN, 0, picture('a')),
    reply(3, OWEN, 2, picture('b')),
    reply(4, OWEN, 6, picture('c')),
    reply(5, INES, 7, picture('d')),
    reply(6, INES, 8, { message: '', voiceNote: { audioUrl: 'e', duration: '0:01' } }),
  ]);
  // A row keeps the time of its first reply. Reply 3 is 2 s behind it and joins; reply 4 is 6 s
  // behind and does not, though only 4 s after reply 3. Reply 5 has another sender, and 6 a voice
  // note.
  expect(rows.map(({ id, _mergedIds }) => _mergedIds ?? id)).toEqual([['1', '2', '3'], '4', '5', '6']);
  expect(rows[0]).toMatchObject({ message: 'Hello', attachments: [{ file_url: 'a' }, { file_url: 'b' }] });
});

test('what was deleted takes nothing along', () => {
  const rows = mergeThreadReplies([
    reply(1, OWEN, 0),
    reply(2, OWEN, 1, deleted),
    reply(3, OWEN, 2, deleted),
    reply(4, OWEN, 3, picture('a')),
  ]);
  expect(rows.map(({ id, _mergedIds }) => _mergedIds ?? id)).toEqual(['1', ['2', '3'], '4']);
});

test.each([
  [2, '2'],
  [3, '1'],
  [9, '1'],
  [0, undefined],
])('with %i unread the new ones begin after %s', (unread, id) => {
  // The others wrote 2, 3 and 4. With 2 unread the first new one is 3, so the answer is 2; 9 is
  // capped at three and gives 1.
  const senders = [INES, OWEN, OWEN, OWEN, INES];
  const replies = senders.map((sender, index) => reply(index + 1, sender, index));
  expect(newRepliesAfter(replies, unread, INES)).toBe(id);
  // Without reply 1 the first new one has nothing above it.
  expect(newRepliesAfter(replies.slice(1), 9, INES)).toBeUndefined();
});

test('an own reply is read once somebody else has read so far', () => {
  const own = reply(1, INES, 0);
  const readBy = (id: number, seconds: number) =>
    replyStatus(own, String(INES), [{ id, pivot: { last_read_at: reply(1, id, seconds).created_at } }]);
  // Reading at the very instant of the reply counts, a second earlier does not, and neither does
  // the sender's own reading.
  expect([readBy(OWEN, 0), readBy(OWEN, -1), readBy(INES, 0)]).toEqual(['read', 'delivered', 'delivered']);
  expect([replyStatus(own, INES), replyStatus(own, OWEN)]).toEqual(['sent', 'read']);
  // An id that is not all digits keeps its own status, whoever has read.
  expect(replyStatus({ ...own, id: 'temp-1', status: 'error' }, INES, [])).toBe('error');
});

test('names the first who types, and counts the others', () => {
  const people = ['Owen', 'Hana', 'Leila'].map((userName) => ({ userName }));
  expect([1, 2, 3].map((count) => typingText(people.slice(0, count)))).toEqual([
    'Owen is typing...',
    'Owen and 1 other are typing...',
    'Owen and 2 others are typing...',
  ]);
});
