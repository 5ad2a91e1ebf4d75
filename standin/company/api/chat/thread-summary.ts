/** What a message shows of the answers to it. */
import type { Message, Thread } from '../../demo/messages';
import type { Records } from '../../records';
import { serverTime } from '../../time';
import { cardOf } from '../people';

/** The oldest first. */
export const repliesOf = ({ messages }: Records, { id }: Thread): Message[] =>
  messages.filter(({ thread }) => thread === id);

/** The id under which the chat shows a message: a reply is found at the message it answers. */
export const shownAt = ({ threads }: Records, { id, thread }: Message): number =>
  threads.find((candidate) => candidate.id === thread)?.parent ?? id;

/** The thread's numbers, without the replies that were taken back; null when none is left. */
export function summaryOf(records: Records, thread: Thread) {
  const replies = repliesOf(records, thread).filter(({ deleted }) => !deleted);
  const last = replies.at(-1);
  if (!last) return null;
  const repliers = [...new Set(replies.map(({ sender }) => sender))];
  return {
    id: thread.id,
    reply_count: replies.length,
    participant_count: repliers.length,
    last_reply_at: serverTime(last.at),
    repliers: repliers.map((id) => cardOf(records, id)),
  };
}

/** The fields by which a message says how it belongs to a thread. */
export function threadFields(records: Records, message: Message): object {
  if (message.thread !== null)
    return { parent_message_id: shownAt(records, message), thread_id: message.thread, has_thread: false };
  const thread = records.threads.find(({ parent }) => parent === message.id);
  const thread_info = thread && summaryOf(records, thread);
  if (!thread_info) return { parent_message_id: null, thread_id: null, has_thread: false };
  return { parent_message_id: null, thread_id: thread.id, has_thread: true, thread_info };
}
