/*
 * Draws a single chat that the address of its window names. The ids in the query lead to the
 * messages, to the entry in the lists and to the card above the composer. The messages pass
 * through `shownRows` into a list whose rows share one `context`, and what is pressed there comes
 * back as `profile` or `picture`. The composer's handle is shared by the first focus, `useWriteOn`
 * and the rescued edits.
 */
import { Users, X } from 'lucide-react';
import { useEffect, useMemo, useRef, useState } from 'react';
import { useSearchParams } from 'react-router';
import { EmptyState, IconButton, VirtualList } from '../core/controls';
import { AvatarWithFallback } from '../core/images';
import { useAuthContext } from '../core/session';
import { useWriteOn } from '../core/window/use-write-on';
import { rowKeyOf } from './data/records/message';
import { partnerIn } from './data/state/contacts';
import { useConversations } from './data/use-conversations';
import { chatIdOf, useMessages } from './data/use-messages';
import { Arrivals } from './messages/Arrivals';
import { ChatInput, type ChatInputHandle } from './messages/composer/ChatInput';
import { draftKey } from './messages/composer/drafts';
import { useRescuedEdits } from './messages/composer/use-rescued-edits';
import { MessageRegion } from './messages/MessageRegion';
import type { MentionTarget } from './messages/text/people';
import { ClosedBar } from './page/channel-end';
import { useChatCard } from './page/chat-cards';
import { ChatPictures } from './page/list/ChatPictures';
import type { MessageListContext } from './page/list/Message';
import { Row } from './page/list/Row';
import { shownRows } from './page/list/rows';
import { EmployeeProfilePanel } from './page/panels/EmployeeProfilePanel';
import { entryOf } from './page/selection';
import { useMessageActions } from './page/use-message-actions';

/** What one person writes within so many milliseconds has one head here. */
const TOGETHER = 120_000;

/** One conversation in a window of its own. */
export function PopoutChatPage() {
  const [query] = useSearchParams();
  const { employee } = useAuthContext();
  const userId = employee?.id ?? 0;
  // Name and kind are read from the address, so the header can be drawn before an entry is found.
  // Only the exact text `true` makes it a channel.
  const name = query.get('chatName') || 'Chat';
  const isChannel = query.get('isGroup') === 'true';
  // `Number(null)` is 0, so an address without `groupId` asks with 0, and one that holds letters
  // asks with `NaN`.
  const asked = {
    conversationId: query.get('conversationId'),
    groupId: Number(query.get('groupId')),
    userId,
  };
  // Where no chat can be made of the address, both ids are undefined and the hooks below still
  // run, as React needs the same hooks at every drawing.
  const { groupId, conversationId } = chatIdOf(asked) ?? {};
  const card = useChatCard({ groupId, conversationId });
  const entry = entryOf({ groupId, conversationId }, useConversations(), userId);
  const chat = useMessages({
    ...asked,
    currentUserName: employee?.name,
    currentUserAvatar: employee?.profile_image ?? undefined,
  });
  // Taken out of `chat` so that `context` depends on the members alone and not on the whole
  // object.
  const { responseMembers } = chat;
  const rows = useMemo(() => shownRows(chat.messages), [chat.messages]);
  /** Of the person who was pressed last in a channel. It can be folded away. */
  const [profile, setProfile] = useState<{ person: MentionTarget; isShown: boolean }>();
  // Set through the message actions, and cleared when `ChatPictures` closes.
  const [picture, setPicture] = useState<string>();
  const composer = useRef<ChatInputHandle>(null);
  // Once, when the window opens. Where the closed bar stands in place of the composer, the handle
  // is null and nothing happens.
  useEffect(() => composer.current?.focus(), []);
  useWriteOn(composer);

  // The composer below gets the same `receiverId` and `groupId` that make the draft key here. The
  // two places have to agree, or a rescued edit would belong to another draft.
  const receiverId = partnerIn(conversationId ?? '', userId);
  useRescuedEdits(chat.messages, draftKey(receiverId, groupId), composer);

  const actionsFor = useMessageActions(chat, setPicture);
  // Stays the same object until one of its parts changes, so rows are not handed a new one at each
  // drawing. Pins are left empty here, and people can be pressed only in a channel.
  const context = useMemo(
    (): MessageListContext => ({
      userId,
      members: responseMembers ?? [],
      pins: [],
      actionsFor,
      onPersonClick: isChannel ? (person) => setProfile({ person, isShown: true }) : undefined,
    }),
    [isChannel, userId, responseMembers, actionsFor],
  );

  // The header's button folds the profile away and brings it back with the same person, while the
  // panel's own `onClose` forgets the person and so disables the button until somebody is pressed
  // again. Only a group entry without `can_send_message` loses the composer; while no entry is
  // found, it stays. The list and `Arrivals` work on `rows`, but the closed bar and the pictures
  // get all of `chat.messages`.
  return (
    <main className="relative flex h-dvh bg-surface">
      <div className="flex min-w-0 flex-1 flex-col">
        <header className="flex h-15 shrink-0 items-center gap-3 border-b border-line px-4">
          <AvatarWithFallback src={entry?.avatar} name={name} />
          <div className="min-w-0 flex-1">
            <h1 className="truncate text-base font-semibold">{name}</h1>
            {isChannel && <p className="text-xs text-faint">Group Chat</p>}
          </div>
          {isChannel && (
            <IconButton
              label="Profile"
              aria-pressed={profile?.isShown ?? false}
              disabled={!profile}
              onClick={() => setProfile(profile && { ...profile, isShown: !profile.isShown })}
            >
              <Users className="size-4.5" />
            </IconButton>
          )}
          <IconButton label="Close" onClick={() => window.close()}>
            <X className="size-4.5" />
          </IconButton>
        </header>
        <Arrivals messages={rows} isLoading={chat.loading} me={userId} />
        {rows.length === 0 ? (
          <EmptyState className="my-auto" title="No messages yet" />
        ) : (
          <MessageRegion>
            <VirtualList items={rows} keyOf={rowKeyOf} estimatedHeight={44} startAt="end">
              {(_, index) => <Row rows={rows} index={index} context={context} together={TOGETHER} />}
            </VirtualList>
          </MessageRegion>
        )}
        {entry?.type === 'group' && !entry.can_send_message ? (
          <ClosedBar channel={entry} messages={chat.messages} />
        ) : (
          <div className="shrink-0 p-4">
            {card}
            <ChatInput
              ref={composer}
              groupId={groupId}
              receiverId={receiverId}
              groupMembers={context.members}
              onSendMessage={chat.sendMessage}
            />
          </div>
        )}
      </div>
      {profile?.isShown && (
        <EmployeeProfilePanel person={profile.person} onClose={() => setProfile(undefined)} />
      )}
      <ChatPictures messages={chat.messages} opened={picture} onClose={() => setPicture(undefined)} />
    </main>
  );
}
