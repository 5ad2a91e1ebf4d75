/*
 * Shows a button with the first faces and the number of members, and behind it a popover with the
 * full list and the actions on the channel. The menu works out what this employee may do and hands
 * each row a removal function or none, so the rows hold no rules about rights. Removing somebody
 * happens in the row itself, while adding people, leaving and deleting close the popover and go on
 * in a dialog. Names and pictures are looked up by member id, in the rows and the faces alike.
 */
import { LogOut, Trash2, UserPlus, Users, X } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import {
  Button,
  cn,
  Dots,
  focusPanel,
  IconButton,
  MenuRow,
  MenuSeparator,
  Popover,
  PopoverContent,
  PopoverTrigger,
} from '../../../core/controls';
import { AvatarWithFallback, useProfileLookup } from '../../../core/images';
import { PersonName } from '../../../core/people';
import type { GroupConversation } from '../../data/records/conversation';
import { nameOf, pictureOf } from '../../data/records/sender';
import { removeMember } from '../channel-operations';
import { openDialog } from '../dialogs/open-dialog';
import { type ChannelMember, canManage, canRemove, isAdmin } from '../members';

/**
 * In pixels. It sets the height of a row and is multiplied to get that of the list, so both stay
 * in step.
 */
const ROW = 38;
/**
 * Five members take 5 × 38 = 190 and fit; six would take 228, so the list stops at 200 and
 * scrolls.
 */
const HIGHEST = 200;

/** A member as the company knows them now. */
function useMember(member: ChannelMember): { name: string; avatar: string } {
  // The lookup comes first, so a current name wins over the one in the member record, which is
  // used only when the lookup gives nothing.
  return useProfileLookup(Number(member.id)) ?? { name: nameOf(member), avatar: pictureOf(member) };
}

function Face({ member, className }: { member: ChannelMember; className?: string }) {
  const { name, avatar } = useMember(member);
  return (
    <span className={cn('flex rounded-full', className)}>
      <AvatarWithFallback src={avatar} name={name} size={20} radius={10} />
    </span>
  );
}

interface MemberRowProps {
  member: ChannelMember;
  isAdmin: boolean;
  /** Left out, the member cannot be removed by this employee. */
  onRemove?(): Promise<unknown>;
}

function MemberRow({ member, isAdmin, onRemove }: MemberRowProps) {
  const { name } = useMember(member);
  // True while the removal is under way. The button is then disabled and shows dots, and it stays
  // visible even when the pointer has left the row.
  const [isLeaving, setLeaving] = useState(false);
  async function remove(): Promise<void> {
    // Set before the request goes out, so that the disabled button takes no second click for the
    // same member.
    setLeaving(true);
    await onRemove?.();
    setLeaving(false);
  }
  return (
    <li
      className="group flex items-center gap-2.5 rounded-md pr-1 pl-2 hover:bg-hover"
      style={{ height: ROW }}
    >
      <Face member={member} />
      <span className="flex min-w-0 flex-1 text-sm">
        <PersonName id={Number(member.id)} name={name} />
      </span>
      {isAdmin && <span className="pr-1 text-xs text-faint">Admin</span>}
      {onRemove && (
        <IconButton
          size="sm"
          label={`Remove ${name}`}
          disabled={isLeaving}
          onClick={remove}
          className={cn(!isLeaving && 'opacity-0 group-hover:opacity-100 focus-visible:opacity-100')}
        >
          {isLeaving ? <Dots className="size-3.5" /> : <X className="size-3.5" />}
        </IconButton>
      )}
    </li>
  );
}

interface MembersMenuProps {
  channel: GroupConversation;
  members: readonly ChannelMember[];
  me: number;
}

/** The members of the open channel, and what can be done about them. */
export function MembersMenu({ channel, members, me }: MembersMenuProps) {
  const [isOpen, setOpen] = useState(false);
  // Decides the rows at the foot: a manager gets Add People and Delete Channel, anybody else Leave
  // Channel, which the general channel does not offer.
  const isManager = canManage(channel, members, me);
  // Builds one row at the foot. The kinds it takes are those whose dialog needs just the id of the
  // channel.
  const entry = (kind: 'addPeople' | 'leave' | 'delete', icon: ReactNode, label: string) => (
    <MenuRow
      icon={icon}
      danger={kind === 'delete'}
      className="[&>svg]:mx-0.5"
      onClick={() => {
        // The popover is open as long as this state says so, so the row closes it itself before
        // the dialog appears over the chats.
        setOpen(false);
        openDialog({ kind, groupId: channel.id });
      }}
    >
      {label}
    </MenuRow>
  );
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>
        <Button
          variant="quiet"
          size="sm"
          aria-label={`Members, ${members.length}`}
          className="gap-2 aria-expanded:bg-black/5 aria-expanded:text-ink"
        >
          <span className="flex max-md:hidden">
            {members.slice(0, 3).map((member) => (
              <Face key={member.id} member={member} className="ring-2 ring-surface not-first:-ml-0.75" />
            ))}
          </span>
          <Users className="md:hidden" />
          {members.length}
        </Button>
      </PopoverTrigger>
      <PopoverContent
        data-only-read
        align="end"
        className="w-70"
        aria-label="Members"
        // The first button removes somebody: a blank of anyone who only looks, and writes on, must not press it.
        onOpenAutoFocus={focusPanel}
      >
        <ul className="scroll-y" style={{ height: Math.min(Math.max(members.length, 1) * ROW, HIGHEST) }}>
          {members.length === 0 && <li className="px-2 py-2 text-sm text-faint">No members found</li>}
          {members.map((member) => (
            <MemberRow
              key={member.id}
              member={member}
              isAdmin={isAdmin(member, channel)}
              onRemove={
                canRemove(member, channel, members, me)
                  ? () => removeMember(channel.id, Number(member.id))
                  : undefined
              }
            />
          ))}
        </ul>
        {!channel.is_general && <MenuSeparator />}
        {isManager && entry('addPeople', <UserPlus />, 'Add People')}
        {!isManager && !channel.is_general && entry('leave', <LogOut />, 'Leave Channel')}
        {isManager && entry('delete', <Trash2 />, 'Delete Channel')}
      </PopoverContent>
    </Popover>
  );
}
