/*
 * Checks what `sectionsOf` puts into its four sections and in which order, and that `chatsInOrder`
 * leads through the same chats without the limit. Numbered lists serve for the counting, and two
 * small fixed lists for the order and the tabs. Results are compared as names joined by blanks, so
 * one string shows both order and membership.
 */
import { expect, test } from 'vitest';
import { dmConversationOf, groupConversationOf } from '../../data/records/conversation';
import type { PresenceStatus } from '../../data/state/presence';
import { chatsInOrder, type ListTab, sectionsOf } from './sections';

/**
 * Numbers start at 1, so `c1` is the first made and also has the id 1.
 */
const many = <T>(count: number, make: (n: number) => T): T[] =>
  Array.from({ length: count }, (_, n) => make(n + 1));

/** Channels c1 …; `unread` of them, the later ones, hold something new. */
const channels = (unread: number, read: number) =>
  many(read + unread, (id) =>
    groupConversationOf({ id, name: `c${id}`, unread_count: id > read ? 1 : 0, membership_status: 'active' }),
  );
/**
 * The unread ones come last here too. Were they first already, the test could not tell whether
 * they are moved to the front.
 */
const colleagues = (unread: number, read: number) =>
  many(read + unread, (id) => dmConversationOf({ id, name: `d${id}`, unread_count: id > read ? 1 : 0 }));

const offline = (): PresenceStatus => 'offline';
const names = (entries: readonly { name: string }[]) => entries.map(({ name }) => name).join(' ');

// With 12 unread the channels stop at 10, but the direct messages show all 12, as unread ones pass
// the limit there. With 3 unread, 7 read ones fill up the ten.
test.each([
  { unread: 12, read: 5, inChannels: [10, 0], inMessages: [12, 0] },
  { unread: 3, read: 20, inChannels: [3, 7], inMessages: [3, 7] },
  { unread: 0, read: 2, inChannels: [0, 2], inMessages: [0, 2] },
])('at first $unread unread and $read read ones show as few as help', ({ unread, read, ...shown }) => {
  const lists = { groups: channels(unread, read), conversations: colleagues(unread, read) };
  // Gives the number of entries before the first read one, and of those from there on. It tells
  // unread from read only because the unread ones stand in front.
  const count = (entries: readonly { unreadCount?: number }[]) => {
    const fresh = entries.findIndex(({ unreadCount }) => !unreadCount);
    // No read entry was found, so all that are shown are unread.
    return fresh < 0 ? [entries.length, 0] : [fresh, entries.length - fresh];
  };
  const sections = sectionsOf(lists, 'All', '', offline);
  expect(count(sections.channels)).toEqual(shown.inChannels);
  expect(count(sections.directMessages)).toEqual(shown.inMessages);
  // A search lifts the limit, and the capital letter still finds `c1` and the others.
  expect(sectionsOf(lists, 'All', 'C', offline).channels).toHaveLength(unread + read);
  // A blank is sought as it stands, and does not count as a search.
  expect(sectionsOf(lists, 'All', ' ', offline).channels).toEqual([]);
});

test('the open chat and a channel that somebody was just added to are there past the limit', () => {
  const lists = { groups: channels(0, 20), conversations: colleagues(0, 20) };
  // Both stand behind the tenth place, at 15 and 18, so they can be shown only by being kept.
  const isKept = ({ name }: { name: string }) => ['c15', 'd18'].includes(name);
  const sections = sectionsOf(lists, 'All', '', offline, isKept);
  expect([sections.channels, sections.directMessages].map((entries) => entries.at(-1)?.name)).toEqual([
    'c15',
    'd18',
  ]);
  // The first ten and `c15`: what is kept comes on top of the limit and pushes nobody out.
  expect(sections.channels).toHaveLength(11);
});

/**
 * The second is pinned and has been left, so on the first tab it stands among the pinned and among
 * the former ones. The last has no name and is listed as "Channel".
 */
const GROUPS = [
  groupConversationOf({ id: 1, name: 'gauges', is_pinned: true, unread_count: 2 }),
  groupConversationOf({ id: 2, name: 'winter', is_pinned: true, membership_status: 'left' }),
  groupConversationOf({ id: 3, name: 'plants', is_deleted: true }),
  groupConversationOf({ id: 4, name: 'lunch', is_muted: true, unread_count: 3 }),
  groupConversationOf({ id: 5 }),
];
const PEOPLE = [
  dmConversationOf({ id: 7, name: 'Greta', last_message_time: '2026-03-01 10:00:00' }),
  dmConversationOf({ id: 8, name: 'Hana' }),
  dmConversationOf({ id: 9, name: 'Ida', last_message_time: '2026-03-02 10:00:00' }),
  dmConversationOf({ id: 10, name: 'Joost' }),
  dmConversationOf({ id: 11, name: 'Leila', is_pinned: true }),
  dmConversationOf({ id: 12, name: 'Mateus', unread_count: 1 }),
];

test.each<[ListTab, string, string, string, string]>([
  ['All', 'gauges winter Leila', 'lunch Channel', 'Mateus Ida Greta Joost Hana', 'winter plants'],
  ['Unread', '', 'gauges lunch', 'Mateus', ''],
  ['Pinned', '', 'gauges', 'Leila', ''],
  ['Muted', '', 'lunch', '', ''],
])('the tab "%s" has its sections', (tab, pinned, inChannels, directMessages, former) => {
  // Joost is away, the others are offline. Neither he nor Hana has a message time, so the status
  // alone puts him before her.
  const statusOf = (id: number) => (id === 10 ? 'away' : 'offline');
  const sections = sectionsOf({ groups: GROUPS, conversations: PEOPLE }, tab, '', statusOf);
  // `Object.values` follows the order in which `sectionsOf` writes its keys, and the columns of
  // the table rely on it.
  expect(Object.values(sections).map(names)).toEqual([pinned, inChannels, directMessages, former]);
});

test('the keys lead through the chats as they stand in the list, and through no former channel', () => {
  // Everybody is offline here, so Hana and Joost keep the order of the list. Winter is dropped
  // although it is pinned.
  const chats = chatsInOrder({ groups: GROUPS, conversations: PEOPLE }, offline);
  expect(names(chats)).toBe('gauges Leila lunch Channel Mateus Ida Greta Hana Joost');
});
