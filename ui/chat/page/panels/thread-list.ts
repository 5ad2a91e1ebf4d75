/** The threads of a channel, the last active first. */
import { useEffect } from 'react';
import { type LiveList, liveList } from '../../../core/data/live-list';
import { forgetOnWorkspaceChange } from '../../../core/data/workspace';
import { listen } from '../../../core/events';
import type { ThreadInfo } from '../../data/records/server';
import { chatService } from '../../data/requests/service';

const THREADS_PAGE_SIZE = 15;

/**
 * Kept outside the hook, so that a channel shown again starts with the rows it had. A change of
 * workspace empties it.
 */
const lists = new Map<number, LiveList<ThreadInfo>>();
forgetOnWorkspaceChange(() => lists.clear());

function threadsOf(groupId: number): LiveList<ThreadInfo> {
  const known = lists.get(groupId);
  if (known) return known;
  const list = liveList<ThreadInfo>(THREADS_PAGE_SIZE, (page, size) =>
    chatService.getGroupThreads(groupId, page, size),
  );
  lists.set(groupId, list);
  return list;
}

/**
 * These are checked for their channel before they refresh a list; those in `OWN_NEWS` refresh
 * whichever list is shown.
 */
const NEWS = [
  'pusher:thread_created',
  'pusher:thread_reply',
  'pusher:thread_notification',
  'pusher:message_edited',
  'pusher:message_deleted',
] as const;
const OWN_NEWS = ['thread:reply-count-updated', 'thread:reply-count-reconciled'] as const;

/** The threads of a channel, followed for as long as they are shown. What is known of them is there at once. */
export function useThreadList(groupId: number): LiveList<ThreadInfo> {
  // After a change of workspace the next render gets a new list here, and as `list` is a
  // dependency the effect then follows that one.
  const list = threadsOf(groupId);
  useEffect(() => {
    const refresh = () => void list.refresh();
    const ends = [
      ...NEWS.map((event) =>
        listen(event, ({ group_id }) => {
          // An event that names no channel may concern this one, so it refreshes too. `Number`
          // lets "501" match 501.
          if (!group_id || Number(group_id) === groupId) refresh();
        }),
      ),
      ...OWN_NEWS.map((event) => listen(event, refresh)),
      listen('pusher:resumed', refresh),
    ];
    window.addEventListener('focus', refresh);
    // Needed for a known list as well: its rows may have changed while nobody listened.
    refresh();
    return () => {
      window.removeEventListener('focus', refresh);
      for (const end of ends) end();
    };
  }, [list, groupId]);
  return list;
}
