/** What the reader of a chat has seen, and what is new. Rows are known by their keys. */
import { rowKeyOf, type TimelineItem } from '../../data/records/message';
import { isByOther } from '../../data/state/timeline';

type Rows = readonly TimelineItem[];

export interface Reading {
  /** The last message of somebody else when this was told of the messages; empty where there was none. */
  last?: string;
  /** Above it stands "New Messages". */
  firstNew?: string;
  /** How many messages were unread when the chat was opened, and the last of them. */
  unread?: number;
  lastUnread?: string;
  /** How many messages have come since the reader saw the end, also before the chat was opened. */
  missed: number;
  /** How many of them the reader has gone to look at. */
  visited: number;
  /** The reader has seen the end since the last message of somebody else. */
  hasRead: boolean;
}

export const BEGINNING: Reading = { missed: 0, visited: 0, hasRead: false };

/** The oldest of the unread messages, once it is loaded. */
function firstUnread(rows: Rows, { unread = 0, lastUnread }: Reading, me: number): string | undefined {
  const end = rows.findLastIndex((row) => rowKeyOf(row) === lastUnread);
  const first = rows
    .slice(0, end + 1)
    .filter(isByOther(me))
    .at(-unread);
  return unread && first ? rowKeyOf(first) : undefined;
}

interface Now {
  me: number;
  /** By the list of chats, where it may be gone before the messages are here. */
  unread: number;
  /** The end is on the screen, and the reader is there. */
  isSeen: boolean;
}

/** The messages are these now. */
export function followed(reading: Reading, rows: Rows, { me, unread, isSeen }: Now): Reading {
  let next = reading;
  if (unread && !next.unread && !next.hasRead)
    // What has come since the opening is counted below.
    next = { ...next, unread, missed: next.last === undefined ? unread : next.missed };
  const last = rows.at(-1);
  if (!last) return next;
  if (next.unread && !next.lastUnread) next = { ...next, lastUnread: rowKeyOf(last) };
  const seed = next.firstNew ? undefined : firstUnread(rows, next, me);
  if (seed) next = { ...next, firstNew: seed };
  // They may come above a row that waits to be sent.
  const ofOthers = rows.filter(isByOther(me));
  const newest = ofOthers.at(-1);
  const key = newest ? rowKeyOf(newest) : '';
  if (key === next.last) return next;
  const seen = ofOthers.findLastIndex((row) => rowKeyOf(row) === next.last);
  const isOtherList = seen < 0 && next.last !== '';
  const [first, ...others] = isOtherList ? [] : ofOthers.slice(seen + 1);
  const wasOpen = next.last !== undefined;
  next = { ...next, last: key };
  // So much has come that nothing of before is left: it is to be read, but none of it can be called the first.
  if (isOtherList && wasOpen && newest) return { ...next, hasRead: false };
  if (!first) return next;
  return {
    ...next,
    missed: isSeen ? next.missed : next.missed + 1 + others.length,
    firstNew: next.hasRead || !next.firstNew ? rowKeyOf(first) : next.firstNew,
    hasRead: false,
  };
}

/** The reader has seen the end. "New Messages" stays where it is. */
export const read = (reading: Reading): Reading => ({
  ...reading,
  missed: 0,
  visited: 0,
  hasRead: true,
});

/** The reader goes to what they have missed. */
export const visited = (reading: Reading): Reading => ({ ...reading, visited: reading.missed });

/** The reader goes on with something else. What was unread at the opening stays marked for them. */
export const returned = (reading: Reading): Reading =>
  reading.unread ? reading : { ...reading, firstNew: undefined };

/** The reader has answered. */
export const answered = (reading: Reading): Reading => ({
  ...reading,
  unread: undefined,
  lastUnread: undefined,
  firstNew: undefined,
  visited: reading.missed,
});

/** The reader keeps the last message of somebody else for later. */
export const kept = (reading: Reading, rows: Rows, me: number): Reading => {
  const last = rows.findLast(isByOther(me));
  return last ? { ...reading, firstNew: rowKeyOf(last) } : reading;
};
