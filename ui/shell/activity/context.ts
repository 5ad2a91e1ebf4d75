import { createContext, useContext } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import type { ActivityFeed } from './feed';

/** Null until the employee has signed in, and in windows that do not show it. */
export const ActivityContext = createContext<ActivityFeed | null>(null);

export const useActivityFeed = (): ActivityFeed | null => useContext(ActivityContext);

const NOTHING = createStore<Record<number, number>>(() => ({}));

/** How many activities are unread, by the id of the workspace. */
export const useUnreadActivities = (): Record<number, number> =>
  useStore(useActivityFeed()?.unread ?? NOTHING);
