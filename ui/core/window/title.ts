import { listen } from '../events';
import { updateFaviconBadge } from './favicon-badge';

export function windowTitle(unread: number, pageName?: string): string {
  const count = unread > 0 ? `(${unread > 99 ? '99+' : unread}) ` : '';
  return `${count}Rivive${pageName ? ` - ${pageName}` : ''}`;
}

/** Outlives every screen, and the session as well. */
const shown: { pageName?: string; chat: number; tasks: number } = { chat: 0, tasks: 0 };

function refreshWindowTitle(): void {
  const unread = shown.chat + shown.tasks;
  document.title = windowTitle(unread, shown.pageName);
  updateFaviconBadge(unread > 0);
}

/**
 * Names what the window shows. The route does it whenever its path changes; a screen may be more exact after that, and
 * tell which of its tabs is open.
 */
export function setPageName(pageName: string): void {
  shown.pageName = pageName;
  refreshWindowTitle();
}

export function setChatUnreadCount(count = 0): void {
  shown.chat = Math.max(0, count);
  refreshWindowTitle();
}

export function setTaskUnreadCount(count = 0): void {
  shown.tasks = Math.max(0, count);
  refreshWindowTitle();
}

/** Lets the title follow the unread counts for the life of the page. */
export function followUnreadCounts(): void {
  listen('chat:unread-count-update', ({ count }) => setChatUnreadCount(count));
  listen('tasks:unread-count-update', ({ count }) => setTaskUnreadCount(count));
}
