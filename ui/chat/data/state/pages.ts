/** What the server's answers make of a chat. */
import { type ChatMessage, isSystemMessage, type TimelineItem } from '../records/message';
import { isSameId } from '../records/sender';
import type { ServerChatMessage, ServerPerson, ServerThreadReply } from '../records/server';
import { mapSystemMessage } from '../records/system-message';
import { instantOf } from '../records/times';
import { transformMessage } from '../records/transform-message';
import { transformThreadMessage } from '../records/transform-thread-message';
import type { MessagesPage } from '../requests/forms';
import { membersAfter } from './channels';
import { type Around, type Change, type Chat, type ChatId, inChat } from './chats';
import { ownRead } from './messages';
import { claimed } from './outbox';
import { pinsOf } from './pins';
import {
  hasMessage,
  indexOf,
  inMessage,
  inTimelines,
  isByOther,
  joined,
  numberOf,
  refreshed,
  sorted,
  takingOver,
} from './timeline';

const PAGE_SIZE = 20;

/** A message as the server answers to anyone who has sent it. */
export const rowIn = ({ threadOf }: ChatId, message: ServerChatMessage): ChatMessage =>
  threadOf ? transformThreadMessage(message as ServerThreadReply) : transformMessage(message);

export const rowsOf = (
  messages: readonly ServerChatMessage[] | undefined,
  members?: readonly ServerPerson[],
): ChatMessage[] => (messages ?? []).map((message) => transformMessage(message, members));

const momentOf = (item?: TimelineItem): number => (item ? instantOf(item.created_at) : Number.NaN);

/**
 * The messages of a page and the lines that stand among them. The server may send more lines than that: those before the
 * page come with the next one, those after `until` are here.
 */
function itemsOf(
  page: MessagesPage,
  members: readonly ServerPerson[] | undefined,
  until: number,
): TimelineItem[] {
  const rows = rowsOf(page.messages, members);
  const from = page.hasMore ? Math.min(...rows.map(momentOf)) : Number.NEGATIVE_INFINITY;
  const lines = page.lines.map(mapSystemMessage).filter((line) => {
    const moment = momentOf(line);
    return moment >= from && moment <= until;
  });
  return [...lines, ...rows];
}

/** What may be out of date once the server has given these copies. */
const stillOutdated = (
  { outdated }: Chat,
  copies: readonly TimelineItem[],
): ReadonlySet<string> | undefined => {
  if (!outdated) return undefined;
  const left = new Set(outdated);
  for (const { id } of copies) left.delete(id);
  return left.size > 0 ? left : undefined;
};

/**
 * The newest messages have come. They take the place of what is here, which may have gaps; what a list that is on the
 * screen has before them stays.
 */
export function latestLoaded(
  chat: Chat,
  page: MessagesPage,
  { groupId }: ChatId,
  me: number,
  loadedAt: number,
): Chat {
  // Those of a task are told apart from its messages.
  const { members = chat.members } = page;
  const pinned = pinsOf(page.pins);
  const newest = sorted(refreshed(chat.timeline, itemsOf(page, members, Number.POSITIVE_INFINITY)));
  // The lines of a channel have other ids where this window has made them.
  const first = newest.find((item) => !isSystemMessage(item));
  const joint = chat.latest === 'none' && first ? indexOf(chat.timeline, first.id) : -1;
  const ids = new Set(newest.map(({ id }) => id));
  const before = chat.timeline
    .slice(0, Math.max(0, joint))
    .filter((item) => !ids.has(item.id) && (!isSystemMessage(item) || momentOf(item) < momentOf(first)));
  const items = sorted([...before, ...newest]);
  // Anyone who has answered has read what was written before.
  const answer = items.findLast((item) => !isSystemMessage(item) && !isSameId(me, item.sender_id));
  const timeline = groupId || !answer ? items : ownRead(me, numberOf(answer.id))(items);
  const older = before.length > 0 ? chat.older : page.hasMore ? 'waiting' : 'none';
  return {
    key: chat.key,
    timeline,
    latest: 'none',
    older,
    outdated: before.length > 0 ? stillOutdated(chat, newest) : undefined,
    members: membersAfter(chat.members, members),
    pinned,
    loadedAt,
  };
}

