/*
 * Checks how the many shapes of a server message, a thread reply and a channel event become the
 * records that lists draw. Tables of cases feed partial server objects to the transformers and
 * compare only the fields that a case is about. The names of senders also depend on
 * `profileLookupCache`, which outlives a single test, so it is emptied before each one.
 */
import { beforeEach, expect, test } from 'vitest';
import { profileLookupCache } from '../../../core/images';
import type { ServerChatMessage } from './server';
import { buildSystemMessage, groupEventText } from './system-message';
import { formatTime } from './times';
import { transformMessage } from './transform-message';
import { transformThreadMessage } from './transform-thread-message';

beforeEach(() => {
  // `senderOf` stores the senders it can name, and many cases share sender 3, so a name left by
  // one case could answer in the next.
  profileLookupCache.clear();
  // The value is JSON text, hence the inner quotes. The time test below expects 15:05 UTC to read
  // as 3:05 PM, which needs a display zone that agrees with UTC.
  localStorage.setItem('vereda_zerirari_vezuvive', '"UTC"');
});

/**
 * The case's own fields are spread last, so that a row can replace the default id and sender.
 */
const read = (given: ServerChatMessage) => transformMessage({ id: 7, sender_id: 3, ...given });
const KEY = 'VAVIRORORO/2026/03/02/501/1772000000000_plan';
const file = (file_name: string, type = 'file') => ({ file_url: `${KEY}/${file_name}`, file_name, type });

// Each row holds a title, what the server sends and the part of the record that must come out. In
// the recording, 65.7 seconds are cut to 65, which is one minute and five seconds, so "1:05".
test.each<[string, ServerChatMessage, object]>([
  ['a text', { message: 'Hello', type: 'text' }, { message: 'Hello' }],
  ['a text about a file', { message: 'sent a file' }, { message: 'sent a file' }],
  [
    'a picture for which the server wrote a text',
    { message: 'Sent a photo.', type: 'image', attachments: [file('a.png', 'image')] },
    { message: '', attachments: [file('a.png', 'image')] },
  ],
  [
    "a picture's key in place of the text",
    { message: KEY, type: 'image' },
    { message: '', imageAttachment: { src: KEY, alt: 'Attached image', width: 100, height: 100 } },
  ],
  [
    'a picture that no window can show',
    file('weir.HEIC', 'image'),
    { fileAttachment: { fileName: 'weir.HEIC', fileType: 'HEIC' } },
  ],
  [
    'such pictures among others',
    { type: 'attachment', attachments: [file('a.png', 'image'), file('b.tiff', 'image')] },
    { attachments: [{ type: 'image' }, { type: 'file', file_name: 'b.tiff' }] },
  ],
  [
    'a link written under a file',
    { message: 'https://tarnfield.com/plan', ...file('plan.pdf', 'pdf') },
    { message: 'https://tarnfield.com/plan', fileAttachment: { type: 'pdf', fileName: 'plan.pdf' } },
  ],
  [
    'a word under a picture that begins like the key of a file',
    { message: 'Rivive?', ...file('a.png', 'image') },
    { message: 'Rivive?', imageAttachment: { src: `${KEY}/a.png` } },
  ],
  [
    'a recording sent as a file',
    { type: 'file', file_name: 'voice_17.webm', attachments: [{ ...file('voice_17.webm'), duration: 65.7 }] },
    { voiceNote: { audioUrl: `${KEY}/voice_17.webm`, duration: '1:05', durationSeconds: 65 } },
  ],
  [
    'two songs, of which none is lost',
    { type: 'attachment', attachments: [file('one.m4a'), file('two.m4a')] },
    { voiceNote: { audioUrl: `${KEY}/one.m4a` }, attachments: [{ file_name: 'two.m4a', type: 'audio' }] },
  ],
  [
    'a film sent as a file',
    { ...file('launch.mp4') },
    { videoAttachment: { src: `${KEY}/launch.mp4`, fileName: 'launch.mp4' } },
  ],
  ['a program', file('index.ts'), { fileAttachment: { type: 'code', fileType: 'TS' } }],
  [
    'files as JSON text',
    { type: 'file', file_url: `[{"file_url":"${KEY}.zip"}]` },
    { fileAttachment: { fileUrl: `${KEY}.zip`, fileName: 'plan.zip', type: 'zip' } },
  ],
  ['nothing', { message: ' ' }, { __ghost: true }],
  [
    'what was taken back',
    { is_deleted: true, ...file('a.png', 'image') },
    { message: 'This message was deleted', is_deleted: true },
  ],
])('%s', (_, given, shown) => {
  // `toMatchObject` lets additional fields pass, so a stray attachment would go unnoticed. These
  // keys are therefore compared by presence as well.
  const media = [
    'fileAttachment',
    'voiceNote',
    'videoAttachment',
    'imageAttachment',
    'attachments',
    '__ghost',
  ];
  const record = read(given);
  expect(record).toMatchObject(shown);
  // `in` also counts a key whose value is undefined, so a part that does not apply must be left
  // out of the record altogether. Both lists keep the order of `media`, which makes them
  // comparable.
  expect(media.filter((part) => part in record)).toEqual(media.filter((part) => part in shown));
});

