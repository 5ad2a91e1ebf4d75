/*
 * Shows the thread that the view says is open, and opens one unasked when a
 * `pusher:thread_created` event concerns the employee. The view holds little more than the
 * thread's id, so the parent message is looked up among the chat's messages and remembered while
 * they are reloaded. `Thread` then loads the replies, hands them to `ThreadPanel` and reports them
 * back with `keepThread`. That report is what the rescue later goes by when the parent is deleted:
 * drafts, unfinished edits and refused replies move to the chat's own field or list.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { listen } from '../../../core/events';
import { useAuthContext } from '../../../core/session';
import { toast } from '../../../core/toast';
import { type ChatMessage, isSystemMessage, type TimelineItem } from '../../data/records/message';
import { chatOf, type ThreadEvent } from '../../data/records/payloads';
import { isSameId } from '../../data/records/sender';
import type { ChatId } from '../../data/state/chats';
import { partnerIn } from '../../data/state/contacts';
import { failedIn, movedToChat } from '../../data/state/outbox';
import { applyChange, useChats } from '../../data/store';
import type { usePresence } from '../../data/use-presence';
import { useThreads } from '../../data/use-threads';
import { draftKey, moveDraft, useThreadDrafts } from '../../messages/composer/drafts';
import { rescueEdit } from '../../messages/composer/use-rescued-edits';
import type { GroupMember } from '../../messages/text/people';
import { ThreadPanel } from '../../messages/thread/ThreadPanel';
import { useChatCard } from '../chat-cards';
import { isSameChat } from '../selection';
import {
  closeThread,
  hasRoomBeside,
  keepThread,
  type OpenThread,
  openAgent,
  openProfile,
  openThread,
  threadLeftIn,
  useView,
  viewNow,
} from '../view';
import { concerns } from './self-opening';

interface ThreadPlace {
  chat: ChatId;
  members: readonly GroupMember[];
  userId: number;
  presence: ReturnType<typeof usePresence>;
}

/** No thread can be opened below a deleted message: what was being written there goes on in the chat. */
function useRescuedReplies(messages: readonly TimelineItem[], { chat, userId }: ThreadPlace): void {
  const partner = partnerIn(chat.conversationId ?? '', userId);
  const drafts = useThreadDrafts(partner, chat.groupId);
  // System messages and those that still exist give an empty array, which `flatMap` drops, so just
  // the ids of the deleted ones remain.
  const gone = messages.flatMap((item) => (!isSystemMessage(item) && item.is_deleted ? item.id : []));
  // One draft is taken at a time. The effect below depends on this id and runs again when another
  // takes its place.
  const homeless = gone.find((id) => drafts.includes(id));
  const last = threadLeftIn(chat);
  // The thread last left in this chat matters only if its own parent is among the deleted
  // messages.
  const edited = last && gone.includes(last.id) ? last : undefined;
  // Before the chat's own field is focused, so that anyone who types goes on behind the last word.
  useLayoutEffect(() => {
    const key = draftKey(partner, chat.groupId);
    // The filter does the moving too: `rescueEdit` is called for each remembered reply, and the
    // ids for which it reports something stay. An empty list means that there is no edit to
    // announce.
    const edits = edited?.replies?.filter((id) => rescueEdit(id, key, true)) ?? [];
    if (homeless) moveDraft(draftKey(partner, chat.groupId, homeless), key);
    if (homeless || edits.length > 0)
      toast.info('Message deleted', 'Your reply to it is now in the message field of the chat.');
  }, [homeless, edited, partner, chat.groupId]);

  // What was sent there in the same moment was refused: it would be seen nowhere. Texts can be compared.
  const refused = useChats(({ outbox }) =>
    failedIn(outbox, chat)
      .filter(({ chat: { threadOf = '' } }) => gone.includes(threadOf))
      .map(({ id }) => id)
      .join(),
  );
  useEffect(() => applyChange(...refused.split(',').map(movedToChat)), [refused]);
}

/**
 * Narrows the result to `ChatMessage`, so callers can read ids and senders without checking for
 * system messages again.
 */
const findIn = (messages: readonly TimelineItem[], isMeant: (message: ChatMessage) => boolean) =>
  messages.find((item): item is ChatMessage => !isSystemMessage(item) && isMeant(item));

/**
 * The message below which a thread stands. It stays when its chat is loaded anew, perhaps without it: somebody may be
 * writing in the thread.
 */
