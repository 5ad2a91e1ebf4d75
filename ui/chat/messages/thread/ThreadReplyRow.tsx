import { memo } from 'react';
import type { ThreadReply } from '../../data/records';
import { MessageItem } from '../item/MessageItem';
import type { MessageItemProps } from '../item/types';
import type { ReplyRow } from './replies';

/** What can be done with a reply. What is left out is not offered. */
export interface ReplyActions {
  onEditReply?(replyId: string, text: string): unknown;
  onDeleteReply?(replyId: string): unknown;
  /** For one that was not sent. */
  onResendReply?(replyId: string): void;
  onReact?(replyId: number, emoji: string, customEmoji?: string): unknown;
  onRemoveReaction?(replyId: number, emoji: string): unknown;
}

interface ThreadReplyRowProps
  extends ReplyActions,
    Pick<MessageItemProps, 'groupMembers' | 'imageViewerOpen' | 'onAvatarClick' | 'onAgentClick'> {
  row: ReplyRow;
  status: ThreadReply['status'];
  isOwn: boolean;
}

/** One row of a thread. It is drawn again only when it changes. */
export const ThreadReplyRow = memo(function ThreadReplyRow({
  row,
  status,
  isOwn,
  onEditReply,
  onDeleteReply,
  onResendReply,
  onReact,
  onRemoveReaction,
  ...rest
}: ThreadReplyRowProps) {
  const { id, _mergedIds = [id], ...reply } = row;
  const number = Number(id);
  return (
    <MessageItem
      {...rest}
      {...reply}
      id={id}
      status={status}
      isOwnMessage={isOwn}
      isThreadMessage
      hoverFullBleed
      onEdit={onEditReply && ((text) => onEditReply(id, text))}
      onDelete={onDeleteReply && (() => Promise.all(_mergedIds.map((one) => onDeleteReply(one))))}
      onResend={onResendReply && (() => onResendReply(id))}
      onReact={onReact && ((emoji, customEmoji) => onReact(number, emoji, customEmoji))}
      onRemoveReaction={onRemoveReaction && ((emoji) => onRemoveReaction(number, emoji))}
    />
  );
});
