/** The order of a chat, and how copies of its messages come together. */
import { isOfDevice } from '../records/file-names';
import { type ChatMessage, isSystemMessage, type TimelineItem } from '../records/message';
import { isSameId } from '../records/sender';
import { instantOf } from '../records/times';
import { type Chat, changeAt } from './chats';

type Timeline = readonly TimelineItem[];

/** The server's number of a message; 0 for rows that it does not know. */
export const numberOf = (id: string): number => Number(id) || 0;

const momentOf = ({ created_at }: TimelineItem): number => instantOf(created_at) || 0;

/** By time. The server's times are whole seconds: within one, lines come first and messages in the order of their ids. */
function compare(one: TimelineItem, other: TimelineItem): number {
  const apart = momentOf(one) - momentOf(other);
  if (apart) return apart;
  const lines = Number(isSystemMessage(other)) - Number(isSystemMessage(one));
  return lines || numberOf(one.id) - numberOf(other.id);
}

export const sorted = (items: Timeline): Timeline => [...items].sort(compare);

/** Every message that arrives is looked for: a plain loop takes a third of the time. */
export function indexOf(timeline: Timeline, id: string): number {
  let index = timeline.length - 1;
  while (index >= 0 && timeline[index]?.id !== id) index--;
  return index;
}

export const hasMessage = (timeline: Timeline, id: string): boolean => indexOf(timeline, id) >= 0;

/** Puts an item that is not there yet in its place. */
export function insert(timeline: Timeline, item: TimelineItem): Timeline {
  const before = timeline.findLastIndex((other) => compare(other, item) <= 0);
  return timeline.toSpliced(before + 1, 0, item);
}

/**
 * The message as the server has it, in the row under which it is already shown: what is open in the row stays, and a
 * picture is not fetched that is on the screen.
 */
export function takingOver(row: ChatMessage, message: ChatMessage): ChatMessage {
  const { imageAttachment, attachments } = message;
  const taken: ChatMessage = { ...message, isNew: row.isNew };
  if (row.id !== message.id) taken.rowKey = row.rowKey ?? row.id;
  else if (row.rowKey) taken.rowKey = row.rowKey;
  if (imageAttachment && row.imageAttachment && isOfDevice(row.imageAttachment.src))
    taken.imageAttachment = row.imageAttachment;
  if (attachments)
    taken.attachments = attachments.map((attachment, index) => {
      const file_url = row.attachments?.[index]?.file_url;
      return file_url && isOfDevice(file_url) ? { ...attachment, file_url } : attachment;
    });
  return taken;
}

/** Puts a message in its place, unless it stands there already. */
export const withMessage = (timeline: Timeline, message: ChatMessage): Timeline =>
  hasMessage(timeline, message.id) ? timeline : insert(timeline, message);

/** Lines that tell of one event are no further apart than this. */
const ONE_EVENT_MS = 5000;

/** Puts a line of the channel in its place, unless another one tells of the same. */
export function withLine(timeline: Timeline, line: TimelineItem): Timeline {
  if (!isSystemMessage(line)) return timeline;
  const targetOf = (item: typeof line) => item.target_member_id ?? item.target_employee?.id;
  const target = targetOf(line);
  const isTold = timeline.some(
    (item) =>
      isSystemMessage(item) &&
      item.message_type === line.message_type &&
      Math.abs(momentOf(item) - momentOf(line)) < ONE_EVENT_MS &&
      (target === undefined || String(targetOf(item)) === String(target)),
  );
  return isTold ? timeline : insert(timeline, line);
}

/** The server's copies of messages, in the rows under which they are shown. */
export function refreshed(timeline: Timeline, items: Timeline): Timeline {
  const rows = new Map(timeline.map((item) => [item.id, item]));
  return items.map((item) => {
    const row = rows.get(item.id);
    if (!row || isSystemMessage(row) || isSystemMessage(item)) return item;
    const taken = takingOver(row, item);
    // A row is drawn again only when it changed.
    return JSON.stringify(taken) === JSON.stringify(row) ? row : taken;
  });
}

/** Adds what the server has before or after the messages that are there; its copies are newer. */
export function joined(timeline: Timeline, items: Timeline): Timeline {
  const ids = new Set(items.map(({ id }) => id));
  return sorted([...timeline.filter(({ id }) => !ids.has(id)), ...refreshed(timeline, items)]);
}

/** Changes a message wherever the chat shows it. */
export function inMessage(chat: Chat, id: string, change: (message: ChatMessage) => ChatMessage): Chat {
  const within = (timeline: Timeline) =>
    changeAt(timeline, indexOf(timeline, id), (item) => (isSystemMessage(item) ? item : change(item)));
  return inTimelines(chat, within);
}

export function inTimelines(chat: Chat, change: (timeline: Timeline) => Timeline): Chat {
  const timeline = change(chat.timeline);
  const around = chat.around && change(chat.around.timeline);
  if (timeline === chat.timeline && around === chat.around?.timeline) return chat;
  return {
    ...chat,
    timeline,
    ...(chat.around && around && { around: { ...chat.around, timeline: around } }),
  };
}

/** The highest number of a message. By their times another one may be the last: servers' clocks are apart, and corrected. */
export const newestOf = (timeline: Timeline): number =>
  timeline.reduce((highest, { id }) => Math.max(highest, numberOf(id)), 0);

/** Chooses the messages of everybody else. */
export const isByOther =
  (me: number) =>
  (item: TimelineItem): item is ChatMessage =>
    !isSystemMessage(item) && item.sender_id !== undefined && !isSameId(me, item.sender_id);
