/** Answers to a message that stand beside the chat. */
import type { Message, Thread } from '../../demo/messages';
import { type EmployeeContext, type Endpoints, found, page } from '../../server/endpoints';
import { serverTime } from '../../time';
import { cardOf } from '../people';
import { groupChat, mayRead, readableMessage } from './chats';
import { messageRecord } from './message-record';
import { isUnread, markRepliesRead } from './read-marks';
import { repliesOf, summaryOf } from './thread-summary';

/**
 * Threads on a page, and below it replies on a page, unless `per_page` gives a number other than
 * 0.
 */
const PAGE = 15;
const REPLIES = 20;
/** Replies on the card of a thread. */
const LATEST = 2;
/**
 * How many of the newest replies come along when a message is asked for its thread.
 */
const PREVIEW = 10;

/**
 * The thread as the asking employee sees it: the unread count and the message records depend on
 * `me`, while the participants and their reading times are the same for everybody.
 */
export function threadRecord({ records, me }: EmployeeContext, thread: Thread) {
  const parent = found(records.messages, thread.parent);
  const replies = repliesOf(records, thread);
  // The latest time at which the employee read one of the replies. A reply they have not read, or
  // wrote themselves, counts as 0; if nothing higher is found, the answer is null and not a date
  // in 1970.
  const lastRead = (employee: number) => {
    const times = replies.map(({ readers }) => Number(readers.get(employee) ?? 0));
    const last = Math.max(...times);
    return last ? serverTime(new Date(last)) : null;
  };
  // The author of the parent comes first, then those who replied, in the order of their first
  // reply. Authors of deleted replies stay in, unlike in the `repliers` of the summary.
  const participants = new Set([parent.sender, ...replies.map(({ sender }) => sender)]);
  // The first three fields are defaults. `summaryOf` gives null once the replies were all taken
  // back, and spreading null adds nothing, so the zero and the empty list remain. Placed after the
  // spread, they would overwrite the real numbers.
  return {
    reply_count: 0,
    last_reply_at: null,
    repliers: [],
    ...summaryOf(records, thread),
    id: thread.id,
    parent_message_id: parent.id,
    parent_message: messageRecord(records, parent, me.id),
    unread_count: replies.filter((reply) => isUnread(reply, me.id)).length,
    latest_replies: replies
      .filter(({ deleted }) => !deleted)
      .slice(-LATEST)
      .map((reply) => messageRecord(records, reply, me.id)),
    participant_employees: [...participants].map((id) => ({
      ...cardOf(records, id),
      pivot: { last_read_at: lastRead(id) },
    })),
    created_at: serverTime(thread.at),
  };
}

/** Those with replies, the latest first. */
function list(context: EmployeeContext, threads: Thread[]): object {
  const { records, query } = context;
  // Ids are handed out in rising order, so the id of the last reply still standing serves as its
  // age. 0 means that none is left, and `filter` drops such a thread.
  const lastReply = (thread: Thread) =>
    repliesOf(records, thread).findLast(({ deleted }) => !deleted)?.id ?? 0;
  // Threads whose last replies are 40, 0 and 55 come out as 55, 40. `filter` also makes the copy
  // that `sort` rearranges, so the order of the records is untouched.
  const latestFirst = threads.filter(lastReply).sort((one, other) => lastReply(other) - lastReply(one));
  const { data, ...pages } = page(latestFirst, query.page, Number(query.per_page) || PAGE);
  return {
    status: true,
    data: { threads: { data: data.map((thread) => threadRecord(context, thread)), ...pages } },
  };
}

/**
 * A thread has no access rule of its own: whoever may read the parent may read it. The result of
 * `readableMessage` is dropped, as the call is there to stop the request.
 */
export function threadNamed(context: EmployeeContext): Thread {
  const thread = found(context.records.threads, context.params.id);
  readableMessage(context, thread.parent);
  return thread;
}

export const threads: Endpoints<EmployeeContext> = {
  'GET /chat/groups/:id/threads': (context) => {
    const { records, params } = context;
    const { group } = groupChat(context, params.id);
    // A thread does not say to which group it belongs; that is found through its parent, with a
    // set so that the messages are gone through only once.
    const inGroup = new Set(
      records.messages.filter((message) => message.group === group?.id).map(({ id }) => id),
    );
    return list(
      context,
      records.threads.filter(({ parent }) => inGroup.has(parent)),
    );
  },

  /** Those in which the employee has written, or that answer a message of theirs. */
  'GET /chat/threads': (context) => {
    const { records, me } = context;
    // Having written is not enough: the message must still be readable, so a chat that the
    // employee can no longer read brings no threads.
    const isMine = (message: Message) => message.sender === me.id && mayRead(records, me, message);
    return list(
      context,
      records.threads.filter((thread) =>
        [found(records.messages, thread.parent), ...repliesOf(records, thread)].some(isMine),
      ),
    );
  },

  'GET /chat/threads/:id': (context) => ({
    status: true,
    data: { thread: threadRecord(context, threadNamed(context)) },
  }),

  'GET /chat/threads/:id/replies': (context) => {
    const { records, me, query } = context;
    // Deleted replies are kept in this list, and so are they in the preview below, whereas
    // `latest_replies` leaves them out.
    const replies = repliesOf(records, threadNamed(context));
    const { data, ...pages } = page(replies, query.page, Number(query.per_page) || REPLIES);
    return {
      status: true,
      data: { replies: { data: data.map((reply) => messageRecord(records, reply, me.id)), ...pages } },
    };
  },

  'GET /chat/messages/:id/thread': (context) => {
    const { records, me, params } = context;
    const message = readableMessage(context, params.id);
    // At most the first thread of a message is looked up. Without one the answer has the same
    // fields with empty values, so a client need not tell the two apart by shape.
    const thread = records.threads.find(({ parent }) => parent === message.id);
    if (!thread)
      return { status: true, data: { has_thread: false, thread: null, unread_count: 0, reply_preview: [] } };
    const record = threadRecord(context, thread);
    // Taken from the end but still the oldest first: of 12 replies, the third to the twelfth.
    const reply_preview = repliesOf(records, thread)
      .slice(-PREVIEW)
      .map((reply) => messageRecord(records, reply, me.id));
    return {
      status: true,
      data: { has_thread: true, thread: record, unread_count: record.unread_count, reply_preview },
    };
  },

  'POST /chat/threads/:id/read': (context) => {
    // `threadNamed` runs first, so nothing is marked in a thread whose parent the employee may not
    // read.
    markRepliesRead(context, repliesOf(context.records, threadNamed(context)));
    return { status: true };
  },

  'POST /chat/threads/mark-all-read': (context) => {
    const { records, me } = context;
    // Must be collected before the marking, after which `isUnread` would no longer pick these
    // replies out. The answer counts threads and not replies: five unread replies in two threads
    // give 2.
    const unread = records.messages.filter((reply) => reply.thread !== null && isUnread(reply, me.id));
    const threads = new Set(unread.map(({ thread }) => thread));
    markRepliesRead(context, unread);
    return { status: true, data: { threads_marked: threads.size } };
  },
};
