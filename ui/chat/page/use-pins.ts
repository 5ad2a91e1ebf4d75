import { useMemo } from 'react';
import { attempt } from '../../core/request';
import { toast } from '../../core/toast';
import type { ChatMessage } from '../data/records/message';
import type { ChatId } from '../data/state/chats';
import { numberOf } from '../data/state/timeline';
import { me } from '../data/store';
import { usePinnedMessages } from '../data/use-pinned-messages';

const NOTICE_MS = 5000;

/** The pins of a chat, and what an employee does with them. What fails is told here. The same object until they change. */
export function usePins({ groupId, conversationId }: ChatId) {
  const { pinnedMessages, pinMessage, unpinMessage } = usePinnedMessages({ groupId, conversationId });
  const operations = useMemo(
    () => ({
      async pin({ id, message, name, avatar, created_at }: ChatMessage): Promise<void> {
        // The server has to know it.
        if (numberOf(id) <= 0) return;
        const sender = { senderName: name, senderAvatar: avatar };
        const pin = pinMessage(id, { message, ...sender, timestamp: created_at, currentUserId: me() });
        if (await attempt('Pin Failed', pin, 'Failed to pin message', NOTICE_MS))
          toast.success('Message Pinned', 'Message has been pinned successfully');
      },

      /** Takes the employee's own pin away. */
      async unpin(messageId: string): Promise<void> {
        await attempt('Unpin Failed', unpinMessage(messageId, me()), 'Failed to unpin message', NOTICE_MS);
      },
    }),
    [pinMessage, unpinMessage],
  );
  return useMemo(() => ({ pins: pinnedMessages, ...operations }), [pinnedMessages, operations]);
}
