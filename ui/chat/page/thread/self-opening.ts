/** Threads that open by themselves. */
import type { Id } from '../../../../bridge';
import type { ThreadEvent } from '../../data/records/payloads';
import { isSameId } from '../../data/records/sender';

/**
 * Whether a thread that was begun concerns the employee: somebody answers a message of theirs, or the assistant does what
 * they have asked for.
 */
export function concerns(event: ThreadEvent, me: number, parentSender?: Id): boolean {
  const { creator, created_by, user_id } = event;
  const isByAssistant = Number(creator?.id) < 0 || /agent|rivive tasks ai/i.test(creator?.name ?? '');
  if (isByAssistant) return isSameId(me, created_by ?? user_id);
  if (isSameId(me, created_by ?? creator?.id ?? user_id)) return false;
  const { parent_message_sender_id, parent_sender_id, parent_message } = event;
  return isSameId(
    me,
    parent_message_sender_id ?? parent_sender_id ?? parent_message?.sender_id ?? parentSender,
  );
}
