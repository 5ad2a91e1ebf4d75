import type { Id } from '../../../../bridge';
import type { MessageStatus, ServerPerson, ThreadReply } from '../../data/records';
import { filesOf } from '../../data/records/files';
import { isSameId } from '../../data/records/sender';
import { instantOf } from '../../data/records/times';

/** Files that one person sends within so many milliseconds stand in one row. */
const TOGETHER = 5000;

/** A reply as it is shown. It may stand for several. */
export interface ReplyRow extends ThreadReply {
  /** The replies in the row, if there are several. */
  _mergedIds?: string[];
}

/** Whether a reply has nothing to say but to show the files of the row before it, or to be deleted like that. */
function belongsTo(row: ReplyRow, reply: ThreadReply): boolean {
  const isSilent = reply.is_deleted || (!reply.message.trim() && filesOf(reply).length > 0);
  return (
    isSilent &&
    !reply.voiceNote &&
    // What was taken back never takes along what was not.
    Boolean(row.is_deleted) === Boolean(reply.is_deleted) &&
    isSameId(row.sender_id, reply.sender_id) &&
    Math.abs(instantOf(reply.created_at) - instantOf(row.created_at)) < TOGETHER
  );
}

function joined(row: ReplyRow, reply: ThreadReply): ReplyRow {
  const _mergedIds = [...(row._mergedIds ?? [row.id]), reply.id];
  if (row.is_deleted) return { ...row, _mergedIds };
  const { imageAttachment, videoAttachment, fileAttachment, ...rest } = row;
  return { ...rest, attachments: [...filesOf(row), ...filesOf(reply)], _mergedIds };
}

/** Files that were sent one after another, and what was deleted at once, become one row. */
export function mergeThreadReplies(replies: readonly ThreadReply[]): ReplyRow[] {
  const rows: ReplyRow[] = [];
  for (const reply of replies) {
    const last = rows.at(-1);
    if (last && belongsTo(last, reply)) rows[rows.length - 1] = joined(last, reply);
    else rows.push(reply);
  }
  return rows;
}

/** Somebody who takes part in a thread, with the time up to which they have read it. */
export interface ThreadPerson extends ServerPerson {
  last_read_at?: string | null;
  pivot?: { last_read_at?: string | null };
}

/** How far an own reply has come; others' have been read by being here. */
export function replyStatus(
  { id, sender_id, created_at, status }: ThreadReply,
  userId: Id,
  people?: readonly ThreadPerson[],
): MessageStatus {
  if (!isSameId(sender_id, userId)) return 'read';
  // The server has a number for what it has.
  if (!people || !created_at || !/^\d+$/.test(id)) return status || 'sent';
  const isRead = people.some(
    ({ id: person, pivot, last_read_at }) =>
      !isSameId(person, userId) && instantOf(pivot?.last_read_at ?? last_read_at) >= instantOf(created_at),
  );
  return isRead ? 'read' : 'delivered';
}

/**
 * The reply below which the new ones begin: before the earliest of the last `unread` that others have written. Nothing
 * when all are new, or none.
 */
export function newRepliesAfter(
  replies: readonly ThreadReply[],
  unread: number,
  userId: Id,
): string | undefined {
  if (unread <= 0) return undefined;
  const theirs = replies.filter(
    ({ id, sender_id }) => !isSameId(sender_id, userId) && !/^(temp|uploading)-/.test(id),
  );
  const first = theirs.at(-Math.min(unread, theirs.length));
  return first && replies[replies.indexOf(first) - 1]?.id;
}

const minuteOf = ({ created_at }: ThreadReply): number =>
  Math.floor((created_at ? instantOf(created_at) : Date.now()) / 60_000);

/** Whether the next reply follows without a gap. */
export const isFollowed = (row: ThreadReply, next: ThreadReply | undefined): boolean =>
  next !== undefined && isSameId(row.sender_id, next.sender_id) && minuteOf(row) === minuteOf(next);

/** Who is typing, by the first of them. */
export function typingText([first, ...others]: readonly { userName: string }[]): string {
  if (!first) return '';
  if (others.length === 0) return `${first.userName} is typing...`;
  return `${first.userName} and ${others.length} other${others.length > 1 ? 's' : ''} are typing...`;
}
