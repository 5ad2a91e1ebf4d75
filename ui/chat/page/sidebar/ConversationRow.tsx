/*
 * Draws one chat as a row of the sidebar and decides which marks it bears. From the entry come two
 * keys: one finds drafts and unfinished edits, the other finds who is typing and what was not
 * sent. These states are ranked, so that typing, a draft and the unread count never show together.
 * The section decides on the menu and on the buttons at the end of the row.
 */
import { BellOff, Hash, Pin, PinOff } from 'lucide-react';
import { memo, type ReactNode } from 'react';
import { ContextMenu, cn, MenuItem, UnreadCount } from '../../../core/controls';
import { PersonName } from '../../../core/people';
import type { PresenceStatus } from '../../data/state/presence';
import { useTypingIndicator } from '../../data/use-typing-indicator';
import { draftKey, isEmptyDraft, useDraft, useHasDraftIn } from '../../messages/composer/drafts';
import { useHasEditIn } from '../../messages/item/unfinished-edits';
import { endOf } from '../channel-end';
import { type Entry, toggleMuted, togglePinned, who } from '../chat-actions';
import { DraftMark } from '../DraftMark';
import { chatOfEntry } from '../selection';
import { UnsentMark } from '../UnsentMark';
import { PresenceAvatar } from './PresenceAvatar';

/**
 * The three dots run the same animation 150 ms apart, which makes a wave of them.
 */
const TypingDots = () => (
  <span className="flex gap-0.75" role="img" aria-label="typing">
    {[0, 150, 300].map((delay) => (
      <span
        key={delay}
        className="size-1 animate-typing rounded-full bg-faint"
        style={{ animationDelay: `${delay}ms` }}
      />
    ))}
  </span>
);

/**
 * Both items toggle, so label and icon follow the entry's present state and not the last click.
 */
function RowMenu({ entry }: { entry: Entry }) {
  const { isPinned, isMuted } = entry;
  return (
    <div className="w-51.5">
      <MenuItem
        icon={isPinned ? <PinOff /> : <Pin />}
        className={cn(isPinned && 'text-brand')}
        onSelect={() => void togglePinned(entry)}
      >
        {isPinned ? 'Unpin' : 'Pin'}
      </MenuItem>
      <MenuItem
        icon={<BellOff />}
        className={cn(isMuted && 'text-brand')}
        onSelect={() => void toggleMuted(entry)}
      >
        {isMuted ? 'Unmute' : 'Mute'}
      </MenuItem>
    </div>
  );
}

interface RowButtonProps {
  label: string;
  onClick(): void;
  className?: string;
  children: ReactNode;
}

/**
 * The click handler and the icon arrive through the rest. An icon has no text, so the label serves
 * as both tooltip and accessible name.
 */
const RowButton = ({ label, className, ...rest }: RowButtonProps) => (
  <button
    type="button"
    title={label}
    aria-label={label}
    {...rest}
    className={cn(
      'grid size-6 place-items-center rounded-sm text-mute transition-colors hover:text-ink',
      className,
    )}
  />
);

/**
 * The row is memoized and its props are compared by identity. A new entry object or a new onOpen
 * function draws it again even if nothing visible has changed.
 */
interface ConversationRowProps {
  entry: Entry;
  /**
   * The same chat may look different by section: only 'pinned' spells out how a channel ended and
   * offers the unpin button, and only 'former' goes without a menu.
   */
  section: 'pinned' | 'others' | 'former';
  /** A colleague's. */
  status?: PresenceStatus;
  isOpen: boolean;
  /** Somebody else in the list has the same name. */
  hasNamesake: boolean;
  /**
   * Needed to build the id of a conversation of two, which is made from both employees.
   */
  me: number;
  /** Whether it shows who types there. Of very many rows nobody reads it. */
  isHeard: boolean;
  onOpen(entry: Entry): void;
}