const messageCount = (timeline: readonly TimelineItem[]): number =>
  timeline.filter(({ id, type }) => type !== 'system' && numberOf(id)).length;

/** The page that holds the message before the oldest one. */
export const nextPage = ({ timeline }: Chat): number => Math.floor(messageCount(timeline) / PAGE_SIZE) + 1;

export function olderLoaded(chat: Chat, page: MessagesPage): Chat {
  const oldest = momentOf(chat.timeline[0]);
  const items = itemsOf(page, chat.members, Number.isNaN(oldest) ? Number.POSITIVE_INFINITY : oldest);
  return {
    ...chat,
    timeline: joined(chat.timeline, items),
    older: page.hasMore ? 'waiting' : 'none',
    outdated: stillOutdated(chat, items),
  };
}

/** Messages that the server has after those that are here, or newer copies of these. */
export function newerLoaded(chat: Chat, messages: readonly ServerChatMessage[], me: number): Chat {
  const rows = rowsOf(messages, chat.members);
  const news = rows.filter((row) => isByOther(me)(row) && !hasMessage(chat.timeline, row.id));
  return {
    ...chat,
    timeline: joined(chat.timeline, rows),
    outdated: stillOutdated(chat, rows),
    ...(news.length > 0 && { unseen: [...(chat.unseen ?? []), ...news.map(({ id }) => id)] }),
  };
}

/** Newer copies of messages that are here. The server may have sent others with them, which stay away. */
export function copiesLoaded(chat: Chat, messages: readonly ServerChatMessage[]): Chat {
  const rows = rowsOf(messages, chat.members);
  const outdated = stillOutdated(chat, rows);
  const here = (timeline: readonly TimelineItem[]) => {
    const copies = new Map(refreshed(timeline, rows).map((row) => [row.id, row]));
    return timeline.map((item) => copies.get(item.id) ?? item);
  };
  return { ...inTimelines(chat, here), outdated };
}

/** A chat is heard a moment after it was opened: so soon only its last messages change, which are asked for anyway. */
const JUST_NOW = 10_000;

/** Everything that is here may have changed at the server. */
export function outdate(chat: Chat, now: number): Chat {
  if (now - (chat.loadedAt ?? 0) < JUST_NOW) return { ...chat, isStale: true };
  const messages = [...chat.timeline, ...(chat.around?.timeline ?? [])].filter(({ id }) => numberOf(id));
  return { ...chat, isStale: true, outdated: new Set(messages.map(({ id }) => id)) };
}

/** Shows the messages around one that is far back, or joins them to the newest where the two meet. */
export function aroundLoaded(chat: Chat, around: Around): Chat {
  const ids = new Set(chat.timeline.map(({ id }) => id));
  const isJoint = !chat.isStale && around.timeline.some(({ id }) => ids.has(id));
  if (isJoint) {
    const isOlder = momentOf(around.timeline[0]) <= momentOf(chat.timeline[0]);
    const older = isOlder ? around.older : chat.older;
    const timeline = joined(chat.timeline, around.timeline);
    return { ...chat, timeline, older, outdated: stillOutdated(chat, around.timeline), around: undefined };
  }
  const outdated = stillOutdated(chat, around.timeline);
  if (around.newer !== 'none') return { ...chat, around, outdated };
  const { timeline, older } = around;
  return { ...chat, timeline, older, latest: 'none', isStale: false, outdated, around: undefined };
}

/** Own messages that an answer holds are no longer on their way. They stand in the rows under which they were sent. */
export const copiesFound =
  (id: ChatId, timeline: readonly TimelineItem[], me: number): Change =>
  (state) => {
    let now = state;
    for (const item of timeline) {
      if (now.outbox.length === 0) break;
      if (isSystemMessage(item) || !isSameId(me, item.sender_id)) continue;
      const [outbox, entry] = claimed(now.outbox, id, item);
      if (!entry) continue;
      const inItsRow = (message: ChatMessage) => takingOver(entry.row, message);
      now = inChat({ ...now, outbox }, id, (chat) => inMessage(chat, item.id, inItsRow));
    }
    return now;
  };
