/** How the API shows a message. */
import { assistants } from '../../demo/assistants';
import type { Message, Reaction } from '../../demo/messages';
import { mentionsIn } from '../../mentions';
import { known, type Records } from '../../records';
import { serverTime } from '../../time';
import { cardOf, readable } from '../people';
import { threadFields } from './thread-summary';

/**
 * Each value completes "Sent a …" in previewOf, so it must be a singular noun that fits after "a".
 * A type that is missing here would show up there as "undefined".
 */
const KINDS = {
  image: 'photo',
  video: 'video',
  voice: 'voice message',
  audio: 'voice message',
  pdf: 'file',
  file: 'file',
};

/** One line for lists and notices. */
export function previewOf(records: Records, { text, deleted, attachments }: Message): string {
  // Tested before anything else, so that text or files still held by a deleted message cannot
  // reach a list or notice.
  if (deleted) return 'This message was deleted';
  const [file] = attachments;
  // Text wins over files, and text of blanks alone counts as none. A blank message with one pdf
  // gives "Sent a file"; with a pdf and an image it gives "Sent 2 files", whatever their types.
  // With neither text nor file, the text still goes through readable.
  if (text.trim() || !file) return readable(records, text);
  return attachments.length > 1 ? `Sent ${attachments.length} files` : `Sent a ${KINDS[file.type]}`;
}

export function mentionRecords(records: Records, text: string): object[] {
  // The positions refer to the raw text that is passed in, where a mention holds an id, not to the
  // text with names that readable makes. An id that belongs to no employee yields an empty array,
  // which flatMap drops, so the entry vanishes instead of failing.
  return mentionsIn(text).flatMap(({ who, start, end }) => {
    const position = { position_start: start, position_end: end };
    if (who === 'all') return { type: 'all', ...position };
    const employee = records.employees.find(({ id }) => id === who);
    if (!employee) return [];
    const { email } = known(records.people, employee.person);
    return { type: 'user', employee: { ...cardOf(records, who), email }, ...position };
  });
}

/** One entry for each emoji, in the order in which they first came. */
export function reactionsSummary(records: Records, { reactions }: Message, reader?: number): object[] {
  // A Map keeps a key where it was first set, even when its value is replaced, and the order of
  // the result rests on that. A thumb, a heart and another thumb give two entries: thumb with
  // count 2, then heart with count 1.
  const byEmoji = new Map<string, Reaction[]>();
  for (const reaction of reactions)
    byEmoji.set(reaction.emoji, [...(byEmoji.get(reaction.emoji) ?? []), reaction]);
  // Without a reader, reacted_by_me is false throughout, since no employee's id equals undefined.
  return [...byEmoji].map(([emoji, given]) => ({
    emoji,
    custom_emoji: given[0]?.custom ?? null,
    count: given.length,
    reacted_by_me: given.some(({ employee }) => employee === reader),
    users: given.map(({ employee }) => cardOf(records, employee)),
  }));
}

/** One's own message is read once somebody has read it. */
const isRead = ({ sender, readers }: Message, reader: number | undefined) =>
  reader === undefined || reader === sender
    ? [...readers.values()].some((at) => at !== null)
    : readers.get(reader) !== null;

function forwardedFields(records: Records, { forwarded }: Message): object {
  if (!forwarded) return { is_forwarded: false };
  // Null stands for a message that came from a conversation of two; it is passed on as null,
  // without a lookup.
  const group = forwarded.group === null ? null : known(records.channels, forwarded.group);
  return {
    is_forwarded: true,
    caption: forwarded.caption || null,
    forwarded_from: {
      message_id: forwarded.message,
      sender: cardOf(records, forwarded.sender),
      group: group && { id: group.id, name: group.name },
      original_message: forwarded.text,
    },
  };
}

/** To an event that goes to everybody a message has no reader. */
export function messageRecord(records: Records, message: Message, reader?: number) {
  const { id, sender, group, receiver, text, type, attachments, at, edited, deleted } = message;
  // Employees and assistants share the sender field, so their ids must not overlap: an employee
  // with an assistant's id would appear as an agent.
  const assistant = assistants.find((one) => one.id === sender);
  // The single-file fields are filled for exactly one attachment. With two or more they are all
  // null, and a client has to read attachments.
  const file = attachments.length === 1 ? attachments[0] : undefined;
  return {
    id,
    sender_type: assistant ? 'agent' : 'employee',
    sender_id: sender,
    sender: {
      ...cardOf(records, sender),
      ...(assistant && { slug: assistant.slug, custom_icon_url: assistant.icon }),
    },
    ...(group === null ? { receiver_id: receiver } : { group_id: group }),
    message: deleted ? 'This message was deleted' : text,
    type,
    file_url: file?.file_url ?? null,
    file_name: file?.file_name ?? null,
    duration: file?.duration ?? null,
    attachments,
    created_at: serverTime(at),
    is_read: isRead(message, reader),
    is_edited: edited,
    is_deleted: deleted !== null,
    deleted_at: deleted && serverTime(deleted),
    ...threadFields(records, message),
    reactions_summary: reactionsSummary(records, message, reader),
    mentions_data: mentionRecords(records, text),
    ...forwardedFields(records, message),
  };
}
