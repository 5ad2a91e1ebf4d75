/** What the conversation list shows, and in which order. */
import { plainLetters } from '../../../core/text';
import { type DmConversation, type GroupConversation, isFormer } from '../../data/records/conversation';
import { instantOf } from '../../data/records/times';
import type { PresenceStatus } from '../../data/state/presence';
import type { Entry } from '../chat-actions';
import type { Lists } from '../selection';

export type ListTab = 'All' | 'Unread' | 'Pinned' | 'Muted';

/** So many of each kind stand on the first tab, while nothing is searched. */
const MOST = 10;

const WEIGHT: Record<PresenceStatus, number> = { online: 2, away: 1, offline: 0 };

const isUnread = ({ unreadCount = 0 }: Entry): boolean => unreadCount > 0;

const KEPT: Record<Exclude<ListTab, 'All'>, (entry: Entry) => boolean> = {
  Unread: isUnread,
  Pinned: ({ isPinned }) => isPinned,
  Muted: ({ isMuted }) => isMuted,
};

export interface Sections {
  pinned: readonly Entry[];
  channels: readonly GroupConversation[];
  directMessages: readonly DmConversation[];
  former: readonly GroupConversation[];
}

export function sectionsOf(
  { groups, conversations }: Lists,
  tab: ListTab,
  search: string,
  statusOf: (employeeId: number) => PresenceStatus,
  /** Says which are shown however many there are. */
  isKept: (entry: Entry) => boolean = () => false,
  /** What stands beside the name of somebody whom it does not tell from others. */
  hintOf: (entry: Entry) => string | undefined = () => undefined,
): Sections {
  const sought = plainLetters(search);
  const matches = (entry: Entry): boolean =>
    [entry.name, hintOf(entry)].some((text) => text && plainLetters(text).includes(sought));
  const channels = groups.filter(matches);
  const active = channels.filter((group) => !isFormer(group));
  const colleagues = conversations.filter(matches);
  if (tab !== 'All')
    return {
      pinned: [],
      channels: active.filter(KEPT[tab]),
      directMessages: colleagues.filter(KEPT[tab]),
      former: [],
    };

  const most = search.trim() ? Number.POSITIVE_INFINITY : MOST;
  const others = active.filter(({ isPinned }) => !isPinned);
  const latest = colleagues
    .filter(({ isPinned }) => !isPinned)
    .sort(
      (one, other) =>
        (instantOf(other.lastMessageTime) || 0) - (instantOf(one.lastMessageTime) || 0) ||
        WEIGHT[statusOf(other.employeeId)] - WEIGHT[statusOf(one.employeeId)],
    );
  const inTurn = <E extends Entry>(entries: readonly E[]): E[] => [
    ...entries.filter(isUnread),
    ...entries.filter((entry) => !isUnread(entry)),
  ];
  return {
    pinned: [...channels, ...colleagues].filter(({ isPinned }) => isPinned),
    channels: inTurn(others).filter((entry, index) => index < most || isKept(entry)),
    directMessages: inTurn(latest).filter((entry, index) => index < most || isUnread(entry) || isKept(entry)),
    former: channels.filter(isFormer),
  };
}

/** Everything that can be written in, from the top of the list to its end. */
export function chatsInOrder(lists: Lists, statusOf: (employeeId: number) => PresenceStatus): Entry[] {
  const { pinned, channels, directMessages } = sectionsOf(lists, 'All', '', statusOf, () => true);
  return [...pinned, ...channels, ...directMessages].filter(
    (entry) => entry.type === 'dm' || !isFormer(entry),
  );
}

/** The names that several colleagues have. */
export function sharedNames(colleagues: readonly { name: string }[]): ReadonlySet<string> {
  const seen = new Set<string>();
  const shared = new Set<string>();
  for (const { name } of colleagues) (seen.has(name) ? shared : seen).add(name);
  return shared;
}
