/*
 * Draws the bar above the open chat: its picture or sign, its name, the buttons that act on it and
 * the tabs below. What it knows comes from two places: the entry handed in by the parent, which
 * can be missing while the lists load, and the view, which already tells a channel from a direct
 * chat. The kind of entry then decides which actions are offered, and a handler left undefined
 * takes its button away. Nothing is kept in state here; clicks go out to dialogs, the profile, the
 * chat actions or the parent.
 */
import { Bell, BellOff, Hash, List, Pencil } from 'lucide-react';
import { IconButton, Skeleton } from '../../../core/controls';
import { isFormer } from '../../data/records/conversation';
import type { PresenceStatus } from '../../data/state/presence';
import { type Entry, toggleMuted } from '../chat-actions';
import { openDialog } from '../dialogs/open-dialog';
import { type ChannelMember, canManage, toCallParticipants } from '../members';
import { FindButton, PinsButton } from '../panels/PanelButtons';
import { PresenceAvatar } from '../sidebar/PresenceAvatar';
import { openProfile, useView } from '../view';
import { CallButton } from './CallButton';
import { ChatTabs } from './ChatTabs';
import { MembersMenu } from './MembersMenu';
import { QuickActionsDropdown } from './QuickActionsDropdown';

interface ChatHeaderProps {
  /** Nothing until the lists have loaded. */
  entry?: Entry;
  /**
   * Shown even while there is no entry, so the parent has to have some text for it from the start.
   */
  name: string;
  /** A colleague's. */
  status: PresenceStatus;
  onShowList(): void;
  onMarkAsUnread(): void;
  /** Of a channel. */
  members: readonly ChannelMember[];
  me: number;
}

/** Which chat is open, and what can be done with it. */
export function ChatHeader({
  entry,
  name,
  status,
  onShowList,
  onMarkAsUnread,
  members,
  me,
}: ChatHeaderProps) {
  // Undefined for a direct chat and also while the entry is missing, so whatever hangs on it is
  // left out in both cases.
  const channel = entry?.type === 'group' ? entry : undefined;
  // Asked of the view because the entry may not be there yet: a channel shows its hash at once, a
  // direct chat a skeleton until its entry comes.
  const isChannel = useView((view) => view.open.groupId !== undefined);
  // Serves both as the click handler and as the test for drawing the pencil, so the two cannot
  // disagree.
  const edit =
    channel && canManage(channel, members, me)
      ? () => openDialog({ kind: 'edit', groupId: channel.id })
      : undefined;
  const showProfile =
    entry?.type === 'dm'
      ? () => openProfile({ id: String(entry.employeeId), name, avatar: entry.avatar, email: '' })
      : undefined;
  // At most one of the two is set, as one needs a channel and the other a direct chat. With
  // neither, as in a channel this employee cannot manage, the name is plain text.
  const open = edit ?? showProfile;
  // Read for a channel only. When it is empty, CallButton draws nothing.
  const callees = toCallParticipants(members, me);
  return (
    <header className="shrink-0 border-b border-line">
      <div className="flex h-head items-center gap-2 pr-3 pl-8 max-xl:pl-4">
        <IconButton label="Conversations" onClick={onShowList} className="-ml-2 lg:hidden">
          <List />
        </IconButton>
        {entry?.type === 'dm' ? (
          <button
            type="button"
            aria-label={`Open ${name}'s profile`}
            onClick={showProfile}
            className="rounded-sm"
          >
            <PresenceAvatar image={entry.avatar} name={name} status={status} size={24} />
          </button>
        ) : isChannel ? (
          <Hash className="size-4.5 text-faint" />
        ) : (
          // The lists say who it is.
          <Skeleton className="size-6 rounded-sm" />
        )}
        <h1 title={name} className="truncate text-lg font-semibold">
          {open ? (
            <button type="button" onClick={open} className="block max-w-full truncate">
              {name}
            </button>
          ) : (
            name
          )}
        </h1>
        {edit && (
          <IconButton size="sm" label="Edit channel" onClick={edit} className="text-faint max-md:hidden">
            <Pencil className="size-3.5" />
          </IconButton>
        )}
        <span className="flex-1" />
        <PinsButton />
        {channel && !isFormer(channel) && members.length > 0 && (
          <>
            <MembersMenu channel={channel} members={members} me={me} />
            <span className="mx-1 h-4 w-px bg-line" />
          </>
        )}
        <FindButton />
        {entry?.type === 'dm' && (
          <CallButton calleeIds={[Number(entry.employeeId)]} peerName={name} peerImage={entry.avatar} />
        )}
        {channel && !isFormer(channel) && (
          <CallButton
            calleeIds={callees.map(({ employeeId }) => employeeId)}
            peerName={name}
            chatGroupId={channel.id}
            roster={callees}
          />
        )}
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
