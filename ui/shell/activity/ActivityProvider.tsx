/*
 * Creates a feed for the current employee and workspace, connects it to the events that change it
 * and offers it through a context, which holds null until the feed exists. A change of workspace
 * or employee ends the old feed with its listeners and starts again.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { listen } from '../../core/events';
import { loadPart } from '../../core/on-demand';
import { PUSHER_CHANNELS, useChannel } from '../../core/realtime';
import { useAuthContext } from '../../core/session';
import { whenAtRest } from '../../core/window/at-rest';
import { isMainWindow } from '../../core/window/kind';
import { ActivityContext } from './context';
import type { ActivityFeed } from './feed';

/** Keeps what concerns the employee, in the workspace that they are in, for as long as they are signed in. */
export function ActivityProvider({ children }: { children: ReactNode }) {
  const { loginCompleted, employee, currentWorkspace } = useAuthContext();
  const [feed, setFeed] = useState<ActivityFeed | null>(null);
  const employeeId = employee?.id;
  const workspaceId = currentWorkspace?.company.id;

  useEffect(() => {
    if (!isMainWindow || !loginCompleted || !employeeId || !workspaceId) return;
    // Holds the reset from the start, so the clean-up also works if it comes before the feed
    // exists.
    let ends = [() => setFeed(null)];
    let isOver = false;
    const stayAway = whenAtRest(async () => {
      const { ActivityFeed } = await loadPart(() => import('./feed'));
      // The clean-up may have run during the import. A feed and listeners set up after that would
      // never be ended.
      if (isOver) return;
      const feed = new ActivityFeed(workspaceId);
      setFeed(feed);
      void feed.refresh();
      ends = [
        ...ends,
        listen('pusher:new_activity', (event) => feed.receive(event.activity ?? event)),
        listen('pusher:resumed', () => feed.refresh()),
        listen('subjects:seen', (subjects) => feed.noteSeen(subjects)),
      ];
    });
    return () => {
      isOver = true;
      stayAway();
      for (const end of ends) end();
    };
  }, [loginCompleted, employeeId, workspaceId]);

  const personId = employee?.workspace_user_id;
  // Passes null instead of a channel until both the feed and the person's id are there.
  useChannel(feed && personId ? PUSHER_CHANNELS.crossWorkspaceUser(personId) : null, {
    cross_workspace_activity: (count: Parameters<ActivityFeed['receiveCount']>[0]) =>
      feed?.receiveCount(count),
  });

  return <ActivityContext value={feed}>{children}</ActivityContext>;
}
