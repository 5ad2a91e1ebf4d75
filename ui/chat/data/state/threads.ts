/** What a message shows of the thread below it. */
import type { Id } from '../../../../bridge';
import type { ChatMessage, ThreadParticipant } from '../records/message';
import { isSameId } from '../records/sender';
import { instantOf } from '../records/times';
import { type Change, type ChatId, inChat } from './chats';

/** Adds a person who has replied, or the picture that was missing. */
export function mergeThreadParticipant(
  people: readonly ThreadParticipant[],
  person: ThreadParticipant | undefined,
): ThreadParticipant[] {
  const list = [...people];
  if (!person) return list;
  const index = list.findIndex(
    ({ id, name }) => isSameId(id, person.id) || (name !== '' && name === person.name),
  );
  const known = list[index];
  if (!known) return [...list, person];
  return known.avatar || !person.avatar ? list : list.with(index, { ...known, avatar: person.avatar });
}

export interface ThreadNews {
  threadId?: Id;
  /** How many replies there are now. Without it there is one more. */
  count?: number;
  /** Who has replied. */
  person?: ThreadParticipant;
  repliedAt?: string;
}

/** A thread has grown. News may come late: replies are never fewer for it. */
export const threadGrown =
  ({ threadId, count, person, repliedAt }: ThreadNews) =>
  (message: ChatMessage): ChatMessage => {
    const known = message.thread_count ?? 0;
    const last = message.thread_last_reply_at;
    const isLater = repliedAt && !(last && instantOf(repliedAt) <= instantOf(last));
    return {
      ...message,
      thread_count: Math.max(known, count ?? known + 1),
      thread_participants: mergeThreadParticipant(message.thread_participants ?? [], person),
      thread_last_reply_at: isLater ? repliedAt : last,
      threadId: threadId ?? message.threadId,
    };
  };

/** The replies were counted anew, as after one was taken back. */
export const threadCounted =
  (count: number, repliedAt?: string | null) =>
  (message: ChatMessage): ChatMessage =>
    message.thread_count === count
      ? message
      : {
          ...message,
          thread_count: count,
          thread_last_reply_at: repliedAt ?? message.thread_last_reply_at,
        };

/** An open thread was told how many replies there are. */
export const threadCountTold =
  (id: ChatId, reply_count: number | undefined): Change =>
  (state) =>
    inChat(state, id, (chat) =>
      reply_count === undefined || !chat.thread || chat.thread.reply_count === reply_count
        ? chat
        : { ...chat, thread: { ...chat.thread, reply_count } },
    );
