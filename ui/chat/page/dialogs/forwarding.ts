/** Passing a message on to other chats. */
import { shorten } from '../../../core/text';
import { toast } from '../../../core/toast';
import { type DmConversation, type GroupConversation, isFormer } from '../../data/records/conversation';
import { lineOf } from '../../data/records/line';
import type { ChatMessage } from '../../data/records/message';
import { chatService } from '../../data/requests/service';
import { numberOf } from '../../data/state/timeline';
import { appendForwardedMessages } from '../../data/use-messages';
import { wordsOf } from '../../messages/text/markdown';
import { openDialog } from './open-dialog';

/** Asks where a message is to go. The server must have it. */
export function askWhereToForward(message: ChatMessage): void {
  const messageId = numberOf(message.id);
  if (messageId > 0) openDialog({ kind: 'forward', messageId, preview: shorten(wordsOf(lineOf(message))) });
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

type Target = ReturnType<typeof targetOf>;

export async function forwardMessage(messageId: number, targets: Target[], caption?: string): Promise<void> {
  const { data } = await chatService.forwardMessage(messageId, targets, caption);
  const count = data?.forwarded_count ?? targets.length;
  toast.success('Message Forwarded', `Forwarded to ${count} ${count === 1 ? 'chat' : 'chats'}`);
  appendForwardedMessages(data?.messages);
}
