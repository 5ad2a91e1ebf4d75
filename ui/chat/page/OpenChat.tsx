import { Hash } from 'lucide-react';
import { useEffect } from 'react';
import { useAuthContext } from '../../core/session';
import { chatFocusState } from '../data/focus';
import { type ChatId, chatKey } from '../data/state/chats';
import { partnerIn } from '../data/state/contacts';
import { useConversations } from '../data/use-conversations';
import { useMessages } from '../data/use-messages';
import { ChatInput } from '../messages/composer/ChatInput';
import { MessageArea } from './MessageArea';

interface OpenChatProps {
  id: ChatId;
  userId: number;
}

/** The open chat: who it is with, what was written, and the field to write in. */
export function OpenChat({ id, userId }: OpenChatProps) {
  const { groupId, conversationId } = id;
  const { employee } = useAuthContext();
  const { conversations, groups, moveToTop } = useConversations();
  const chat = useMessages({
    ...id,
    userId,
    currentUserName: employee?.name,
    currentUserAvatar: employee?.profile_image ?? undefined,
  });
  const partner = partnerIn(conversationId ?? '', userId);
  const group = groups.find((one) => one.id === groupId);
  const entry = group ?? conversations.find(({ employeeId }) => employeeId === partner);
  const name = entry?.name ?? '';

  useEffect(() => {
    chatFocusState.setOpenChat(groupId, conversationId);
    return () => chatFocusState.setOpenChat();
  }, [groupId, conversationId]);

  return (
    <section aria-label={name} className="flex min-w-0 flex-1 flex-col">
      <header className="flex h-head shrink-0 items-center gap-2 border-b border-line px-8 max-xl:px-4">
        {groupId && <Hash className="size-4.5 text-faint" />}
        <h1 className="truncate text-lg font-semibold">{name}</h1>
      </header>
      <MessageArea key={chatKey(id)} id={id} chat={chat} userId={userId} unread={entry?.unreadCount ?? 0} />
      {group?.can_send_message === false ? (
        <p className="mx-8 mb-5 text-sm text-faint">You can no longer write in this channel.</p>
      ) : (
        <div className="px-8 pb-5 max-xl:px-4 max-xl:pb-4">
          <ChatInput
            receiverId={partner}
            groupId={groupId}
            groupMembers={chat.responseMembers ?? undefined}
            placeholder={groupId ? `Message in #${name}` : `Message ${name}`}
            onSendMessage={(text, options) => {
              void chat.sendMessage(text, options);
              moveToTop(conversationId, groupId, text);
            }}
          />
        </div>
      )}
    </section>
  );
}
