import { Bell, BellOff, Hash, List } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '../../../core/controls';
import { type Entry, toggleMuted } from '../chat-actions';
import { PresenceAvatar } from '../sidebar/PresenceAvatar';
import type { PresenceStatus } from '../sidebar/sections';
import { ChatTabs } from './ChatTabs';
import { QuickActionsDropdown } from './QuickActionsDropdown';

interface ChatHeaderProps {
  /** Nothing until the lists have loaded. */
  entry?: Entry;
  name: string;
  /** A colleague's. */
  status: PresenceStatus;
  onShowList(): void;
  onMarkAsUnread(): void;
  /** Stands before the buttons for the chat as a whole. */
  children?: ReactNode;
}

/** Which chat is open, and what can be done with it. */
export function ChatHeader({ entry, name, status, onShowList, onMarkAsUnread, children }: ChatHeaderProps) {
  return (
    <header className="shrink-0 border-b border-line">
      <div className="flex h-head items-center gap-2 pr-3 pl-8 max-xl:pl-4">
        <IconButton label="Conversations" onClick={onShowList} className="-ml-2 lg:hidden">
          <List />
        </IconButton>
        {entry?.type === 'dm' ? (
          <PresenceAvatar image={entry.avatar} name={name} status={status} size={24} />
        ) : (
          <Hash className="size-4.5 text-faint" />
        )}
        <h1 className="truncate text-lg font-semibold">{name}</h1>
        <span className="flex-1" />
        {children}
        {entry && (
          <>
            <IconButton
              label={entry.isMuted ? 'Unmute notifications' : 'Mute notifications'}
              onClick={() => void toggleMuted(entry, true)}
              className="max-md:hidden"
            >
              {entry.isMuted ? <BellOff /> : <Bell />}
            </IconButton>
            <QuickActionsDropdown entry={entry} onMarkAsUnread={onMarkAsUnread} />
          </>
        )}
      </div>
      <ChatTabs />
    </header>
  );
}
