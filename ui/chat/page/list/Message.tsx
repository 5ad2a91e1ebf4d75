import { memo, useMemo } from 'react';
import type { ChatMessage } from '../../data/records/message';
import type { PinnedMessage } from '../../data/records/pin';
import { isSameId } from '../../data/records/sender';
import { MessageItem } from '../../messages/item/MessageItem';
import type { AgentTarget, MessageActions, MessageItemProps } from '../../messages/item/types';
import type { GroupMember, MentionTarget } from '../../messages/text/people';
import type { JumpTarget } from '../jump-to-date';

/** What the messages of a chat have in common. As long as it is the same object, no row is drawn anew for it. */
export interface MessageListContext {
  userId: number;
  /** As drafts name it. */
  chat?: string;
  members: readonly GroupMember[];
  /** Nobody writes here any longer. */
  isClosed?: boolean;
  pins: readonly PinnedMessage[];
  /** The messages in whose threads something waits to be sent. */
  threadDrafts?: readonly string[];
  actionsFor(message: ChatMessage): MessageActions & Pick<MessageItemProps, 'onImageClick'>;
  onPersonClick?(person: MentionTarget): void;
  onAgentClick?(agent: AgentTarget): void;
  /** With it the days lead to others. */
  onJump?(target: JumpTarget): unknown;
}

interface MessageProps {
  message: ChatMessage;
  context: MessageListContext;
  isGrouped: boolean;
  isNextGrouped: boolean;
  isHighlighted: boolean;
}

export const Message = memo(function Message({
  message,
  context,
  isGrouped,
  isNextGrouped,
  isHighlighted,
}: MessageProps) {
  const actions = useMemo(() => context.actionsFor(message), [message, context]);
  const pins = context.pins.filter(({ messageId }) => messageId === message.id);
  return (
    <MessageItem
      {...message}
      {...actions}
      chat={context.chat}
      hasThreadDraft={context.threadDrafts?.includes(message.id)}
      isOwnMessage={isSameId(context.userId, message.sender_id)}
      currentUserId={context.userId}
      groupMembers={context.members}
      hideActions={context.isClosed}
      hideThreads={!actions.onReplyInThread}
      isPinned={pins.length > 0}
      isPinnedByMe={pins.some(({ pinnedById }) => isSameId(context.userId, pinnedById))}
      isGrouped={isGrouped}
      isNextGrouped={isNextGrouped}
      highlighted={isHighlighted}
      hoverFullBleed
      onAvatarClick={context.onPersonClick}
      onMentionClick={context.onPersonClick}
      onAgentClick={context.onAgentClick}
    />
  );
});
