/** What the server's answers make of a chat. */
import { type ChatMessage, isSystemMessage, type TimelineItem } from '../records/message';
import { isSameId } from '../records/sender';
import type { ServerChatMessage, ServerPerson, ServerThreadReply } from '../records/server';
import { mapSystemMessage } from '../records/system-message';
import { instantOf } from '../records/times';
import { transformMessage } from '../records/transform-message';
import { transformThreadMessage } from '../records/transform-thread-message';
import type { MessagesPage } from '../requests/messages';
import { membersAfter } from './channels';
import type { Around, Change, Chat, ChatId } from './chats';
import { ownRead } from './messages';
import { claimed } from './outbox';
import { pinsOf } from './pins';
import { indexOf, joined, newestOf, numberOf, refreshed, sorted } from './timeline';

const PAGE_SIZE = 20;

/** A message as the server answers to anyone who has sent it. */
export const rowIn = ({ threadOf }: ChatId, message: ServerChatMessage): ChatMessage =>
  threadOf ? transformThreadMessage(message as ServerThreadReply) : transformMessage(message);

export const rowsOf = (
  messages: readonly ServerChatMessage[] | undefined,
  members?: readonly ServerPerson[],
): ChatMessage[] => (messages ?? []).map((message) => transformMessage(message, members));

const hasMore = ({ messages }: MessagesPage): boolean =>
  (messages?.current_page ?? 1) < (messages?.last_page ?? 1);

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
  const rows = rowsOf(page.messages?.data, members);
  const from = hasMore(page) ? Math.min(...rows.map(momentOf)) : Number.NEGATIVE_INFINITY;
  const lines = (page.system_messages ?? []).map(mapSystemMessage).filter((line) => {
    const moment = momentOf(line);
    return moment >= from && moment <= until;
  });
  return [...lines, ...rows];
}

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
  const pinned = pinsOf(page.pinned_messages);
  const newest = sorted(refreshed(chat.timeline, itemsOf(page, members, Number.POSITIVE_INFINITY)));
  const [first] = newest;
  const joint = chat.latest === 'none' && first ? indexOf(chat.timeline, first.id) : -1;
  const items = joint > 0 ? [...chat.timeline.slice(0, joint), ...newest] : newest;
  // Anyone who has answered has read what was written before.
  const answer = items.findLast((item) => !isSystemMessage(item) && !isSameId(me, item.sender_id));
  const timeline = groupId || !answer ? items : ownRead(me, numberOf(answer.id))(items);
  const older = joint > 0 ? chat.older : hasMore(page) ? 'waiting' : 'none';
  return {
    key: chat.key,
    timeline,
    latest: 'none',
    older,
    members: membersAfter(chat.members, members),
    pinned,
    loadedAt,
    loadedUntil: newestOf(timeline),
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
    older: hasMore(page) ? 'waiting' : 'none',
  };
}

/** Messages that the server has after those that are here, or newer copies of these. */
export const newerLoaded = (chat: Chat, messages: readonly ServerChatMessage[] | undefined): Chat => ({
  ...chat,
  timeline: joined(chat.timeline, rowsOf(messages, chat.members)),
});

/** Shows the messages around one that is far back, or joins them to the newest where the two meet. */
export function aroundLoaded(chat: Chat, around: Around): Chat {
  const ids = new Set(chat.timeline.map(({ id }) => id));
  const isJoint = !chat.isStale && around.timeline.some(({ id }) => ids.has(id));
  if (isJoint) {
    const isOlder = momentOf(around.timeline[0]) <= momentOf(chat.timeline[0]);
    const older = isOlder ? around.older : chat.older;
    return { ...chat, timeline: joined(chat.timeline, around.timeline), older, around: undefined };
  }
  if (around.newer !== 'none') return { ...chat, around };
  const { timeline, older } = around;
  return { ...chat, timeline, older, latest: 'none', isStale: false, around: undefined };
}

/** Own messages that an answer holds are no longer on their way. */
export const copiesFound =
  (id: ChatId, timeline: readonly TimelineItem[], me: number): Change =>
  (state) => {
    let { outbox } = state;
    if (outbox.length === 0) return state;
    for (const item of timeline)
      if (!isSystemMessage(item) && isSameId(me, item.sender_id)) [outbox] = claimed(outbox, id, item);
    return outbox === state.outbox ? state : { ...state, outbox };
  };
