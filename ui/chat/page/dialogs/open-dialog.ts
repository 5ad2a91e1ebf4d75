/** The dialog that lies over the chats. Whatever leads to one opens it here, wherever it stands. */
import { useStore } from 'zustand';
import { workspaceStore } from '../../../core/data/workspace';

export type ChatDialog =
  | { kind: 'create' }
  | { kind: 'edit' | 'addPeople' | 'leave' | 'delete'; groupId: number }
  | { kind: 'forward'; messageId: number; preview: string };

const store = workspaceStore<{ dialog?: ChatDialog }>(() => ({}));

export const useOpenDialog = () => useStore(store, ({ dialog }) => dialog);

export const openDialog = (dialog: ChatDialog): void => store.setState({ dialog });

/** Closes this dialog. Another one that has opened since stays. */
export function closeDialog(dialog: ChatDialog): void {
  if (store.getState().dialog === dialog) store.setState({ dialog: undefined });
}
