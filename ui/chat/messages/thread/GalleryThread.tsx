/*
 * Connects the data of a thread with the panel that draws it. The message, the group and the
 * employee of the session go into useThreads; what comes back is spread into ThreadPanel, and its
 * actions are handed over again under the names of the panel's callbacks.
 */
import { getSessionEmployee } from '../../../core/session';
import type { ChatMessage } from '../../data/records';
import { useThreads } from '../../data/use-threads';
import type { GroupMember } from '../text/people';
import { ThreadPanel } from './ThreadPanel';

interface GalleryThreadProps {
  message: ChatMessage;
  groupId: number;
  members?: readonly GroupMember[];
  onClose(): void;
}

/** The thread of a channel's message, as it is at the server. */
export function GalleryThread({ message, groupId, members, onClose }: GalleryThreadProps) {
  // Without a session the id is 0 and the name stays undefined, so the panel is still drawn.
  const { id = 0, name } = getSessionEmployee() ?? {};
  // The result is spread before the other props, so a prop written out below it wins over one of
  // the same name.
  const thread = useThreads({ parentMessageId: message.id, groupId, userId: id, currentUserName: name });
  return (
    <ThreadPanel
      {...thread}
      originalMessage={message}
      currentUserId={id}
      groupId={groupId}
      groupMembers={members}
      typingUsers={[{ userId: 106, userName: 'Tomasz Wrona', userAvatar: '', timestamp: 0 }]}
      onSendReply={thread.sendReply}
      onEditReply={thread.editReply}
      onDeleteReply={thread.deleteReply}
      onResendReply={thread.resendReply}
      onReact={thread.toggleReaction}
      onRemoveReaction={thread.removeReaction}
      onAddUploadingMessage={thread.addUploadingMessage}
      onRemoveUploadingMessage={thread.removeUploadingMessage}
      onClose={onClose}
    />
  );
}