// The row without a number overrides the default id with undefined, which gives "sent" where an id
// gives "delivered"; `is_read` outranks both, even beside a status of "sent". The agent's row
// names its sender, so `agentOf` has no need to load the list of agents.
test.each<[string, ServerChatMessage, object]>([
  ['no number', { id: undefined }, { status: 'sent' }],
  ['a number', {}, { id: '7', status: 'delivered' }],
  ['a reader', { is_read: true, status: 'sent' }, { status: 'read' }],
  [
    'a reaction',
    { reactions_summary: [{ emoji: '👍', count: 0, users: [{ id: 101 }] }] },
    { reactions: [{ emoji: '👍', count: 1, reacted_by_me: false, users: [{ id: 101, name: 'Ines' }] }] },
  ],
  [
    'mentions',
    {
      mentions_data: [
        { is_all: true, position_start: 0 },
        { employee_id: 5, name: 'Hana' },
      ],
    },
    {
      mentions_data: [
        { type: 'all', position_start: 0 },
        { type: 'user', employee: { id: 5, name: 'Hana' } },
      ],
    },
  ],
  [
    'an origin',
    { forwarded_from_message_id: 4, forwarded_from_sender: { name: 'Hana' } },
    { isForwarded: true, forwardedCaption: null, forwardedFrom: { messageId: 4, senderName: 'Hana' } },
  ],
  [
    'a thread',
    { thread_info: { id: 9, reply_count: 2, repliers: [{ id: 5, name: 'Hana' }] } },
    {
      threadId: 9,
      thread_count: 2,
      thread_participants: [{ id: 5, name: 'Hana', avatar: '' }],
    },
  ],
  [
    'an agent',
    { sender_type: 'agent', sender: { name: 'Scout', icon: 'i' } },
    { name: 'Scout', avatar: 'i' },
  ],
])('a message with %s', (_, given, record) => {
  // The single member serves the reaction's row: reactor 101 comes without a name and is found
  // here as Ines, while the count of 0 becomes 1.
  expect(transformMessage({ id: 7, sender_id: 3, ...given }, [{ id: 101, name: 'Ines' }])).toMatchObject(
    record,
  );
});

test('the sender is named by the message, then by the members, then by what is known of them', () => {
  // This entry survives the first two calls below, because `senderOf` only adds to the cache where
  // nothing is stored for the id.
  profileLookupCache.set(3, { name: 'Owen T.', avatar: 'known.png' });
  const members = [{ employee_id: 3, user_name: 'Owen', profile_image: 'now.png' }];
  const named = { message: 'x', sender: { name: 'Owen Treharne', profile_image: 'then.png' } };
  const sender = (message: ServerChatMessage, given?: typeof members) => {
    const { name, avatar } = transformMessage({ sender_id: 3, ...message }, given);
    return [name, avatar];
  };
  // Name and picture follow opposite orders: the name in the message wins, but the member's
  // present picture replaces the one sent along.
  expect(sender(named, members)).toEqual(['Owen Treharne', 'now.png']);
  expect(sender({}, members)).toEqual(['Owen', 'now.png']);
  expect(sender({})).toEqual(['Owen T.', 'known.png']);
  // Sender 4 is neither a member nor in the cache, so the fallbacks remain.
  expect(sender({ sender_id: 4 })).toEqual(['Unknown', '']);
});

test('a time without a zone is UTC', () => {
  // Depending on the runtime's locale data, the space before PM may be a narrow no-break one, so
  // it is made plain before comparing.
  expect(formatTime('2026-03-04 15:05:00').replace(/\s/, ' ')).toBe('3:05 PM');
  expect(formatTime('')).toBe('');
});

test('a reply in a thread', () => {
  const reply = { id: 4, sender_info: { name: 'Hana', profile_image: 'h.png' }, message: 'Yes' };
  expect(transformThreadMessage(reply)).toMatchObject({
    id: '4',
    name: 'Hana',
    avatar: 'h.png',
    status: 'sent',
  });
  const files = { ...reply, message: 'Sent 2 files.', attachments: [file('a.pdf'), file('b.pdf')] };
  // Two empty objects check only that there are two attachments, since arrays must match in
  // length.
  expect(transformThreadMessage(files)).toMatchObject({ message: '', attachments: [{}, {}] });
  // `deleted_at` alone marks the reply as deleted, without `is_deleted`.
  expect(transformThreadMessage({ ...reply, deleted_at: '2026-03-02 09:00:00' })).toMatchObject({
    message: 'This message was deleted',
    status: 'read',
  });
});

// The row with both a new picture and a new name pins down that text and kind are chosen
// separately: the sentence prefers the name, while the kind is the picture's because "name" is not
// among `updated_fields`.
test.each([
  [
    { type: 'member_added', added_by_name: 'Owen', added_members: [{ name: 'Hana' }, { name: 'Leila' }] },
    'Owen added Hana, Leila to the channel',
    'member_added',
  ],
  [
    { type: 'member_removed', removed_by_name: 'Owen', removed_member_name: 'Hana' },
    'Owen removed Hana from the channel',
    'member_removed',
  ],
  [{ type: 'member_left', member_name: 'Hana' }, 'Hana left the channel', 'member_left'],
  [
    { type: 'group_updated', updated_fields: ['avatar'], new_name: 'Plans' },
    'Someone changed the channel name to "Plans"',
    'group_image_updated',
  ],
  [
    { type: 'group_updated', updated_fields: ['image'] },
    'Someone changed the channel photo',
    'group_image_updated',
  ],
  [{ type: 'other', message: 'Ready text' }, 'Ready text', 'group_created'],
])('a line about %j', (event, text, message_type) => {
  expect(groupEventText({ group_id: 501, ...event })).toBe(text);
  expect(buildSystemMessage({ group_id: 501, ...event })).toMatchObject({ message: text, message_type });
});
