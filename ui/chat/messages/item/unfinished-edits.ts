/** Edits of messages that are neither saved nor given up. Anyone who left the chat or the application goes on with them. */
import { useSyncExternalStore } from 'react';
import type { Id } from '../../../../bridge';
import { unsentKey } from '../../../core/session';
import { followKept } from '../../../core/storage/follow';
import { local } from '../../../core/storage/local';

interface UnfinishedEdit {
  /** The message as it was when it was changed. */
  of: string;
  text: string;
  ids: [name: string, id: Id][];
}

/** Where the edit of a message is kept; replies have numbers of their own. */
export const editKey = (id: Id, isReply = false): string => unsentKey(`edit-${isReply ? 'reply-' : ''}${id}`);

export const readEdit = (key: string) => local.getJson<UnfinishedEdit>(key);

const followWindows = followKept();

/** Whether an edit waits to go on. It may be saved in another window. */
export const useHasEdit = (key: string): boolean =>
  useSyncExternalStore(followWindows, () => local.get(key) !== null);

export const keepEdit = (key: string, edit: UnfinishedEdit) => local.setJson(key, edit);

/** Forgets an edit, unless another window has written another one since. */
export function forgetEdit(key: string, text = readEdit(key)?.text): void {
  if (readEdit(key)?.text === text) local.remove(key);
}
