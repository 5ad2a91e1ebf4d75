import { useState } from 'react';
import { useAnswer } from '../../../core/queries';
import { request } from '../../../core/request';
import { getSessionEmployee } from '../../../core/session';
import {
  type ChatMessage,
  type ServerThreadReply,
  type ThreadInfo,
  type ThreadReply,
  transformThreadMessage,
} from '../../data/records';
import type { GroupMember } from '../text/people';
import { ThreadPanel } from './ThreadPanel';

interface ThreadAnswer {
  data: { thread: ThreadInfo | null; unread_count: number; reply_preview: ServerThreadReply[] };
}

interface GalleryThreadProps {
  message: ChatMessage;
  members?: readonly GroupMember[];
  onClose(): void;
}

/** The thread of a message as the server has it. What is written here stays here. */
export function GalleryThread({ message, members, onClose }: GalleryThreadProps) {
  const me = getSessionEmployee();
  const [written, setWritten] = useState<ThreadReply[]>([]);
  const { value } = useAnswer<ThreadAnswer>({
    queryKey: ['gallery', 'thread', message.id],
    queryFn: () => request(`/employee/chat/messages/${message.id}/thread`),
  });
  const reply = (text: string): ThreadReply => ({
    ...transformThreadMessage({
      id: `temp-${written.length}`,
      message: text,
      sender_id: me?.id,
      created_at: new Date().toISOString(),
    }),
    name: me?.name ?? '',
  });
  return (
    <ThreadPanel
      originalMessage={message}
      threadMessages={[...(value?.data.reply_preview ?? []).map(transformThreadMessage), ...written]}
      threadInfo={value?.data.thread}
      initialUnreadCount={value?.data.unread_count}
      loading={!value}
      currentUserId={me?.id ?? 0}
      groupId={1}
      groupMembers={members}
      typingUsers={[{ userId: 106, userName: 'Tomasz Wrona' }]}
      onSendReply={(text) => setWritten([...written, reply(text)])}
      onEditReply={() => {}}
      onDeleteReply={() => {}}
      onReact={() => {}}
      onRemoveReaction={() => {}}
      onClose={onClose}
    />
  );
}
