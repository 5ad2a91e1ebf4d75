/*
 * Pins down which chat is opened, remembered and stepped to, with two channels and two colleagues
 * of one name as the lists. The first table feeds an earlier selection through restored, the test
 * in the middle sends selections through localStorage and back, and the last table walks the
 * entries with neighbourOf. All of them share the same fixtures, so a change to their order or ids
 * changes the expected results in both tables.
 */
import { beforeEach, expect, test } from 'vitest';
import { dmConversationOf, groupConversationOf } from '../data/records/conversation';
import { keepSelection, neighbourOf, readSelection, restored, type Selection } from './selection';

/**
 * It stands first on purpose: at a first visit a channel that was left is passed over, so the
 * result has to be channel 2. It can still be kept open or stepped to.
 */
const LEFT = groupConversationOf({ id: 1, name: 'winter', membership_status: 'left' });
const GENERAL = groupConversationOf({ id: 2, name: 'general' });
const YUSUF = dmConversationOf({ id: 5, name: 'Yusuf' });
const OTHER_YUSUF = dmConversationOf({ id: 6, name: 'Yusuf' });
const ME = 9;

/**
 * Channels before colleagues gives the circle of the last table: 1, 2, dm_5_9, dm_6_9.
 */
const ALL = { groups: [LEFT, GENERAL], conversations: [YUSUF, OTHER_YUSUF] };
const PEOPLE = { groups: [], conversations: ALL.conversations };

test.each<[string, Selection, typeof ALL, Selection, begunIn?: string]>([
  ['the first channel at the first visit', {}, ALL, { groupId: 2, name: 'general' }],
  ['the first colleague where there is no channel', {}, PEOPLE, { conversationId: 'dm_5_9', name: 'Yusuf' }],
  [
    'the chat of a half-written message at the first visit',
    {},
    ALL,
    { conversationId: 'dm_5_9', name: 'Yusuf' },
    'Yusuf',
  ],
  ['what was open', { groupId: 1, name: 'winter' }, ALL, { groupId: 1, name: 'winter' }],
  ['nothing when that is gone', { groupId: 3, name: 'tea' }, ALL, {}],
  [
    'the colleague who was meant, whatever the name',
    { conversationId: 'dm_6_9', name: 'Y.' },
    ALL,
    { conversationId: 'dm_6_9', name: 'Y.' },
  ],
  ['nobody when the colleague is gone', { conversationId: 'dm_7_9' }, ALL, {}],
  ['what was open while its list is empty', { groupId: 3 }, PEOPLE, { groupId: 3 }],
])('opens %s', (_, before, lists, after, begunIn) => {
  // Without begunIn the callback matches no entry, and the first one left is taken. With 'Yusuf'
  // both colleagues match, and the earlier one, dm_5_9, wins.
  expect(restored(before, lists, ME, ({ name }) => name === begunIn)).toEqual(after);
});

beforeEach(() => localStorage.clear());

test('the open chat is kept in four texts', () => {
  keepSelection({ groupId: 12, name: 'general' });
  expect({ ...localStorage }).toEqual({ chat_selectedGroupId: '12', chat_selectedChannel: 'general' });
  keepSelection({ conversationId: 'dm_5_9', name: 'Yusuf' });
  // The whole storage is compared, so a channel key left over from the selection before would fail
  // here.
  expect({ ...localStorage }).toEqual({ chat_selectedConversationId: 'dm_5_9', chat_selectedDM: 'Yusuf' });
  expect(readSelection()).toEqual({ conversationId: 'dm_5_9', name: 'Yusuf' });
  keepSelection({});
  expect(localStorage).toHaveLength(0);
});

test.each<[Selection, 1 | -1, Selection]>([
  [{ groupId: 1 }, 1, { groupId: 2, name: 'general' }],
  [{ groupId: 1 }, -1, { conversationId: 'dm_6_9', name: 'Yusuf' }],
  [{ conversationId: 'dm_6_9' }, 1, { groupId: 1, name: 'winter' }],
  [{}, 1, { groupId: 1, name: 'winter' }],
  [{}, -1, { conversationId: 'dm_6_9', name: 'Yusuf' }],
])('from %o a step of %i leads to %o', (open, step, next) => {
  // From dm_6_9 at index 3 a step of 1 gives 4 % 4 = 0, which is winter. From index 0 a step of -1
  // gives -1, which at() reads as the last entry.
  expect(neighbourOf(open, [...ALL.groups, ...ALL.conversations], ME, step)).toEqual(next);
  expect(neighbourOf(open, [], ME, step)).toBeUndefined();
});
