import { useEffect, useState } from 'react';
import { fire, listen } from '../events';
import type { Workspace } from '../session';
import { local } from './local';

declare module '../events' {
  interface WindowEvents {
    /** The list of recently opened items was written anew. */
    'recents:changed': undefined;
  }
}

/** Something that the employee opened a while ago. */
export interface RecentItem {
  kind: 'task' | 'project' | 'channel' | 'dm' | 'gpt';
  id: string;
  title: string;
  sub: string;
  /** When, in milliseconds of this machine's clock. */
  at: number;
}

const MOST = 12;

const keyOfWorkspace = () => {
  const workspace = local.getJson<Workspace>('current_workspace');
  return `rivive.recents.v1:${workspace?.company?.id ?? 'default'}`;
};

/** The items that the employee opened in this workspace, newest first. */
export function readRecentItems(): RecentItem[] {
  const kept = local.getJson<unknown>(keyOfWorkspace());
  return Array.isArray(kept) ? kept : [];
}

/** Remembers that the employee opened something. */
export function pushRecentItem({
  id,
  title,
  ...item
}: Omit<RecentItem, 'id' | 'at'> & { id: number | string }): void {
  if (!id || !title) return;
  const entry = { ...item, id: String(id), title, at: Date.now() };
  const others = readRecentItems().filter(({ kind, id }) => kind !== entry.kind || id !== entry.id);
  local.setJson(keyOfWorkspace(), [entry, ...others].slice(0, MOST));
  fire('recents:changed');
}

export function useRecentItems(): RecentItem[] {
  const [items, setItems] = useState(readRecentItems);
  useEffect(() => listen('recents:changed', () => setItems(readRecentItems())), []);
  return items;
}
