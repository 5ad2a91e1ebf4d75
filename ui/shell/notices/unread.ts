/**
 * The unread counts of the chats and the tasks. Anyone who knows one better tells it by its event; the rail, the window's
 * title and the application's icon all follow these events, so that they never differ.
 */
import { useSyncExternalStore } from 'react';
import type { Id } from '../../../bridge';
import { RecentKeys } from '../../core/data/recent-keys';
import { forgetOnWorkspaceChange } from '../../core/data/workspace';
import { desktop } from '../../core/desktop';
import { fire, listen } from '../../core/events';
import { answers } from '../../core/notifications/answers';
import { local } from '../../core/storage/local';
import { isMainWindow } from '../../core/window/kind';
import { currentRoute } from '../../core/window/navigation';

declare module '../../core/events' {
  interface WindowEvents {
    /** Messages in the chats of tasks were read. */
    'tasks:unread-count-decrement': { by?: number };
  }
}

export type CountedArea = 'chat' | 'tasks';

const keyOf = (area: CountedArea) => `sidebar:${area}-unread-count`;

const read = (area: CountedArea): number => Number(local.get(keyOf(area))) || 0;

const publish = (area: CountedArea, count: number): void => fire(`${area}:unread-count-update`, { count });

/** Kept for the next start, which shows it until the area itself has counted. */
function keep(area: CountedArea, count: number): void {
  if (count > 0) local.set(keyOf(area), String(count));
  else local.remove(keyOf(area));
}

listen('chat:unread-count-update', ({ count = 0 }) => {
  keep('chat', count);
  if (isMainWindow) void desktop()?.notification.setBadgeCount(count);
});
listen('tasks:unread-count-update', ({ count }) => {
  if (typeof count === 'number') keep('tasks', count);
});
listen('tasks:unread-count-decrement', ({ by = 0 }) => {
  if (by > 0) publish('tasks', Math.max(0, read('tasks') - by));
});
forgetOnWorkspaceChange(() => {
  publish('chat', 0);
  publish('tasks', 0);
});

/** Brings the counts of the last run, or what the chats know by now, to everyone who shows them. */
export function publishKnownCounts(): void {
  publish('chat', answers.countUnreadChats() ?? read('chat'));
  publish('tasks', read('tasks'));
}

/** The events that tell of one message come within a minute. */
const counted = new RecentKeys(60_000);

/** Counts a message that somebody else wrote. */
export function countArrival({ messageId, taskId }: { messageId?: Id; taskId?: Id }): void {
  if (messageId && counted.isRepeat(String(messageId))) return;
  // Chats and tasks hear of the message by the same event, perhaps after this.
  if (taskId) queueMicrotask(() => publish('tasks', answers.countUnreadInTasks() ?? read('tasks') + 1));
  // On the chat screen, the store of the chats publishes each change itself.
  else if (currentRoute().pathname !== '/chat')
    queueMicrotask(() => publish('chat', answers.countUnreadChats() ?? read('chat') + 1));
}

export const useUnreadCount = (area: CountedArea): number =>
  useSyncExternalStore(
    (changed) => listen(`${area}:unread-count-update`, changed),
    () => read(area),
  );
