import { useEffect, useEffectEvent, useRef } from 'react';
import { listen } from '../../core/events';
import { CALLED_AWAY_MS } from '../../core/window/written';
import type { ChatId } from '../data/state/chats';
import type { PresenceStatus } from '../data/state/presence';
import { chatStore, me } from '../data/store';
import { chatOfEntry, isNothing, isSameChat, listsIn, neighbourOf, type Selection } from './selection';
import { chatsInOrder } from './sidebar/sections';
import { closeSide, closeThread, openChat, showTab, turnToFind, viewNow } from './view';

const STEPS = {
  'keyboard-navigate-up': -1,
  'keyboard-go-back': -1,
  'keyboard-navigate-down': 1,
  'keyboard-go-forward': 1,
} as const;

/** What the keys of the application do on this page. */
export function useChatKeys(statusOf: (employeeId: number) => PresenceStatus): void {
  /** The chats to which the keys have led, from the top of the list to its end as it was then, and the last of them. */
  const way = useRef<{ chats: readonly Selection[]; last?: Selection; at: number }>({ chats: [], at: 0 });
  const go = useEffectEvent((step: 1 | -1) => {
    const { open } = viewNow();
    const { last, at } = way.current;
    const isOnWay = last && isSameChat(last, open) && Date.now() - at < CALLED_AWAY_MS;
    let chats = isOnWay ? way.current.chats : [open];
    // Whoever has read or answered something on the way goes back to where they were. It has changed its place in the list, and
    // a neighbour would get their next words.
    let next = chats[chats.findIndex((chat) => isSameChat(chat, open)) + step];
    if (!next) {
      const all = chatsInOrder(listsIn(chatStore.getState()), statusOf);
      // One that was passed may be next again: it is still unread, and stands above those that were read.
      const isPassed = (chat: ChatId) =>
        !isSameChat(chat, open) && chats.some((one) => isSameChat(one, chat));
      const others = all.filter((entry) => !isPassed(chatOfEntry(entry, me())));
      const found = neighbourOf(open, others.length > 1 ? others : all, me(), step);
      if (!found) return;
      if (chats.some((chat) => isSameChat(chat, found))) chats = [open];
      chats = step > 0 ? [...chats, found] : [found, ...chats];
      next = found;
    }
    way.current = { chats, last: next, at: Date.now() };
    openChat(next);
  });
  useEffect(() => {
    const ends = Object.entries(STEPS).map(([event, step]) =>
      listen(event as keyof typeof STEPS, () => go(step)),
    );
    ends.push(
      listen('keyboard-search', () => {
        if (!isNothing(viewNow().open)) turnToFind(false);
      }),
      listen('keyboard-close-modals', () => {
        const { side, tab } = viewNow();
        // Under a profile a reply may be half-written: the next words would go to the whole chat.
        if (side) closeSide();
        // The button that has opened them still has the focus: the next blank would press it.
        else if (tab === 'Pins') showTab('Chat');
        else closeThread();
      }),
    );
    return () => {
      for (const end of ends) end();
    };
  }, []);
}
