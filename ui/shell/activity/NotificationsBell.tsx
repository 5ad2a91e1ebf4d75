/*
 * Shows a bell button whose popover holds the list of activities, with a dot and a number in the
 * label while something is unread in the current workspace. The feed and the counts come from
 * context; only whether the popover is open is kept here. The panel is loaded on demand, and the
 * same skeleton fills the popover while its code loads and while there is no feed.
 */
import { Bell } from 'lucide-react';
import { Suspense, useState } from 'react';
import {
  IconButton,
  MessageListSkeleton,
  Popover,
  PopoverContent,
  PopoverTrigger,
  UnreadDot,
} from '../../core/controls';
import { onDemand } from '../../core/on-demand';
import { useAuthContext } from '../../core/session';
import { useActivityFeed, useUnreadActivities } from './context';

const ActivityPanel = onDemand(async () => (await import('./ActivityPanel')).ActivityPanel, { ahead: true });

const coming = <MessageListSkeleton count={6} className="px-4 py-14" />;

/** Tells by a dot that something new concerns the employee, and opens the list of it. */
export function NotificationsBell() {
  const feed = useActivityFeed();
  const { currentWorkspace } = useAuthContext();
  // A workspace without an entry counts as 0, which hides the dot and leaves the number out of the
  // label.
  const unread = useUnreadActivities()[currentWorkspace?.company.id ?? 0] ?? 0;
  const [isOpen, setOpen] = useState(false);
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>
        <IconButton
          label={unread ? `Notifications, ${unread} new` : 'Notifications'}
          title="Notifications"
          className="relative"
          data-walkthrough="activity"
        >
          <Bell className="size-4.5" />
          {unread > 0 && <UnreadDot className="top-1.5 right-1.5 ring-2 ring-ground" />}
        </IconButton>
      </PopoverTrigger>
      <PopoverContent
        data-only-read
        align="end"
        aria-label="Notifications"
        className="flex h-140 w-105 flex-col overflow-hidden p-0"
      >
        <Suspense fallback={coming}>
          {feed ? <ActivityPanel feed={feed} unread={unread} onClose={() => setOpen(false)} /> : coming}
        </Suspense>
      </PopoverContent>
    </Popover>
  );
}
