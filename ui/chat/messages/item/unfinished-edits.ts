/** Edits of messages that are neither saved nor given up. Anyone who left the chat or the application goes on with them. */
import { useSyncExternalStore } from 'react';
import type { Id } from '../../../../bridge';
import { unsentKey } from '../../../core/session';
import { isFree, letGo, take } from '../../../core/session/kept-places';
import { followKept } from '../../../core/storage/follow';
import { local } from '../../../core/storage/local';
import { CALLED_AWAY_MS, isJustLeft } from '../../../core/window/written';

interface UnfinishedEdit {
  /** The message as it was when it was changed. */
  of: string;
  text: string;
  ids: [name: string, id: Id][];
  /** When it was written. */
  at?: number;
  /** Where the message stands, as drafts name it. */
  chat?: string;
}

/** Where the edit of a message is kept; replies have numbers of their own. */
export const editKey = (id: Id, isReply = false): string => unsentKey(`edit-${isReply ? 'reply-' : ''}${id}`);

export const readEdit = (key: string) => local.getJson<UnfinishedEdit>(key);

const followWindows = followKept(undefined, 'edit-');

/** Whether an edit waits to go on. It may be saved in another window. */
export const useHasEdit = (key: string): boolean =>
  useSyncExternalStore(followWindows, () => local.get(key) !== null);

const isIn = (chat: string): boolean => {
  const [start = '', end = ''] = editKey('*').split('*');
  const isOwn = (key: string) => key.startsWith(start) && key.endsWith(end);
  return Object.keys(localStorage).some((key) => isOwn(key) && readEdit(key)?.chat === chat);
};

/** For lists of chats: whoever was called away from an edit would not know where it waits. */
export const useHasEditIn = (chat: string): boolean => useSyncExternalStore(followWindows, () => isIn(chat));

export const keepEdit = (key: string, edit: UnfinishedEdit) =>
  local.setJson(key, { ...edit, at: Date.now() });

/** Whether somebody was called away from an edit, also by the end of a page that told nothing. No other tab has it open then. */
export function isInterrupted(key: string): boolean {
  const edit = readEdit(key);
  const isRecent = Date.now() - (edit?.at ?? 0) < CALLED_AWAY_MS;
  return edit !== undefined && isFree(key) && (isRecent || isJustLeft(key));
}

/** Has an edit open in this tab alone, until the returned operation. */
export function holdEdit(place: string): () => void {
  const holder = { place };
  take(holder, place);
  return () => letGo(holder);
}

/** Forgets an edit, unless another window has written another one since. */
export function forgetEdit(key: string, text = readEdit(key)?.text): void {
  if (readEdit(key)?.text === text) local.remove(key);
}
