import { useEffect, useEffectEvent, useRef } from 'react';
import { listen } from '../../core/events';
import type { PresenceStatus } from '../data/state/presence';
import { chatStore, me } from '../data/store';
import { isNothing, isSameChat, listsIn, neighbourOf, type Selection } from './selection';
import { chatsInOrder } from './sidebar/sections';
import { closeSide, closeThread, openChat, showTab, turnToFind, viewNow } from './view';

const STEPS = {
  'keyboard-navigate-up': -1,
  'keyboard-go-back': -1,
  'keyboard-navigate-down': 1,
  'keyboard-go-forward': 1,
} as const;

/** So long somebody who looks into another chat, or answers there, means to go back. */
const BACK_MS = 2 * 60_000;

/** What the keys of the application do on this page. */
export function useChatKeys(statusOf: (employeeId: number) => PresenceStatus): void {
  const way = useRef<{ from: Selection; to: Selection; step: 1 | -1; at: number }[]>([]);
  const go = useEffectEvent((step: 1 | -1) => {
    const { open: from } = viewNow();
    const last = way.current.at(-1);
    if (last?.step === -step && isSameChat(last.to, from) && Date.now() - last.at < BACK_MS) {
      // What was read or answered has another place in the list by now: its neighbour would get the next words.
      way.current.pop();
      return openChat(last.from);
    }
    const chats = chatsInOrder(listsIn(chatStore.getState()), statusOf);
    const to = neighbourOf(from, chats, me(), step);
    if (!to) return;
    way.current.push({ from, to, step, at: Date.now() });
    openChat(to);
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