function useParent(
  thread: OpenThread | undefined,
  messages: readonly TimelineItem[],
): ChatMessage | undefined {
  const [last, setLast] = useState<{ thread?: OpenThread; parent?: ChatMessage }>({});
  // The id may be that of the parent message or that of the thread itself. The message id is tried
  // first over the whole list, and a `threadId` counts only if no message has that id.
  const found =
    thread &&
    (findIn(messages, ({ id }) => id === thread.id) ??
      findIn(messages, ({ threadId }) => isSameId(threadId, thread.id)));
  // Set while rendering, so the condition must turn false at once, or React would render without
  // end. After the call both halves match what was stored.
  if (found && (found !== last.parent || thread !== last.thread)) setLast({ thread, parent: found });
  // If the messages go from one with id 7 to none, `last.parent` still gives message 7. The thread
  // is compared as an object, so one opened afterwards does not inherit the parent of the one
  // before and falls back on its own.
  return found ?? (thread && thread === last.thread ? last.parent : thread?.parent);
}

interface ChatThreadProps extends ThreadPlace {
  /** Those of the chat. */
  messages: readonly TimelineItem[];
}

/** The open thread of a chat. One that concerns the employee opens by itself. */
export function ChatThread({ messages, ...place }: ChatThreadProps) {
  const thread = useView((view) => view.thread);
  const parent = useParent(thread, messages);

  // An effect event sees the messages and the chat of the latest rendering, though the listener
  // below is registered just once.
  const follow = useEffectEvent((event: ThreadEvent) => {
    const id = String(event.parent_message_id ?? '');
    const message = findIn(messages, (one) => one.id === id);
    // An event for an older message that is not loaded still counts if it names this chat.
    const isHere = message !== undefined || isSameChat(chatOf(event), place.chat);
    // Read when the event comes: the user may have changed the tab or opened something since the
    // last rendering.
    const { tab, thread: open, side } = viewNow();
    // It must not cover the field in which somebody may be writing, nor close the one in which they search.
    if (
      id &&
      isHere &&
      hasRoomBeside.matches &&
      tab === 'Chat' &&
      !open &&
      side?.kind !== 'find' &&
      concerns(event, place.userId, message?.sender_id)
    )
      openThread({ id, isUnasked: true });
  });
  // What `listen` returns ends the listening, and the effect hands it to React as its cleanup.
  useEffect(() => listen('pusher:thread_created', (event) => follow(event)), []);

  // Stands before the return and apart from `thread`, as a reply may be left in a thread that is
  // closed by now.
  useRescuedReplies(messages, place);

  const isGone = parent?.is_deleted;
  // The panel is gone in the same rendering already. This clears the view as well, which would
  // otherwise go on naming a thread that is not shown.
  useEffect(() => {
    if (isGone) closeThread();
  }, [isGone]);

  // With the parent's id as key, another thread starts with fresh state, while the same one keeps
  // its field through a reload. A thread that opened by itself leaves the focus where it is.
  return parent && !isGone ? (
    <Thread key={parent.id} parent={parent} takesFocus={!thread?.isUnasked} {...place} />
  ) : null;
}

interface ThreadProps extends ThreadPlace {
  parent: ChatMessage;
  takesFocus: boolean;
}

function Thread({ chat, parent, members, userId, presence, takesFocus }: ThreadProps) {
  const fullScreen = useView((view) => view.tab === 'Threads');
  const { name, profile_image } = useAuthContext().employee ?? {};
  const self = { currentUserName: name, currentUserAvatar: profile_image ?? undefined };
  const thread = useThreads({ ...chat, parentMessageId: parent.id, userId, ...self });
  const { threadMessages: replies } = thread;
  // Runs again with every change of the replies, so that the list is up to date when the parent is
  // deleted. `void` keeps React from taking a result for a cleanup.
  useEffect(() => void keepThread(chat, parent, replies), [chat, parent, replies]);
  const card = useChatCard({ threadOf: parent.id });
  return (
    <ThreadPanel
      {...thread}
      {...presence}
      originalMessage={parent}
      currentUserId={userId}
      receiverId={partnerIn(chat.conversationId ?? '', userId)}
      groupId={chat.groupId}
      groupMembers={members}
      agentSlot={card}
      fullScreen={fullScreen}
      takesFocus={takesFocus}
      onSendReply={thread.sendReply}
      onEditReply={thread.editReply}
      onDeleteReply={thread.deleteReply}
      onResendReply={thread.resendReply}
      onReact={thread.toggleReaction}
      onRemoveReaction={thread.removeReaction}
      onAddUploadingMessage={thread.addUploadingMessage}
      onRemoveUploadingMessage={thread.removeUploadingMessage}
      onAvatarClick={openProfile}
      onAgentClick={openAgent}
      onClose={closeThread}
    />
  );
}
