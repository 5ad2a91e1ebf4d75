import { useEffect, useState } from 'react';
import { listen } from '../core/events';
import type { Workspace } from '../core/session';
import { local } from '../core/storage/local';

declare module '../core/events' {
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

const keyOfWorkspace = () => {
  const workspace = local.getJson<Workspace>('current_workspace');
  return `rivive.recents.v1:${workspace?.company?.id ?? 'default'}`;
};

/** The items that the employee opened in this workspace, newest first. */
export function readRecentItems(): RecentItem[] {
  const kept = local.getJson<unknown>(keyOfWorkspace());
  return Array.isArray(kept) ? kept : [];
}

export function useRecentItems(): RecentItem[] {
  const [items, setItems] = useState(readRecentItems);
  useEffect(() => listen('recents:changed', () => setItems(readRecentItems())), []);
  return items;
}
