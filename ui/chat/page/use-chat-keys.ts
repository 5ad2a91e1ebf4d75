import { useEffect, useEffectEvent } from 'react';
import { listen } from '../../core/events';
import type { PresenceStatus } from '../data/state/presence';
import { chatStore, me } from '../data/store';
import { isNothing, listsIn, neighbourOf } from './selection';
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
  const go = useEffectEvent((step: 1 | -1) => {
    const chats = chatsInOrder(listsIn(chatStore.getState()), statusOf);
    const next = neighbourOf(viewNow().open, chats, me(), step);
    if (next) openChat(next);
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
