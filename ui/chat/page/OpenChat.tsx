/*
 * Puts one open chat together: header, side panels, messages, and either the composer or the bar
 * of a closed channel. useMessages is the single source of the messages; its result goes to the
 * message area, the thread, the pictures and the composer. Two refs lead the other way: dropped
 * files go into the composer through input, and focus and the unread mark go to the messages
 * through area. While nothing covers the chat, it is registered in the shared chatFocusState as
 * the open one.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { getFileSizeLimits } from '../../core/config';
import { DropNotice } from '../../core/controls';
import { useAuthContext } from '../../core/session';
import { formatFileSize } from '../../core/toast';
import { useFileDrop } from '../../core/uploads';
import { lookAgain } from '../../core/window/in-sight';
import { chatFocusState } from '../data/focus';
import { type ChatId, chatKey } from '../data/state/chats';
import { validateFile } from '../data/uploads';
import { conversationOperations } from '../data/use-conversations';
import { useMessages } from '../data/use-messages';
import type { usePresence } from '../data/use-presence';
import type { ChatInputHandle } from '../messages/composer/ChatInput';
import type { GroupMember } from '../messages/text/people';
import { ChatComposer } from './ChatComposer';
import { ClosedBar } from './channel-end';
import { type Entry, who } from './chat-actions';
import { ChatHeader } from './header/ChatHeader';
import { ChatPictures } from './list/ChatPictures';
import { MessageArea, type MessageAreaHandle } from './MessageArea';
import { ChatPanels } from './panels/ChatPanels';
import { ChatThread } from './thread/ChatThread';
import { useComposerFocus, useReaderFocus } from './use-composer-focus';
import { useMessageListContext } from './use-message-list-context';
import { useIsCovered, useView } from './view';

/**
 * One shared array, so that its identity does not change when the memo below runs again and still
 * finds nobody.
 */
const NOBODY: readonly GroupMember[] = [];

/**
 * Asks for the limits on each call, here while a file hovers over the chat, rather than once on
 * loading. The names on the left have to keep the order of the array on the right.
 */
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

/** The open chat: who it is with, what was written, and the field to write in. */
export function OpenChat({ id, entry, name, userId, presence, onShowList }: OpenChatProps) {
  const { groupId, conversationId } = id;
  const { employee } = useAuthContext();
  const area = useRef<MessageAreaHandle>(null);
  const input = useRef<ChatInputHandle>(null);
  const chat = useMessages({
    ...id,
    userId,
    currentUserName: employee?.name,
    currentUserAvatar: employee?.profile_image ?? undefined,
  });
  const { messages, responseMembers } = chat;
  // Until the entry is there, both of these are undefined: the chat can be written in, its status
  // is "offline" and its unread count 0.
  const channel = entry?.type === 'group' ? entry : undefined;
  const colleague = entry?.type === 'dm' ? entry : undefined;
  // Only an explicit false closes a channel; a missing value leaves the composer in place.
  const isClosed = channel?.can_send_message === false;

  // A direct chat has one member, the colleague, brought into the shape of a channel's members so
  // that everything below can treat both alike. Channels use what came with the messages.
  const members = useMemo((): readonly GroupMember[] => {
    if (!colleague) return responseMembers ?? NOBODY;
    const { employeeId, name, avatar } = colleague;
    return [{ id: employeeId, name, avatar, profile_image: avatar, email: '' }];
  }, [responseMembers, colleague]);
  // Set from within the messages through the context, and cleared when the pictures are closed;
  // undefined means that none is open.
  const [picture, setPicture] = useState<string>();
  const context = useMessageListContext({ id, chat, members, userId, isClosed, onOpenPicture: setPicture });

  // A closed channel has no field to write in, so the hook gets no key for it.
  useComposerFocus(input, !isClosed ? chatKey(id) : undefined);
  // Also when the channel is closed while somebody writes in it.
  useReaderFocus(area, messages.length > 0 && !chat.loading ? `${chatKey(id)} ${isClosed}` : undefined);
  const isCovered = useIsCovered();
  // The cleanup runs before the next registration, so moving from one chat to another first clears
  // the old one. Being covered clears it too, and uncovering registers it again. lookAgain comes
  // after setOpenChat, so that what it sets off already finds this chat as the open one.
  useEffect(() => {
    if (isCovered) return;
    chatFocusState.setOpenChat(groupId, conversationId);
    lookAgain();
    return () => chatFocusState.setOpenChat();
  }, [groupId, conversationId, isCovered]);

  const { isOver, handlers } = useFileDrop((files) => {
    // Files that do not pass are skipped one by one, and the others still go in. The handlers are
    // not attached at all while the channel is closed.
    for (const file of files) if (validateFile(file)) input.current?.setAttachment(file);
  });

  async function markAsUnread(): Promise<void> {
    if (!entry) return;
    // The server comes first: if it refuses, the message area is left as it was, and the header's
    // callback swallows the rejection.
    await conversationOperations.markChatAsUnread(...who(entry));
    area.current?.markAsUnread();
  }

  // The key on MessageArea mounts it anew for each chat. Without it, state such as whether the
  // reader is at the bottom, or which messages were known at the start, would carry over from the
  // chat before.
  return (
    <section
      aria-label={name}
      data-own-search
      data-unasked={useView(({ isUnasked }) => isUnasked)}
      className="flex min-w-0 flex-1 flex-col"
    >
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
          <ChatThread chat={id} messages={messages} members={members} userId={userId} presence={presence} />
        }
      >
        <div
          data-covered={isCovered || undefined}
          className="relative flex min-h-0 flex-1 flex-col"
          {...(!isClosed && handlers)}
        >
          <MessageArea
            key={chatKey(id)}
            ref={area}
            id={id}
            chat={chat}
            context={context}
            unread={entry?.unreadCount ?? 0}
            isCovered={isCovered}
          />
          {/* It stays while the messages cannot be had: somebody may be in the middle of a sentence. */}
          {channel && isClosed ? (
            <ClosedBar channel={channel} messages={chat.messages} />
          ) : (
            <ChatComposer
              id={id}
              placeholder={groupId ? `Message in #${name}` : `Message ${name}`}
              chat={chat}
              members={members}
              userId={userId}
              input={input}
            />
          )}
          {isOver && <DropNotice title="Drop your file here" text={mostAllowed()} />}
        </div>
      </ChatPanels>
      <ChatPictures messages={messages} opened={picture} onClose={() => setPicture(undefined)} />
    </section>
  );
}
