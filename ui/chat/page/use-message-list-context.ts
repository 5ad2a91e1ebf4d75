/*
 * Gathers what the message list of the open chat needs into one memoised object: members, pins,
 * the place of its drafts, the threads with unfinished replies, and the functions that act on one
 * message. Those functions come in two layers: the ones from useMessageActions, then the ones
 * added here that pin, forward or answer in a thread. Both layers are held by useMemo, so the
 * object stays the same until an input changes; a members list made anew on each render would undo
 * that.
 */
import { useMemo } from 'react';
import { toast } from '../../core/toast';
import type { ChatMessage } from '../data/records/message';
import type { ChatId } from '../data/state/chats';
import { partnerIn } from '../data/state/contacts';
import { failedIn } from '../data/state/outbox';
import { numberOf } from '../data/state/timeline';
import { useChats } from '../data/store';
import type { useMessages } from '../data/use-messages';
import { draftKey, useThreadDrafts } from '../messages/composer/drafts';
import type { GroupMember } from '../messages/text/people';
import { askWhereToForward } from './dialogs/forwarding';
import { jumpToDate } from './jump-to-date';
import type { MessageListContext } from './list/Message';
import { focusComposer } from './use-composer-focus';
import { useMessageActions } from './use-message-actions';
import { usePins } from './use-pins';
import { openAgent, openProfile, openThread, useView } from './view';

/** The server has to know the message that is answered. */
function replyInThread(parent: ChatMessage): void {
  // Ids that numberOf turns into 0 or less are refused before anything opens, so the panel and the
  // focus stay as they were.
  if (numberOf(parent.id) <= 0) {
    toast.info('One moment', 'Wait for the message to finish syncing before starting a thread.');
    return;
  }
  openThread({ id: parent.id, parent });
  // It may be open already, beside a message that is being written.
  focusComposer('[aria-label=Thread]');
}

interface Inputs {
  id: ChatId;
  chat: ReturnType<typeof useMessages>;
  members: readonly GroupMember[];
  userId: number;
  isClosed: boolean;
  /** Has to stay the same. */
  onOpenPicture(messageId: string): void;
}

/** What can be done with the messages of the open chat. */
export function useMessageListContext({
  id,
  chat,
  members,
  userId,
  isClosed,
  onOpenPicture,
}: Inputs): MessageListContext {
  const openedThread = useView(({ thread }) => thread?.id);
  const partner = partnerIn(id.conversationId ?? '', userId);
  const drafts = useThreadDrafts(partner, id.groupId, openedThread);
  const place = draftKey(partner, id.groupId);
  // A reply that could not be sent is found like one that was not finished. Texts can be compared.
  const unsent = useChats(({ outbox }) =>
    failedIn(outbox, id)
      .map(({ chat: { threadOf } }) => threadOf)
      .filter((thread) => thread !== openedThread)
      .join(),
  );
  // Failed replies in threads 7 and 9 arrive as '7,9' and are split here again. As a string they
  // keep the memo, where a fresh array from the selector would differ each time. A thread may
  // stand in the list twice.
  const threadDrafts = useMemo(() => [...drafts, ...unsent.split(',')], [drafts, unsent]);
  const { pins, pin, unpin } = usePins(id);
  const actionsOf = useMessageActions(chat, onOpenPicture);
  const actionsFor = useMemo(
    (): MessageListContext['actionsFor'] => (message) => ({
      ...actionsOf(message),
      onPin: () => pin(message),
      onUnpin: () => unpin(message.id),
      onForward: () => askWhereToForward(message, members),
      onReplyInThread: () => replyInThread(message),
    }),
    [actionsOf, members, pin, unpin],
  );
  // The openers and jumpToDate belong to their modules and stay the same, so they are not among
  // the dependencies.
  return useMemo(
    () => ({
      userId,
      chat: place,
      members,
      isClosed,
      pins,
      threadDrafts,
      actionsFor,
      onPersonClick: openProfile,
      onAgentClick: openAgent,
      onJump: jumpToDate,
    }),
    [userId, place, members, isClosed, pins, threadDrafts, actionsFor],
  );
}
