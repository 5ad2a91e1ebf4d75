/*
 * Draws the menu behind the dots button, with marking as unread, pinning and muting. Whether it is
 * open is kept here, as both the button and a keyboard event can change it. Pinned and muted are
 * read from the entry and not copied, so labels and colours follow whatever entry the parent hands
 * in next.
 */
import { BellOff, Ellipsis, MailOpen, Pin } from 'lucide-react';
import { useEffect, useState } from 'react';
import { cn, IconButton, Menu, MenuItem } from '../../../core/controls';
import { listen } from '../../../core/events';
import { type Entry, toggleMuted, togglePinned } from '../chat-actions';

interface QuickActionsDropdownProps {
  entry: Entry;
  onMarkAsUnread(): void;
}

/** What can be done with the open chat as a whole. */
export function QuickActionsDropdown({ entry, onMarkAsUnread }: QuickActionsDropdownProps) {
  const { isPinned, isMuted } = entry;
  const [isOpen, setOpen] = useState(false);
  // Subscribes once, on mount, and hands what listen returns to React as the cleanup. Because the
  // listener is never renewed, it flips the state through a function; reading isOpen directly
  // would see the value of the first render, false, forever.
  useEffect(() => listen('keyboard-quick-actions', () => setOpen((open) => !open)), []);
  return (
    <Menu
      open={isOpen}
      onOpenChange={setOpen}
      align="end"
      className="w-53.5"
      trigger={
        <IconButton label="Quick actions">
          <Ellipsis />
        </IconButton>
      }
    >
      <MenuItem icon={<MailOpen />} onSelect={onMarkAsUnread}>
        Mark As Unread
      </MenuItem>
      <MenuItem
        icon={<Pin />}
        className={cn(isPinned && 'font-medium text-brand')}
        onSelect={() => void togglePinned(entry, true)}
      >
        {isPinned ? 'Unpin' : 'Pin'}
      </MenuItem>
      <MenuItem
        icon={<BellOff />}
        className={cn(isMuted && 'font-medium text-brand')}
        onSelect={() => void toggleMuted(entry, true)}
      >
        {isMuted ? 'Unmute' : 'Mute'}
      </MenuItem>
    </Menu>
  );
}
