/** What the chat page shows at the moment. The parts of the page read it, and change it by the steps below. */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { forgetOnWorkspaceChange } from '../../core/workspace';
import type { ChatId } from '../data/state/chats';
import { isSameChat, readSelection, type Selection } from './selection';

/** A message that the reader is on the way to. */
export interface Target {
  id: string;
  /** Whoever opened the chat for it sees the chat in any case, and needs no word where the message is gone. */
  isQuiet?: boolean;
  /** The messages around it were loaded. */
  isLoaded?: boolean;
}

interface ChatView {
  open: Selection;
  target?: Target;
}

/** The page begins with the chat that was open last. */
const begin = (): ChatView => ({ open: readSelection() });

const store = createStore(begin);
forgetOnWorkspaceChange(() => store.setState(begin(), true));

export const viewNow = store.getState;

export const useView = <T>(choose: (view: ChatView) => T): T => useStore(store, choose);

/** Opens a chat, or none. What was shown beside the former one goes with it, in the same picture. */
export function openChat(open: ChatId): void {
  if (!isSameChat(open, viewNow().open)) store.setState({ open }, true);
}

/** Leads to a message of the open chat. */
export const headFor = (target: Target | undefined): void => store.setState({ target });
