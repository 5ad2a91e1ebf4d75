/** Passing a message on to other chats. */

import { shorten } from '../../../core/text';
import { toast } from '../../../core/toast';
import { type Forwarding, forwarding } from '../../data/forwarding';
import { type DmConversation, type GroupConversation, isFormer } from '../../data/records/conversation';
import { lineOf } from '../../data/records/line';
import type { ChatMessage } from '../../data/records/message';
import { numberOf } from '../../data/state/timeline';
import { mentionIdsToNames } from '../../messages/item/edit-mentions';
import { writePlainText } from '../../messages/rich-input/lines';
import { wordsOf } from '../../messages/text/markdown';
import type { GroupMember } from '../../messages/text/people';
import { openDialog } from './open-dialog';

/** Asks where a message is to go. The server must have it. */
export function askWhereToForward(message: ChatMessage, groupMembers: readonly GroupMember[]): void {
  const messageId = numberOf(message.id);
  const line = lineOf({ ...message, message: wordsOf(message.message) });
  // Whom an edit has added is not in the message's own list.
  const { text } = mentionIdsToNames(line, { mentions: message.mentions_data, groupMembers });
  if (messageId > 0) openDialog({ kind: 'forward', messageId, preview: shorten(text) });
  else
    toast.error("Can't forward yet", 'This message is still sending. Try again in a moment.', {
      duration: 4000,
    });
}

export type ForwardChoice = DmConversation | GroupConversation;

/** Where the employee may write. */
export const forwardChoices = (
  conversations: readonly DmConversation[],
  groups: readonly GroupConversation[],
): ForwardChoice[] => [
  ...conversations.filter(({ employeeId }) => employeeId),
  ...groups.filter((group) => group.can_send_message && !isFormer(group)),
];

export const targetOf = (choice: ForwardChoice) =>
  choice.type === 'group' ? { group_id: choice.groupId } : { receiver_id: choice.employeeId };

/** For one dialog: passes a message on and says so. */
export function forwardingOf(
  ...writing: Parameters<typeof forwarding>
): (targets: Forwarding['targets'], caption?: string) => Promise<void> {
  const forward = forwarding(...writing);
  return async (targets, caption) => {
    // Its field formats nothing.
    await forward({ targets, caption: caption && writePlainText(caption) });
    const count = targets.length;
    toast.success('Message Forwarded', `Forwarded to ${count} ${count === 1 ? 'chat' : 'chats'}`);
  };
}
