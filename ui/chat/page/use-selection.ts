/*
 * Keeps the open chat of the view, the lists in the store and what is stored for the next visit in
 * step. Once the lists are there, one effect restores a chat and the next saves whichever is open;
 * a subscription moves on from a channel whose membership ends, and the last effect follows the
 * address. They run in this order, so a chat named in the address is opened after a restored one
 * and wins when both are due at once.
 */
import { useEffect } from 'react';
import { useSearchParams } from 'react-router';
import { LAST_CHAT } from '../../core/storage/keys';
import { local } from '../../core/storage/local';
import { pushRecentItem } from '../../core/storage/recents';
import { isWrittenAfter } from '../../core/window/written';
import { tellRemoval } from '../data/group-events';
import type { ChatState } from '../data/state/chats';
import { chatStore, useChats } from '../data/store';
import { chatIdOf } from '../data/use-messages';
import { draftKey, hasDraft, placeOf } from '../messages/composer/drafts';
import { type Entry, who } from './chat-actions';
import {
  afterLeaving,
  entryOf,
  isNothing,
  isSameChat,
  keepSelection,
  listsIn,
  restored,
  type Selection,
} from './selection';
import { headFor, moveOn, openChat, openThread, useView, viewNow } from './view';

const isListed = ({ contacts, groups = [], conversations = [] }: ChatState): boolean =>
  contacts === 'none' && groups.length + conversations.length > 0;

const keyOf = (entry: Entry): string => draftKey(...who(entry));

const channelIn = ({ groups }: ChatState, groupId: number) => groups?.find(({ id }) => id === groupId);

/** The open chat with its entry in the lists. It is kept for the next visit, and the address may name another one. */
export function useSelection(me: number) {
  // The effects depend on the two ids, not on open, which is a new object on every render and
  // would run them each time.
  const { name: formerName, ...open } = useView((view) => view.open);
  const { groupId, conversationId } = open;
  const entry = useChats((state) => entryOf(open, listsIn(state), me));
  const name = entry?.name ?? formerName ?? '';
  const canRestore = useChats(isListed);
  const [query, setQuery] = useSearchParams();

  useEffect(() => {
    if (!canRestore) return;
    // Read here instead of being dependencies, so that later changes of the lists do not choose a
    // chat again.
    const { open } = viewNow();
    const lists = listsIn(chatStore.getState());
    const drafts = [...lists.groups, ...lists.conversations].map(keyOf).filter(hasDraft);
    // With drafts written in chats 3, 1 and 2 in that order, none is later than 2, so 2 is begun.
    // Without drafts begun is undefined and matches no entry.
    const isLast = (key: string) => !drafts.some((other) => isWrittenAfter(placeOf(other), placeOf(key)));
    const begun = drafts.find(isLast);
    // A session that ended by itself has taken it from the page.
    const last = isNothing(open) && local.getJson<Selection>(LAST_CHAT);
    const before = last && entryOf(last, lists, me) ? last : open;
    const there = restored(before, lists, me, (entry) => keyOf(entry) === begun);
    // Nobody has chosen it again: a reply that lies over it stays.
    if (!isSameChat(there, open)) openChat(there);
  }, [canRestore, me]);

  useEffect(() => {
    keepSelection({ groupId, conversationId, name });
    // With no chat open the stored one is left alone; the restoring above reads it in just that
    // case.
    if (groupId || conversationId) local.setJson(LAST_CHAT, { groupId, conversationId, name });
    if (groupId) pushRecentItem({ kind: 'channel', id: groupId, title: name, sub: 'Channel' });
    else if (conversationId)
      pushRecentItem({ kind: 'dm', id: conversationId, title: name, sub: 'Direct message' });
  }, [groupId, conversationId, name]);

  // An event may tell that the employee's part in the open channel has ended, or only the lists after a gap.
  useEffect(
    () =>
      chatStore.subscribe((now, before) => {
        const { groupId } = viewNow().open;
        if (!groupId || now.groups === before.groups) return;
        const channel = channelIn(now, groupId);
        const isOver = channel?.membership_status === 'removed' || channel?.membership_status === 'left';
        // Only the change from active counts: a channel that had ended before, or is missing from
        // the new list, stays open.
        if (!isOver || channelIn(before, groupId)?.membership_status !== 'active') return;
        if (channel.membership_status === 'removed') tellRemoval(groupId, channel.name);
        moveOn(afterLeaving(groupId, listsIn(now), me));
      }),
    [me],
  );

  useEffect(() => {
    const asked = chatIdOf({
      groupId: Number(query.get('group')),
      conversationId: query.get('dm'),
      userId: me,
    });
    if (!asked) return;
    // Has to come first: a change of chat drops the target and the thread that were set before it.
    openChat(asked);
    const messageId = query.get('messageId');
    if (messageId) headFor({ id: messageId });
    const threadId = query.get('threadId');
    if (threadId) openThread({ id: threadId });
    // Replaces the entry in the history, so that going back does not ask for the chat again.
    setQuery({}, { replace: true });
  }, [query, setQuery, me]);

  return { open, entry, name };
}
