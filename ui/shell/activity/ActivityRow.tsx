/*
 * Draws one activity as a list item: a wide button that opens it, with a checkbox and two icon
 * buttons laid over it as siblings. Nothing is stored here; whether this row is chosen, and
 * whether choosing is going on at all, come in as props, and what the user does goes out through
 * the callbacks. The picture and the checkbox share the left corner, so one fades as the other
 * appears: on hover, on keyboard focus, or for as long as rows are being chosen.
 */
import { Bell, Calendar, CircleCheck, Mail, MailOpen, Megaphone, Trash2 } from 'lucide-react';
import { type Activity, wordsOf } from '../../chat';
import { Checkbox, cn, IconButton, UnreadDot } from '../../core/controls';
import { AvatarWithFallback } from '../../core/images';
import { withoutMarksOfText } from '../../core/text/plain-signs';
import { formatMessageTime } from '../../core/time';

/** Stands where nobody in particular caused it. */
function Sign({ type }: { type: string }) {
  // Goes by the prefix, so "meeting_reminder" and "event_invitation" both give the calendar. A
  // type with none of these prefixes falls to the bell.
  if (type.startsWith('announcement')) return <Megaphone />;
  if (type.startsWith('meeting') || type.startsWith('event')) return <Calendar />;
  return type.startsWith('task') ? <CircleCheck /> : <Bell />;
}

interface ActivityRowProps {
  activity: Activity;
  chosen: boolean;
  /** Some are chosen: then every row shows its box. */
  choosing: boolean;
  onOpen(): void;
  onChoose(): void;
  /**
   * Takes the state that is wanted, not the present one: the button of an unread row passes true.
   */
  onRead(isRead: boolean): void;
  /**
   * Gets the list item around the pressed button, looked up at the moment of the click.
   */
  onDelete(row: Element | null): void;
}

export function ActivityRow({
  activity,
  chosen,
  choosing,
  onOpen,
  onChoose,
  onRead,
  onDelete,
}: ActivityRowProps) {
  const { title, message, actor, is_read, created_at, data } = activity;
  // Hides by opacity alone, so the controls stay in the tab order. Once one has keyboard focus,
  // the group variant makes them visible.
  const hidden = 'opacity-0 group-hover:opacity-100 group-has-focus-visible:opacity-100';
  return (
    <li className={cn('group relative', chosen && 'bg-selected')}>
      <button
        type="button"
        data-row
        onClick={onOpen}
        className="ring-inside flex w-full gap-3 py-2.5 pr-10 pl-4 text-left transition-colors hover:bg-hover"
      >
        <span
          aria-hidden
          className={cn(
            'mt-0.5 size-8 shrink-0 transition-opacity',
            choosing ? 'opacity-0' : 'group-hover:opacity-0 group-has-focus-visible:opacity-0',
          )}
        >
          {actor ? (
            <AvatarWithFallback src={actor.profile_image} name={actor.name} size={32} radius={16} />
          ) : (
            <span className="grid size-8 place-items-center rounded-md bg-ground text-quiet">
              <Sign type={data.type} />
            </span>
          )}
        </span>
        <span className="min-w-0 flex-1">
          <span className={cn('block text-sm wrap-anywhere', !is_read && 'font-medium')}>
            {!is_read && <span className="sr-only">New: </span>}
            {title}
          </span>
          {message && (
            <span className="block truncate text-sm text-quiet">
              {data.message_id ? wordsOf(message) : withoutMarksOfText(message)}
            </span>
          )}
          <span className="mt-0.5 block text-xs text-faint">{formatMessageTime(created_at)}</span>
        </span>
      </button>
      <Checkbox
        aria-label={`Select: ${title}`}
        checked={chosen}
        onChange={onChoose}
        className={cn('absolute top-5 left-6', !choosing && hidden)}
      />
      {!is_read && <UnreadDot className="top-4 right-4" />}
      <span className={cn('absolute right-3 bottom-1 flex', hidden)}>
        <IconButton
          size="sm"
          label={is_read ? 'Mark as unread' : 'Mark as read'}
          onClick={() => onRead(!is_read)}
        >
          {is_read ? <Mail /> : <MailOpen />}
        </IconButton>
        <IconButton size="sm" label="Delete" onClick={(event) => onDelete(event.currentTarget.closest('li'))}>
          <Trash2 />
        </IconButton>
      </span>
    </li>
  );
}
