import { useMemo } from 'react';
import type { useMessages } from '../data/use-messages';
import type { MessageListContext } from './list/Message';

/**
 * What can be done with the messages of every chat. `onOpenPicture` has to stay the same, or every message is drawn anew.
 */
export function useMessageActions(
  { editMessage, deleteMessage, resendMessage, addReaction, removeReaction }: ReturnType<typeof useMessages>,
  onOpenPicture: (messageId: string) => void,
): MessageListContext['actionsFor'] {
  return useMemo(
    () =>
      ({ id }) => ({
        onEdit: (text) => editMessage(id, text),
        onDelete: () => deleteMessage(id),
        onResend: () => resendMessage(id),
        onReact: (emoji, customEmoji) => addReaction(id, emoji, customEmoji),
        onRemoveReaction: (emoji) => removeReaction(id, emoji),
        onImageClick: () => onOpenPicture(id),
      }),
    [editMessage, deleteMessage, resendMessage, addReaction, removeReaction, onOpenPicture],
  );
}
