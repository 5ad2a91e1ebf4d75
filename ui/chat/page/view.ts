/** What the chat page shows at the moment. The parts of the page read it, and change it by the steps below. */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { forgetOnWorkspaceChange } from '../../core/workspace';
import type { ChatId } from '../data/state/chats';
import { isSameChat, readSelection, type Selection } from './selection';

interface ChatView {
  open: Selection;
}

/** The page begins with the chat that was open last. */
const begin = (): ChatView => ({ open: readSelection() });

const store = createStore(begin);
forgetOnWorkspaceChange(() => store.setState(begin(), true));

export const viewNow = store.getState;

export const useView = <T>(choose: (view: ChatView) => T): T => useStore(store, choose);

/** Opens a chat, or none. */
export function openChat(open: ChatId): void {
  if (!isSameChat(open, store.getState().open)) store.setState({ open });
}
