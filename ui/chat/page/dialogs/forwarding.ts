/** Passing a message on to other chats. */
import { toast } from '../../../core/toast';
import { type DmConversation, type GroupConversation, isFormer } from '../../data/records/conversation';
import type { ChatMessage } from '../../data/records/message';
import { chatService } from '../../data/requests/service';
import { numberOf } from '../../data/state/timeline';
import { appendForwardedMessages } from '../../data/use-messages';
import { openDialog } from './open-dialog';

const LONGEST_PREVIEW = 120;

function previewOf({ message, attachments, fileAttachment }: ChatMessage): string {
  const text = message.trim() || attachments?.[0]?.file_name || fileAttachment?.fileName || 'Attachment';
  return text.length > LONGEST_PREVIEW ? `${text.slice(0, LONGEST_PREVIEW)}…` : text;
}

/** Asks where a message is to go. The server must have it. */
export function askWhereToForward(message: ChatMessage): void {
  const messageId = numberOf(message.id);
  if (messageId > 0) openDialog({ kind: 'forward', messageId, preview: previewOf(message) });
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
