import { memo, useMemo } from 'react';
import type { ChatMessage } from '../../data/records/message';
import { isSameId } from '../../data/records/sender';
import type { useMessages } from '../../data/use-messages';
import { MessageItem } from '../../messages/item/MessageItem';
import type { MessageActions } from '../../messages/item/types';
import type { GroupMember } from '../../messages/text/people';
import { askWhereToForward } from '../dialogs/forwarding';
import type { usePins } from '../use-pins';
import { openAgent, openProfile } from '../view';

/** What the messages of a chat have in common. As long as it is the same object, no row is drawn anew for it. */
export interface Room
  extends Pick<
    ReturnType<typeof useMessages>,
    'editMessage' | 'deleteMessage' | 'resendMessage' | 'addReaction' | 'removeReaction'
  > {
  userId: number;
  members: readonly GroupMember[];
  /** Nobody writes here any longer. */
  isClosed: boolean;
  pins: ReturnType<typeof usePins>;
}

const actionsFor = (message: ChatMessage, room: Room): MessageActions => ({
  onEdit: (text) => room.editMessage(message.id, text),
  onDelete: () => room.deleteMessage(message.id),
  onResend: () => room.resendMessage(message.id),
  onReact: (emoji, customEmoji) => room.addReaction(message.id, emoji, customEmoji),
  onRemoveReaction: (emoji) => room.removeReaction(message.id, emoji),
  onPin: () => void room.pins.pin(message),
  onUnpin: () => void room.pins.unpin(message.id),
  onForward: () => askWhereToForward(message),
});

interface MessageProps {
  message: ChatMessage;
  room: Room;
  isGrouped: boolean;
  isNextGrouped: boolean;
  isHighlighted: boolean;
}

export const Message = memo(function Message({
  message,
  room,
  isGrouped,
  isNextGrouped,
  isHighlighted,
}: MessageProps) {
  const actions = useMemo(() => actionsFor(message, room), [message, room]);
  const pins = room.pins.pins.filter(({ messageId }) => messageId === message.id);
  return (
    <MessageItem
      {...actions}
      id={message.id}
      senderId={message.sender_id}
      name={message.sender_name}
      avatar={message.sender_avatar}
      time={message.time}
      message={message.message}
      status={message.status}
      uploading={message.uploading}
      voiceNote={message.voiceNote}
      fileAttachment={message.fileAttachment}
      imageAttachment={message.imageAttachment}
      videoAttachment={message.videoAttachment}
      attachments={message.attachments}
      reactions={message.reactions}
      mentions_data={message.mentions_data}
      threadCount={message.thread_count}
      threadParticipants={message.thread_participants}
      threadLastReplyAt={message.thread_last_reply_at}
      isForwarded={message.isForwarded}
      forwardedCaption={message.forwardedCaption}
      forwardedFrom={message.forwardedFrom}
      is_edited={message.is_edited}
      is_deleted={message.is_deleted}
      isNewMessage={message.isNew || message.uploading}
      isOwnMessage={isSameId(room.userId, message.sender_id)}
      currentUserId={room.userId}
      groupMembers={room.members}
      hideActions={room.isClosed}
      isPinned={pins.length > 0}
      isPinnedByMe={pins.some(({ pinnedById }) => isSameId(room.userId, pinnedById))}
      isGrouped={isGrouped}
      isNextGrouped={isNextGrouped}
      highlighted={isHighlighted}
      hoverFullBleed
      onAvatarClick={openProfile}
      onMentionClick={openProfile}
      onAgentClick={openAgent}
    />
  );
});
