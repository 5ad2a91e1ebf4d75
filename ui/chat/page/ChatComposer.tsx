/*
 * Ties the input of the open chat to that chat's data: who is typing, edits to be rescued, the
 * card above the field, and sending. Receiver and group are worked out from the `ChatId` once and
 * serve the draft key and the input alike. The handle in `input` belongs to the parent;
 * `ChatInput` fills it, and two hooks are given it as well.
 */
import type { RefObject } from 'react';
import { useAuthContext } from '../../core/session';
import type { ChatId } from '../data/state/chats';
import { partnerIn } from '../data/state/contacts';
import { conversationOperations } from '../data/use-conversations';
import type { useMessages } from '../data/use-messages';
import { useTypingIndicator } from '../data/use-typing-indicator';
import { ChatInput, type ChatInputHandle } from '../messages/composer/ChatInput';
import { draftKey } from '../messages/composer/drafts';
import { useRescuedEdits } from '../messages/composer/use-rescued-edits';
import { TypingLine } from '../messages/TypingLine';
import type { GroupMember } from '../messages/text/people';
import { useChatCard } from './chat-cards';
import { useSubmitKey } from './use-composer-focus';

interface ChatComposerProps {
  id: ChatId;
  placeholder: string;
  /**
   * Handed in rather than fetched here, so that sending works on the same messages that the parent
   * holds.
   */
  chat: ReturnType<typeof useMessages>;
  members: readonly GroupMember[];
  userId: number;
  input: RefObject<ChatInputHandle | null>;
}

/** Where the employee writes in the open chat, and sees who else does. */
export function ChatComposer({ id, placeholder, chat, members, userId, input }: ChatComposerProps) {
  const { groupId, conversationId } = id;
  const { employee } = useAuthContext();
  const { typingUsers, handleInputChange, stopTyping } = useTypingIndicator({
    groupId,
    conversationId,
    currentUserId: userId,
    currentUserName: employee?.name,
    currentUserAvatar: employee?.profile_image,
  });
  const card = useChatCard(id);
  const receiverId = partnerIn(conversationId ?? '', userId);
  // The key is made from the same receiver and group that `ChatInput` gets below; change them
  // together.
  useRescuedEdits(chat.messages, draftKey(receiverId, groupId), input);
  useSubmitKey(input);
  return (
    <div className="shrink-0 px-8 pb-5 max-xl:px-4 max-xl:pb-4 @max-[520px]:px-4 @max-[520px]:pb-4">
      <TypingLine people={typingUsers} className="h-7" />
      {card}
      <ChatInput
        ref={input}
        receiverId={receiverId}
        groupId={groupId}
        groupMembers={members}
        isTaskChat={id.taskId !== undefined}
        placeholder={placeholder}
        onAddUploadingMessage={chat.addUploadingMessage}
        onRemoveUploadingMessage={chat.removeUploadingMessage}
        onTypingChange={handleInputChange}
        onSendMessage={(text, options) => {
          // Ends the typing signal first, so that it does not outlast the message.
          stopTyping();
          void chat.sendMessage(text, options);
          // The send is not awaited, so the chat moves up before its outcome is known.
          conversationOperations.moveToTop(conversationId, groupId);
        }}
      />
    </div>
  );
}