/** One chat, and how it stands with it. */
export const ConversationRow = memo(function ConversationRow({
  entry,
  section,
  status = 'offline',
  isOpen,
  hasNamesake,
  me,
  isHeard,
  onOpen,
}: ConversationRowProps) {
  const { name, avatar, isMuted, isPinned, unreadCount = 0 } = entry;
  const place = draftKey(...who(entry));
  // Called on a line of its own because a hook behind the || below would be skipped whenever there
  // is a draft, and React needs the same hooks at every render.
  const hasEdit = useHasEditIn(place);
  const hasDraft = !useDraft(place, isEmptyDraft) || hasEdit;
  // Kept apart from hasDraft because it ranks lower: a draft in the chat itself hides the unread
  // count, while one in a reply gives way to it.
  const hasReply = useHasDraftIn(place);
  const end = entry.type === 'group' ? endOf(entry) : undefined;
  // A muted or ended chat never counts as unread here, whatever its number. With 3 unread messages
  // and only a reply begun, this is true and the count shows; once the chat is muted, the draft
  // mark shows instead.
  const isUnread = unreadCount > 0 && !isMuted && !end;
  // Where nobody can write any more it would lead to nothing. A reply far above keeps no count away.
  const showsDraft = (hasDraft || (hasReply && !isUnread)) && !isOpen && !end;

  const { groupId, conversationId } = chatOfEntry(entry, me);
  // The hook has to run at every render, so a row that should not listen leaves out the chat
  // instead of skipping the call.
  const { isTyping } = useTypingIndicator(
    isHeard && !end ? { groupId, conversationId, currentUserId: me } : { currentUserId: me },
  );

  // The search finds rows through the attributes of the button. React writes aria-current="false"
  // for closed chats too, so the attribute is there on every row, while an undefined data-namesake
  // is left out. The name is marked as shared for colleagues only. At the end of the row typing
  // comes before the draft mark, and that before the count; the unsent mark is independent of
  // them. In the pinned section the count fades on hover, because the unpin button appears in its
  // place. A muted chat has the unmute button there instead.
  const row = (
    <li
      className={cn(
        'group relative flex h-8 items-center gap-2 rounded-md pr-2 text-base transition-colors',
        isOpen ? 'bg-selected text-ink' : 'text-quiet hover:bg-hover',
        end && 'text-black',
        end && section === 'pinned' && 'h-11',
      )}
    >
      <button
        type="button"
        aria-current={isOpen}
        data-name={name}
        data-namesake={hasNamesake && entry.type === 'dm' ? name : undefined}
        onClick={() => onOpen(entry)}
        className={cn(
          'ring-inside flex h-full min-w-0 flex-1 items-center gap-2.5 rounded-md pl-2 text-left',
          isOpen && 'font-medium',
          isUnread && !isOpen && 'font-semibold text-ink',
          end && 'opacity-60',
        )}
      >
        {entry.type === 'dm' ? (
          <PresenceAvatar image={avatar} name={name} status={status} />
        ) : (
          <span
            className={cn('grid size-5 place-items-center', !end && !isUnread && !isOpen && 'text-faint')}
          >
            <Hash className="size-4" />
          </span>
        )}
        <span className="min-w-0 flex-1">
          {entry.type === 'dm' && hasNamesake ? (
            <PersonName id={entry.employeeId} name={name} />
          ) : (
            <span title={name} className="block truncate">
              {name}
            </span>
          )}
          {end && section === 'pinned' && <span className="block text-xs">{end.label}</span>}
        </span>
        {isTyping && !isOpen && <TypingDots />}
        {showsDraft && !isTyping && <DraftMark />}
        <UnsentMark chat={{ groupId, conversationId }} />
        {isUnread && !showsDraft && !isTyping && (
          <UnreadCount
            count={unreadCount}
            most={9}
            className={cn(section === 'pinned' && 'group-hover:opacity-0')}
          />
        )}
        {end && section === 'former' && (
          <span title={end.label}>
            <end.Icon className="size-3.5" />
          </span>
        )}
      </button>
      {isMuted && !isTyping && section !== 'former' && (
        <RowButton label="Click to unmute" onClick={() => void toggleMuted(entry)} className="-mr-1">
          <BellOff className="size-3.5" />
        </RowButton>
      )}
      {isPinned && !isMuted && !isTyping && section === 'pinned' && (
        <RowButton
          label="Unpin"
          onClick={() => void togglePinned(entry)}
          className="absolute right-1 bg-inherit opacity-0 group-hover:opacity-100 focus-visible:opacity-100"
        >
          <Pin className="size-3.5 fill-current" />
        </RowButton>
      )}
    </li>
  );
  // A former channel gets the bare row, so it can be opened but not pinned or muted from here.
  return section === 'former' ? row : <ContextMenu menu={<RowMenu entry={entry} />}>{row}</ContextMenu>;
});
