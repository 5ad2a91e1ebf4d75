import { useEffect, useMemo, useRef } from 'react';
import { getFileSizeLimits } from '../../core/config';
import { DropNotice } from '../../core/controls';
import { listen } from '../../core/events';
import { useOnlineStatus } from '../../core/network';
import { useAuthContext } from '../../core/session';
import { formatFileSize, toast } from '../../core/toast';
import { useFileDrop } from '../../core/uploads';
import { chatFocusState } from '../data/focus';
import type { ChatMessage } from '../data/records/message';
import { type ChatId, chatKey } from '../data/state/chats';
import { partnerIn } from '../data/state/contacts';
import { numberOf } from '../data/state/timeline';
import { validateFile } from '../data/uploads';
import { conversationOperations } from '../data/use-conversations';
import { useMessages } from '../data/use-messages';
import type { usePresence } from '../data/use-presence';
import { useTypingIndicator } from '../data/use-typing-indicator';
import { ChatInput, type ChatInputHandle } from '../messages/composer/ChatInput';
import { TypingLine } from '../messages/TypingLine';
import type { GroupMember } from '../messages/text/people';
import { ClosedBar } from './channel-end';
import { type Entry, who } from './chat-actions';
import { askWhereToForward } from './dialogs/forwarding';
import { ChatHeader } from './header/ChatHeader';
import type { Room } from './list/Message';
import { MessageArea, type MessageAreaHandle } from './MessageArea';
import { ChatPanels } from './panels/ChatPanels';
import { ChatThread } from './thread/ChatThread';
import { useComposerFocus } from './use-composer-focus';
import { usePins } from './use-pins';
import { openThread } from './view';

const NOBODY: readonly GroupMember[] = [];

function mostAllowed(): string {
  const { MAX_IMAGE, MAX_VIDEO, MAX_FILE } = getFileSizeLimits();
  const [images, videos, files] = [MAX_IMAGE, MAX_VIDEO, MAX_FILE].map((bytes) => formatFileSize(bytes));
  return `Images up to ${images}, videos up to ${videos}, other files up to ${files}`;
}

interface OpenChatProps {
  id: ChatId;
  /** Nothing until the lists have loaded. */
  entry?: Entry;
  name: string;
  userId: number;
  presence: ReturnType<typeof usePresence>;
  onShowList(): void;
}

/** The server has to know the message that is answered. */
function replyInThread(parent: ChatMessage): void {
  if (numberOf(parent.id) > 0) openThread({ id: parent.id, parent });
  else toast.info('One moment', 'Wait for the message to finish syncing before starting a thread.');
}

/** The open chat: who it is with, what was written, and the field to write in. */
export function OpenChat({ id, entry, name, userId, presence, onShowList }: OpenChatProps) {
  const { groupId, conversationId } = id;
  const { employee } = useAuthContext();
  const isOnline = useOnlineStatus();
  const area = useRef<MessageAreaHandle>(null);
  const composer = useRef<ChatInputHandle>(null);
  const chat = useMessages({
    ...id,
    userId,
    currentUserName: employee?.name,
    currentUserAvatar: employee?.profile_image ?? undefined,
  });
  const channel = entry?.type === 'group' ? entry : undefined;
  const colleague = entry?.type === 'dm' ? entry : undefined;
  const isClosed = channel?.can_send_message === false;

  const members = useMemo((): readonly GroupMember[] => {
    if (!colleague) return chat.responseMembers ?? NOBODY;
    const { employeeId, name, avatar } = colleague;
    return [{ id: employeeId, name, avatar, profile_image: avatar, email: '' }];
  }, [chat.responseMembers, colleague]);

  const pins = usePins(id);
  const { editMessage, deleteMessage, resendMessage, addReaction, removeReaction } = chat;
  const room = useMemo(
    (): Room => ({
      userId,
      members,
      isClosed,
      pins: pins.pins,
      actionsFor: (message) => ({
        onEdit: (text) => editMessage(message.id, text),
        onDelete: () => deleteMessage(message.id),
        onResend: () => resendMessage(message.id),
        onReact: (emoji, customEmoji) => addReaction(message.id, emoji, customEmoji),
        onRemoveReaction: (emoji) => removeReaction(message.id, emoji),
        onForward: () => askWhereToForward(message),
        onReplyInThread: () => replyInThread(message),
        onPin: () => pins.pin(message),
        onUnpin: () => pins.unpin(message.id),
      }),
    }),
    [userId, members, isClosed, pins, editMessage, deleteMessage, resendMessage, addReaction, removeReaction],
  );

  useEffect(() => {
    chatFocusState.setOpenChat(groupId, conversationId);
    return () => chatFocusState.setOpenChat();
  }, [groupId, conversationId]);

  const hasMessages = chat.messages.length > 0;
  const hasFailed = chat.error !== null && !hasMessages;
  const canWrite = !chat.loading && (isOnline || hasMessages);
  useEffect(() => listen('keyboard-submit', () => composer.current?.sendMessage()), []);
  useComposerFocus(composer, canWrite ? chatKey(id) : undefined);

  const { isOver, handlers } = useFileDrop((files) => {
    for (const file of files) if (validateFile(file)) composer.current?.setAttachment(file);
  });

  const { typingUsers, handleInputChange, stopTyping } = useTypingIndicator({
    ...id,
    currentUserId: userId,
    currentUserName: employee?.name,
    currentUserAvatar: employee?.profile_image,
  });

  async function markAsUnread(): Promise<void> {
    if (!entry) return;
    await conversationOperations.markChatAsUnread(...who(entry));
    area.current?.markAsUnread();
  }

  return (
    <section aria-label={name} className="flex min-w-0 flex-1 flex-col">
      <ChatHeader
        entry={entry}
        name={name}
        status={colleague ? presence.getUserStatus(colleague.employeeId) : 'offline'}
        members={members}
        me={userId}
        onShowList={onShowList}
        onMarkAsUnread={() => void markAsUnread().catch(() => {})}
      />
      <ChatPanels
        chat={id}
        members={members}
        statusOf={presence.getUserStatus}
        thread={
          <ChatThread
            chat={id}
            messages={chat.messages}
            members={members}
            userId={userId}
            presence={presence}
          />
        }
      >
        <div className="relative flex min-h-0 flex-1 flex-col" {...(canWrite && !isClosed && handlers)}>
          <MessageArea
            key={chatKey(id)}
            ref={area}
            id={id}
            chat={chat}
            room={room}
            unread={entry?.unreadCount ?? 0}
          />
          {channel && isClosed ? (
            <ClosedBar channel={channel} />
          ) : (
            !hasFailed && (
              <div className="shrink-0 px-8 pb-5 max-xl:px-4 max-xl:pb-4">
                <TypingLine people={typingUsers} className="h-7" />
                <ChatInput
                  ref={composer}
                  disabled={!canWrite}
                  receiverId={partnerIn(conversationId ?? '', userId)}
                  groupId={groupId}
                  groupMembers={members}
                  placeholder={groupId ? `Message in #${name}` : `Message ${name}`}
                  onAddUploadingMessage={chat.addUploadingMessage}
                  onRemoveUploadingMessage={chat.removeUploadingMessage}
                  onTypingChange={handleInputChange}
                  onSendMessage={(text, options) => {
                    stopTyping();
                    void chat.sendMessage(text, options);
                    conversationOperations.moveToTop(conversationId, groupId, text);
                  }}
                />
              </div>
            )
          )}
          {isOver && <DropNotice title="Drop your file here" text={mostAllowed()} />}
        </div>
      </ChatPanels>
    </section>
  );
}
