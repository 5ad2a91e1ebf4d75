import { createContext, useContext, useSyncExternalStore } from 'react';
import type { ActivityFeed } from './feed';

/** Null until the employee has signed in, and in windows that do not show it. */
export const ActivityContext = createContext<ActivityFeed | null>(null);

export const useActivityFeed = (): ActivityFeed | null => useContext(ActivityContext);

const NOTHING: ReadonlyMap<number, number> = new Map();
const neverChanges = () => () => {};

/** How many activities are unread, by the id of the workspace. */
export function useUnreadActivities(): ReadonlyMap<number, number> {
  const feed = useActivityFeed();
  return useSyncExternalStore(feed?.subscribe ?? neverChanges, feed?.getUnread ?? (() => NOTHING));
}
