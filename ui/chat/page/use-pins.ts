import { useMemo } from 'react';
import { toast } from '../../core/toast';
import type { ChatMessage } from '../data/records/message';
import type { ChatId } from '../data/state/chats';
import { numberOf } from '../data/state/timeline';
import { me } from '../data/store';
import { usePinnedMessages } from '../data/use-pinned-messages';
import { reasonOf } from './dialogs/use-deed';

const LASTING = { duration: 5000 };

/** The pins of a chat, and what an employee does with them. What fails is told here. The same object until they change. */
export function usePins({ groupId, conversationId }: ChatId) {
  const { pinnedMessages, pinMessage, unpinMessage } = usePinnedMessages({ groupId, conversationId });
  const operations = useMemo(
    () => ({
      async pin({ id, message, name, avatar, created_at }: ChatMessage): Promise<void> {
        // The server has to know it.
        if (numberOf(id) <= 0) return;
        try {
          const sender = { senderName: name, senderAvatar: avatar };
          await pinMessage(id, { message, ...sender, timestamp: created_at, currentUserId: me() });
          toast.success('Message Pinned', 'Message has been pinned successfully');
        } catch (failure) {
          toast.error('Pin Failed', reasonOf(failure, 'Failed to pin message'), LASTING);
        }
      },

      /** Takes the employee's own pin away. */
      async unpin(messageId: string): Promise<void> {
        try {
          await unpinMessage(messageId, me());
        } catch (failure) {
          toast.error('Unpin Failed', reasonOf(failure, 'Failed to unpin message'), LASTING);
        }
      },
    }),
    [pinMessage, unpinMessage],
  );
  return useMemo(() => ({ pins: pinnedMessages, ...operations }), [pinnedMessages, operations]);
}
