import { listen } from '../core/events';
import { updateFaviconBadge } from './favicon-badge';

/** By the part of the path that leads to them; the first that fits counts. */
const PAGE_NAMES = [
  ['/chat', 'Chat'],
  ['/task', 'Tasks'],
  ['/timesheet', 'Time Sheet'],
  ['/calendar', 'Calendar'],
  ['/summary', 'Summary'],
  ['/attendance', 'Attendance'],
  ['/notes', 'Notes'],
  ['/whiteboard', 'Whiteboard'],
  ['/planner', 'Planner'],
  ['/select-company', 'Select Company'],
  ['/login', 'Login'],
] as const;

export function getPageName(path: string): string {
  const lower = path.toLowerCase();
  if (lower === '/' || lower === '') return 'Dashboard';
  return PAGE_NAMES.find(([part]) => lower.includes(part))?.[1] ?? 'Rivive';
}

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
