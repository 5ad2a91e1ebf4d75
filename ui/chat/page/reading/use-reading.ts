import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react';
import { listen } from '../../../core/events';
import { useOnlineStatus } from '../../../core/network';
import { isLookedAt, onLooking } from '../../../core/window/looking';
import type { TimelineItem } from '../../data/records/message';
import type { ChatId } from '../../data/state/chats';
import { conversationOperations } from '../../data/use-conversations';
import { answered, BEGINNING, followed, kept, read, returned, visited } from './reading';

/** Anyone who is at the end of a chat for so long has read it. */
const READING_TIME = 1000;

interface Inputs {
  chat: ChatId;
  rows: readonly TimelineItem[];
  me: number;
  /** By the list of chats. */
  unread: number;
  isAtEnd: boolean;
  /** Takes it on itself to tell that the chat was read. */
  onRead?(): void;
}

/** Follows the reader of one chat: what is new to them, and when they have read it. */
export function useReading({ chat, rows, me, unread, isAtEnd, onRead }: Inputs) {
  const [before, setReading] = useState(BEGINNING);
  const isSeen = useSyncExternalStore(onLooking, isLookedAt) && isAtEnd;
  const reading = followed(before, rows, { me, unread, isSeen });
  if (reading !== before) setReading(reading);
  const { hasRead, missed, firstNew } = reading;
  // What the server cannot be told yet is told when the network is back.
  const isReading = useOnlineStatus() && isSeen && !hasRead && rows.length > 0;

  /** By loading the chat the server has these for read. What comes later it has for unread until it is told. */
  const loadedUnread = useRef(unread > 0);
  const finish = useEffectEvent(() => {
    loadedUnread.current = false;
    setReading(read);
    if (onRead) return onRead();
    const { groupId, conversationId = '' } = chat;
    conversationOperations.markAsRead(groupId ?? conversationId, Boolean(groupId));
  });

  useEffect(() => {
    if (!isReading) return;
    const timer = setTimeout(() => finish(), READING_TIME);
    return () => clearTimeout(timer);
  }, [isReading]);

  useEffect(() => {
    const comeBack = () => setReading(returned);
    window.addEventListener('focus', comeBack);
    const end = listen('thread:reply-count-updated', () => setReading(answered));
    return () => {
      window.removeEventListener('focus', comeBack);
      end();
    };
  }, []);

  const [openedAt] = useState(Date.now);
  const leave = useEffectEvent(() => {
    if (loadedUnread.current && !onRead) void conversationOperations.leaveUnread(chat, openedAt, missed);
  });
  useEffect(() => () => leave(), []);

  return {
    /** How many new messages the reader has not gone to see. */
    missed: missed - reading.visited,
    firstNew,
    /** Some of what was unread when the chat was opened is not loaded yet. */
    lacksUnread: (reading.unread ?? 0) > 0 && !firstNew && !hasRead,
    hasRead,
    visit: () => setReading(visited),
    markAsUnread: () => setReading((now) => kept(now, rows, me)),
  };
}
