/** Passing a message on to other chats. */

import { creatingOnce } from '../../../core/request';
import { shorten } from '../../../core/text';
import { toast } from '../../../core/toast';
import { type DmConversation, type GroupConversation, isFormer } from '../../data/records/conversation';
import { extractForwardedInfo } from '../../data/records/forwarded';
import { lineOf } from '../../data/records/line';
import type { ChatMessage } from '../../data/records/message';
import { isSameId } from '../../data/records/sender';
import type { ServerChatMessage } from '../../data/records/server';
import { chatService } from '../../data/requests/service';
import { CLOCKS_APART } from '../../data/state/outbox';
import { numberOf } from '../../data/state/timeline';
import { me } from '../../data/store';
import { appendForwardedMessages } from '../../data/use-messages';
import { wordsOf } from '../../messages/text/markdown';
import { inUtc } from '../jump-to-date';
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

interface Forwarding {
  targets: readonly Target[];
  caption?: string;
}

/** For one dialog: passes a message on, once also where an answer was lost and the employee tries again. */
export function forwarding(messageId: number): (targets: Target[], caption?: string) => Promise<void> {
  const start_date = inUtc(Date.now() - CLOCKS_APART);
  const isCopy = (message: ServerChatMessage) =>
    isSameId(me(), message.sender_id ?? message.sender?.id) &&
    isSameId(messageId, extractForwardedInfo(message)?.forwardedFrom.messageId);
  const send = async ({ targets, caption }: Forwarding): Promise<readonly ServerChatMessage[]> => {
    const { data } = await chatService.forwardMessage(messageId, targets, caption);
    return data?.messages ?? [];
  };
  const forward = creatingOnce<Forwarding, readonly ServerChatMessage[]>({
    create: send,
    // The chats get their copies together.
    async find({ targets: [first] }) {
      const end_date = inUtc(Date.now() + CLOCKS_APART);
      const copies = (await chatService.getMessagesBetweenDates({ ...first, start_date, end_date })).filter(
        isCopy,
      );
      return copies.length > 0 ? copies : undefined;
    },
    async change(copies, { targets, caption }, sent) {
      const keys = sent.targets.map((target) => JSON.stringify(target));
      const added = targets.filter((target) => !keys.includes(JSON.stringify(target)));
      return added.length > 0 ? [...copies, ...(await send({ targets: added, caption }))] : copies;
    },
  });

  return async (targets, caption) => {
    const copies = await forward({ targets, caption });
    const count = targets.length;
    toast.success('Message Forwarded', `Forwarded to ${count} ${count === 1 ? 'chat' : 'chats'}`);
    appendForwardedMessages(copies);
  };
}
