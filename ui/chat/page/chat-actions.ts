/** What an employee does with a chat as a whole: from the list, where the row shows it, or in the open chat. */
import { toast } from '../../core/toast';
import type { DmConversation, GroupConversation } from '../data/records/conversation';
import { conversationOperations } from '../data/use-conversations';

export type Entry = GroupConversation | DmConversation;
/**
 * Spread as the first two arguments of a toast, the title before the text.
 */
type Words = [title: string, text: string];

/** A colleague by their id, or a channel by its own. */
export const who = (entry: Entry) =>
  entry.type === 'dm' ? ([entry.employeeId, null] as const) : ([null, entry.id] as const);

const again = (what: string): string => `Could not ${what} this chat. Please try again.`;

/**
 * Turns the outcome of `work` into a toast. A rejection ends here, so callers need not catch it,
 * but they cannot tell from the promise that the work has failed either. With `done` false a
 * success passes silently, while a failure is still told.
 */
async function withNotice(work: Promise<void>, done: Words | false, failed: Words): Promise<void> {
  try {
    await work;
    if (done) toast.success(...done);
  } catch {
    toast.error(...failed, { duration: 3000 });
  }
}

/**
 * `isPinned` at the time of the call decides the direction. Without `isOpen` the expression
 * `isOpen && [...]` hands over false, so a success gets no toast.
 */
export function togglePinned(entry: Entry, isOpen = false): Promise<void> {
  const { pinContact, unpinContact } = conversationOperations;
  const failed: Words = ['Failed', again('pin/unpin')];
  return entry.isPinned
    ? withNotice(unpinContact(...who(entry)), isOpen && ['Chat Unpinned', 'Chat unpinned from top'], failed)
    : withNotice(pinContact(...who(entry)), isOpen && ['Chat Pinned', 'Chat moved to top of list'], failed);
}

/**
 * Goes by `isMuted` in the same way, but has its own words of failure for either direction.
 */
export function toggleMuted(entry: Entry, isOpen = false): Promise<void> {
  const { muteChat, unmuteChat } = conversationOperations;
  return entry.isMuted
    ? withNotice(
        unmuteChat(...who(entry)),
        isOpen && ['Chat Unmuted', 'You will now receive notifications from this chat'],
        ['Failed to Unmute', again('unmute')],
      )
    : withNotice(
        muteChat(...who(entry)),
        isOpen && ['Chat Muted', "You won't receive notifications from this chat"],
        ['Failed to Mute', again('mute')],
      );
}
