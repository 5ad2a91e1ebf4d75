import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import type { CalendarEvent } from '../../calendar';
import { listen } from '../../core/events';
import { forgetOnWorkspaceChange, inThisWorkspace } from '../../core/module-cache';
import type { TaskBoardResponse } from '../../tasks';
import { questionsAbout } from '../state/questions';

/** What Home itself asks for. */
interface Dashboard {
  tasks: TaskBoardResponse;
  [ofDay: `meetings:${string}`]: CalendarEvent[];
}

type Key = keyof Dashboard;

const dashboardCache = new Map<Key, { data: unknown; at: number }>();
const readers = new Set<() => void>();

function subscribe(changed: () => void): () => void {
  readers.add(changed);
  return () => readers.delete(changed);
}

/** What was loaded last, however old it is; `fresh` says whether it is younger than so many milliseconds. */
export function readDashboardCache<K extends Key>(key: K) {
  const kept = dashboardCache.get(key);
  return (
    kept && { data: kept.data as Dashboard[K], fresh: (maxAge: number) => Date.now() - kept.at < maxAge }
  );
}

export function writeDashboardCache<K extends Key>(key: K, data: Dashboard[K]): void {
  dashboardCache.set(key, { data, at: Date.now() });
  for (const changed of readers) changed();
}

forgetOnWorkspaceChange(() => dashboardCache.clear());

for (const event of [
  'pusher:task_assigned',
  'pusher:task_created',
  'pusher:task_updated',
  'pusher:task_deleted',
  'pusher:task_member_changed',
] as const)
  listen(event, () => {
    const tasks = dashboardCache.get('tasks');
    // Good enough to begin the next visit with, but that one asks again.
    if (tasks) tasks.at = 0;
  });

/**
 * Shows the last answer at once, and asks again unless it is fresh. `failed` means that there is nothing to show. `ask`
 * has to keep its identity.
 */
export function useDashboard<K extends Key>(key: K, freshFor: number, ask: () => Promise<Dashboard[K]>) {
  const data = useSyncExternalStore(subscribe, () => readDashboardCache(key)?.data);
  const [failed, setFailed] = useState(false);

  const reload = useCallback(async () => {
    setFailed(false);
    const isNewest = questionsAbout(key).ask();
    try {
      const answer = await inThisWorkspace(ask());
      if (isNewest()) writeDashboardCache(key, answer);
    } catch {
      // The client has said what went wrong.
      setFailed(true);
    }
  }, [key, ask]);

  useEffect(() => {
    if (!readDashboardCache(key)?.fresh(freshFor)) reload();
    return listen('pusher:resumed', reload);
  }, [key, freshFor, reload]);

  return { data, failed: failed && !data, reload };
}
