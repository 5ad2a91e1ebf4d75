/*
 * Keeps a list of who else types in a chat or thread, and tells the others when the employee does.
 * Both directions use one channel. Incoming events are sorted by thread and person into a list
 * that belongs to a scope, and a timer takes out those who fall silent. Outgoing ones come from a
 * `typist`, which decides when to tell and is replaced whenever the chat or the employee's details
 * change.
 */
import { useEffect, useMemo, useState } from 'react';
import type { Id } from '../../../bridge';
import { fire } from '../../core/events';
import { PUSHER_CHANNELS, useChannel, usePusher } from '../../core/realtime';
import { nowIso } from '../../core/time';
import { isSameId } from './records/sender';
import { typist } from './typing';

/** Somebody who types. */
export interface TypingUser {
  userId: Id;
  userName: string;
  userAvatar: string;
  /** When they were last heard of, in milliseconds. */
  timestamp: number;
}

/** Every field comes under two names: the applications of the company differ in them. */
interface TypingEvent {
  user_id?: Id;
  userId?: Id;
  user_name?: string;
  userName?: string;
  profile_image?: string;
  profileImage?: string;
  userAvatar?: string;
  user_avatar?: string;
  thread_id?: Id;
  threadId?: Id;
  is_typing?: boolean;
  isTyping?: boolean;
  stopped?: boolean;
}

interface Inputs {
  /** A conversation, "dm_3_7". */
  conversationId?: string | null;
  groupId?: Id | null;
  /** The thread in which the employee writes. It is told of on the channel of its chat. */
  threadId?: Id | null;
  currentUserId?: Id;
  currentUserName?: string;
  currentUserAvatar?: string | null;
}

/** Somebody of whom nothing more is heard has stopped. */
const TYPING_TIMEOUT = 5000;

/**
 * A thread inside a chat uses the chat's channel: group 501 with thread 41 gives the channel of
 * group 501. The thread's own is used only where neither group nor conversation is given.
 */
function channelOf({ groupId, conversationId, threadId }: Inputs): string | null {
  if (groupId) return PUSHER_CHANNELS.group(groupId);
  if (conversationId) return PUSHER_CHANNELS.conversation(conversationId);
  return threadId ? PUSHER_CHANNELS.thread(threadId) : null;
}

/** Who else is typing in a chat or a thread, and what tells them of the employee. */
export function useTypingIndicator(inputs: Inputs) {
  const { threadId, currentUserId, currentUserName, currentUserAvatar } = inputs;
  const channel = channelOf(inputs);
  // The thread is part of it because a chat and its threads share a channel and would otherwise
  // share the list.
  const scope = `${channel} ${threadId ?? ''}`;
  // The list is stored with the scope it was heard in. After a switch it no longer matches and
  // counts as empty at once, with no effect needed to clear it.
  const [heard, setHeard] = useState({ scope, users: [] as readonly TypingUser[] });
  const { getChannel } = usePusher();

  const own = useMemo(
    () =>
      typist((isTyping) => {
        // The channel is looked up when there is something to tell, since it may not yet be open
        // when the typist is made.
        const open = channel && getChannel(channel);
        if (!open || !currentUserId || !currentUserName) return;
        open.trigger('client-typing', {
          user_id: currentUserId,
          userId: currentUserId,
          user_name: currentUserName,
          userName: currentUserName,
          is_typing: isTyping,
          isTyping,
          timestamp: nowIso(),
          ...(currentUserAvatar && { profile_image: currentUserAvatar, profileImage: currentUserAvatar }),
          ...(threadId && { thread_id: threadId, threadId }),
        });
      }),
    [channel, getChannel, threadId, currentUserId, currentUserName, currentUserAvatar],
  );
  // Ends before the channel is released.
  useEffect(() => own.stopTyping, [own]);

  // A list from another scope is dropped here, so the first event after a switch starts from
  // nobody.
  const change = (next: (users: readonly TypingUser[]) => readonly TypingUser[]) =>
    setHeard((now) => ({ scope, users: next(now.scope === scope ? now.users : []) }));

  useChannel(channel, {
    'client-typing'(event: TypingEvent) {
      const userId = event.user_id ?? event.userId;
      const thread = event.thread_id ?? event.threadId;
      // Compared as texts, since ids come as numbers or strings. An event without a thread matches
      // only where none is open, so the chat does not show who types in its threads.
      if (String(thread ?? '') !== String(threadId ?? '')) return;
      if (!userId || isSameId(currentUserId, userId)) return;
      const userName = event.user_name ?? event.userName ?? 'Someone';
      const userAvatar =
        event.profile_image ?? event.profileImage ?? event.userAvatar ?? event.user_avatar ?? '';
      // Comes before the look at the flag: somebody who stops typing is active too.
      fire('presence:activity', { userId, userName, userAvatar });
      // The first flag that is there decides. With none of the three, the event means typing.
      const isTyping = event.is_typing ?? event.isTyping ?? !event.stopped;
      const user = { userId, userName, userAvatar, timestamp: Date.now() };
      // Somebody known keeps their place and gets the new time, so names do not jump about. If one
      // who was not listed stops, the index is -1 and the filter takes nobody out.
      change((users) => {
        const index = users.findIndex((known) => isSameId(userId, known.userId));
        if (!isTyping) return users.filter((_, place) => place !== index);
        return index < 0 ? [...users, user] : users.with(index, user);
      });
    },
  });

  const typingUsers = heard.scope === scope ? heard.users : NOBODY;
  // One timer for whoever was heard of first; the changed list then sets the next. Heard at 0 and
  // 3000, the first goes at 5000, and a new timer of 3000 follows for the second.
  useEffect(() => {
    const [first] = typingUsers.map(({ timestamp }) => timestamp).sort((one, other) => one - other);
    if (first === undefined) return;
    // At exactly 5000 ms somebody is gone, which is the moment for which the timer is set.
    const isHere = ({ timestamp }: TypingUser) => Date.now() - timestamp < TYPING_TIMEOUT;
    const timer = setTimeout(
      () => setHeard(({ users, ...rest }) => ({ ...rest, users: users.filter(isHere) })),
      first + TYPING_TIMEOUT - Date.now(),
    );
    return () => clearTimeout(timer);
  }, [typingUsers]);

  return { typingUsers, isTyping: typingUsers.length > 0, ...own };
}

/**
 * A constant, because a new empty array at each render would run the timer's effect again each
 * time.
 */
const NOBODY: readonly TypingUser[] = [];
