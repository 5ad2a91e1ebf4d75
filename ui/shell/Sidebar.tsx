/*
 * Lays out the main navigation: the entries of one table in their order, then a gap, then the
 * settings at the foot. One path test serves both the links, which mark the current entry, and
 * `screenName`, so the two cannot disagree. Apart from projects it compares exactly:
 * `/projects/5/tasks` belongs to Tasks, but `/tasks/5` belongs to no entry.
 */
import {
  Calendar,
  CircleCheck,
  Clock,
  House,
  MessageSquare,
  NotebookText,
  ReceiptText,
  Settings,
} from 'lucide-react';
import type { ComponentType, MouseEvent } from 'react';
import { Link, useLocation } from 'react-router';
import { useWaitingApprovals } from '../assistant';
import { cn, Mark, UnreadCount } from '../core/controls';
import { typeOnScreen } from '../core/window/typed-ahead';
import { type CountedArea, useUnreadCount } from './notices/unread';

interface Entry {
  to: string;
  name: string;
  Icon: ComponentType<{ className?: string }>;
  /** Shows how much is unread there, or waits for the employee. */
  counts?: CountedArea | 'approvals';
  /** Its message field takes the focus by itself. */
  isWrittenIn?: boolean;
}

const ENTRIES: Entry[] = [
  { to: '/', name: 'Home', Icon: House },
  { to: '/chat', name: 'Chat', Icon: MessageSquare, counts: 'chat', isWrittenIn: true },
  { to: '/tasks', name: 'Tasks', Icon: CircleCheck, counts: 'tasks' },
  { to: '/planner', name: 'Planner', Icon: Calendar },
  { to: '/timesheet', name: 'Timesheet', Icon: Clock },
  { to: '/summary', name: 'Summaries', Icon: NotebookText },
  { to: '/invoicing', name: 'Invoice', Icon: ReceiptText },
  {
    to: '/gpt',
    name: 'Rivive',
    // Gives `Mark` the same signature as the other icons, so `EntryLink` can pass its size and
    // colour classes to either.
    Icon: ({ className }) => <Mark className={cn('p-0.5', className)} />,
    counts: 'approvals',
    isWrittenIn: true,
  },
];

/**
 * Apart from `ENTRIES` because it is drawn below the gap; `screenName` searches both.
 */
const SETTINGS: Entry = { to: '/settings', name: 'Settings', Icon: Settings };

// A project is a view of the tasks.
const isAt = (to: string, pathname: string): boolean =>
  pathname === to || (to === '/tasks' && pathname.startsWith('/projects/'));

/** What the navigation calls the screen that is open, if it leads there. */
export const screenName = (pathname: string): string | undefined =>
  [...ENTRIES, SETTINGS].find(({ to }) => isAt(to, pathname))?.name;

const BADGE = 'absolute top-1 left-9.5 h-4 min-w-4 px-1 ring-2 ring-ground';
/**
 * A component of its own because the count comes from a hook. `EntryLink` can mount it for some
 * entries only, whereas it could not call the hook itself under a condition.
 */
const UnreadBadge = ({ area }: { area: CountedArea }) => (
  <UnreadCount count={useUnreadCount(area)} className={BADGE} />
);
const ApprovalsBadge = () => (
  <UnreadCount count={useWaitingApprovals()} label="Waiting for your approval" className={BADGE} />
);

/**
 * With one of these keys held, the browser opens the link elsewhere and this window stays on its
 * screen, so `typeOnScreen` must not run here.
 */
function writeThere({ ctrlKey, metaKey, shiftKey }: MouseEvent): void {
  if (!(ctrlKey || metaKey || shiftKey)) typeOnScreen();
}

function EntryLink({ to, name, Icon, counts, isWrittenIn }: Entry) {
  const { pathname } = useLocation();
  const isCurrent = isAt(to, pathname);
  // The approvals badge goes while its own screen is open, but the chat and task counts stay even
  // there. `writeThere` is attached only to links that lead away from the current screen.
  return (
    <Link
      to={to}
      draggable={false}
      onClick={isWrittenIn && !isCurrent ? writeThere : undefined}
      aria-current={isCurrent ? 'page' : undefined}
      className={cn(
        'relative flex h-13 w-16.5 shrink-0 flex-col items-center justify-center gap-1 rounded-md text-2xs transition-colors',
        isCurrent ? 'bg-black/6 font-medium text-ink' : 'text-quiet hover:bg-black/4 hover:text-ink',
      )}
    >
      <Icon className={cn('size-5', isCurrent && 'text-brand')} />
      <span className="leading-3.5">{name}</span>
      {counts === 'approvals' ? !isCurrent && <ApprovalsBadge /> : counts && <UnreadBadge area={counts} />}
    </Link>
  );
}

export function Sidebar() {
  return (
    <nav
      className="scroll-bare flex flex-col items-center gap-0.5 pt-1 pb-3 select-none"
      aria-label="Main"
      data-walkthrough="navigation"
    >
      {ENTRIES.map((entry) => (
        <EntryLink key={entry.to} {...entry} />
      ))}
      <span className="flex-1" />
      <EntryLink {...SETTINGS} />
    </nav>
  );
}
