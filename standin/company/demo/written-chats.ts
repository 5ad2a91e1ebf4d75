/** Makes messages, threads, pins and lines of the conversations as they are written down. */
import { minutesAfter } from '../time';
import { type ChannelLine, channels } from './channels';
import { conversations } from './chats';
import { attachmentOf } from './chats/files';
import { type Conversation, minutesAgo, type Written } from './chats/written';
import { type Message, newMessage, type Pin, type Thread } from './messages';

/** The first id of each kind. */
const FIRST = { message: 2001, thread: 3001, pin: 3501, line: 3701 };

/**
 * Keeps the written form beside the message made from it, because threads and pins can be worked
 * out only once all ids are given.
 */
interface Draft {
  said: Written;
  message: Message;
  /** What it answers in a thread. */
  parent?: Message;
}

/** Replies as late as this are news to Ines. */
const NEWS_MINUTES = 10;
/**
 * Both of her employee ids, one for each company.
 */
const INES = [101, 203];

/** All that was ever written, with the threads, pins and lines that belong to it; the oldest first. */
export function writtenChats(now: Date) {
  const groups = channels(now);
  // The written times count back from now, so the conversations stay equally recent whenever they
  // are made.
  const timeOf = (at: string) => minutesAfter(now, -minutesAgo(at));

  // Makes one message, for a channel when `place` is a number and for a direct chat when it is a
  // list of people.
  const draft = (said: Written, place: Conversation['with'], isNews: boolean): Message => {
    const group = groups.find(({ id }) => id === place);
    const members = typeof place === 'number' ? (group?.members ?? []) : place;
    const at = timeOf(said.at);
    // The sender is not among the readers. The others have read the message the moment it was
    // sent, except Ines when it is news: null marks it as unread.
    const readers = members
      .filter((id) => id !== said.by)
      .map((id): [number, Date | null] => [id, isNews && INES.includes(id) ? null : at]);
    const attachments = (said.files ?? []).map(attachmentOf);
    const { forwards } = said;
    const text = said.text ?? '';
    // The id stays 0 until everything is sorted. A direct message goes to the first member who is
    // not the sender, and to null if there is none. Several attachments make the type
    // `attachment`, a single one lends its own type, and none makes it `text`. A forwarded message
    // carries its text twice, once as its own and once in the origin.
    return newMessage({
      id: 0,
      sender: said.by,
      group: group?.id ?? null,
      receiver: group ? null : (members.find((id) => id !== said.by) ?? null),
      text,
      type: attachments.length > 1 ? 'attachment' : (attachments[0]?.type ?? 'text'),
      attachments,
      at,
      readers: new Map(readers),
      reactions: (said.reactions ?? []).flatMap(([emoji, by, custom = null]) =>
        by.map((employee) => ({ employee, emoji, custom })),
      ),
      edited: said.edited ?? false,
      deleted: said.deleted ? at : null,
      forwarded: forwards
        ? {
            message: null,
            sender: forwards.by,
            group: forwards.group ?? null,
            text,
            caption: forwards.caption ?? '',
          }
        : null,
    });
  };

  const drafts = conversations.flatMap(({ with: place, messages, unread = 0 }) =>
    messages.flatMap((said, index): Draft[] => {
      // The last `unread` messages are news: of five with `unread` 2, those at index 3 and 4.
      const message = draft(said, place, index >= messages.length - unread);
      // Replies do not count towards `unread`; their age decides. One from 9 minutes ago is news,
      // one from 10 is not.
      const replies = (said.replies ?? []).map((reply) => ({
        said: reply,
        message: draft(reply, place, minutesAgo(reply.at) < NEWS_MINUTES),
        parent: message,
      }));
      // The message stands before its replies, and as the sort is stable it stays there when their
      // times are equal.
      return [{ said, message }, ...replies];
    }),
  );
  // Ids grow with time, as clients expect who ask for what came after one.
  drafts.sort((one, other) => one.message.at.getTime() - other.message.at.getTime());
  // Sets the ids on the message objects themselves, so each `parent` has its final id too. Threads
  // and pins copy these ids and must come after this step.
  for (const [index, { message }] of drafts.entries()) message.id = FIRST.message + index;

  // A thread begins with its earliest reply, which gives it creator and time. This relies on the
  // drafts being sorted by now.
  const threads: Thread[] = [];
  for (const { message, parent } of drafts) {
    if (!parent) continue;
    // Compares ids, which would all be 0 before the numbering above.
    let thread = threads.find((begun) => begun.parent === parent.id);
    if (!thread) {
      thread = {
        id: FIRST.thread + threads.length,
        parent: parent.id,
        creator: message.sender,
        at: message.at,
      };
      threads.push(thread);
    }
    // Only the replies are marked with the thread; the message they answer is found through
    // `parent`.
    message.thread = thread.id;
  }

  // Each employee in `pinned` gets a pin of their own, three minutes after the message.
  const pins = drafts.flatMap(({ said, message }) =>
    (said.pinned ?? []).map((employee) => ({
      message: message.id,
      employee,
      at: minutesAfter(message.at, 3),
    })),
  );
  // `lines` may be written only for a conversation whose `with` is a channel id, because `Number`
  // makes NaN of a list of two people.
  const lines = conversations.flatMap(({ with: group, lines = [] }) =>
    lines.map(({ by, at, type, text, target = null }) => ({
      group: Number(group),
      type,
      text,
      at: timeOf(at),
      actor: by,
      target,
      metadata: {},
    })),
  );
  // Pins and lines are numbered last, in the order in which they were collected.
  return {
    messages: drafts.map(({ message }) => message),
    threads,
    pins: pins.map((pin, index): Pin => ({ id: FIRST.pin + index, ...pin })),
    channelLines: lines.map((line, index): ChannelLine => ({ id: FIRST.line + index, ...line })),
  };
}
