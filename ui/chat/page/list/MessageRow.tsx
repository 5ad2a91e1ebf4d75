/*
 * Draws one message with its reactions, replies and state of sending, and lets its writer edit,
 * delete or resend it. The row itself only remembers whether it is being edited, and the unsaved
 * text lives in the edit field until that closes. Changes leave through the callbacks with the id
 * of the message, and the row shows them once a changed message comes back as a prop.
 */
import { CircleAlert, Clock, Pencil, Trash2 } from 'lucide-react';
import { memo, useState } from 'react';
import { Button, cn, confirmDialog, IconButton, TextArea } from '../../../core/controls';
import { AvatarWithFallback } from '../../../core/images';
import type { ChatMessage } from '../../data/records/message';
import { previewOf } from '../../data/records/preview';
import { MarkdownMessage } from '../../messages/text/MarkdownMessage';

/**
 * The field does not close itself. Whoever renders it has to take it away on either call.
 */
interface EditFieldProps {
  text: string;
  onSave(text: string): void;
  onCancel(): void;
}

function EditField({ text, onSave, onCancel }: EditFieldProps) {
  // The text is taken over once, when the field appears. If the message changes meanwhile, what
  // has been typed stays.
  const [value, setValue] = useState(text);
  // An empty or untouched text counts as a cancel, so nobody can empty a message by editing it.
  // Otherwise the ends are trimmed: "  Hi " is saved as "Hi".
  const save = () => (value.trim() && value !== text ? onSave(value.trim()) : onCancel());
  return (
    <div className="max-w-190 py-1">
      <TextArea
        autoFocus
        aria-label="Edit message"
        value={value}
        onChange={(event) => setValue(event.currentTarget.value)}
        onKeyDown={(event) => {
          if (event.key === 'Escape') onCancel();
          // Shift with Enter is left to the browser, which begins a new line. Escape ends here
          // too, after the cancel above.
          if (event.key !== 'Enter' || event.shiftKey) return;
          // Without this, Enter would also put a line break into the text.
          event.preventDefault();
          save();
        }}
      />
      <div className="mt-1.5 flex justify-end gap-2">
        <Button variant="outline" size="sm" onClick={onCancel}>
          Cancel
        </Button>
        <Button size="sm" onClick={save}>
          Save
        </Button>
      </div>
    </div>
  );
}

/**
 * The row is memoized, so the callbacks must stay the same functions between renders, or it is
 * drawn anew each time. They are handed the id, which lets one function serve many rows.
 */
interface MessageRowProps {
  message: ChatMessage;
  isOwn: boolean;
  /** Somebody else wrote before, or it is long ago. */
  isFirst: boolean;
  isHighlighted: boolean;
  onEdit(id: string, text: string): void;
  onDelete(id: string): void;
  onResend(id: string): void;
}

/**
 * Asked before onDelete is called. Whoever declines leaves the message as it was.
 */
async function confirmDeletion(): Promise<boolean> {
  return confirmDialog({ title: 'Delete this message?', action: 'Delete', danger: true });
}

/** One message, with what its writer can still do about it. */
export const MessageRow = memo(function MessageRow({
  message,
  isOwn,
  isFirst,
  isHighlighted,
  onEdit,
  onDelete,
  onResend,
}: MessageRowProps) {
  // Belongs to this row alone: if the row is unmounted, a begun edit is lost with it.
  const [isEditing, setIsEditing] = useState(false);
  const { id, name, avatar, time, status, is_deleted, is_edited, reactions, mentions_data } = message;
  // Besides being the employee's own and not deleted, the message needs an id of digits only:
  // "901" gets the tools, "draft-1" does not.
  const canChange = isOwn && !is_deleted && /^\d+$/.test(id);
  return (
    <article
      data-message-id={id}
      className={cn(
        'group relative flex gap-3 pr-6 pl-8 transition-colors hover:bg-sunken max-xl:pr-2 max-xl:pl-4',
        isFirst ? 'pt-2' : 'pt-0.5',
        isHighlighted && 'bg-hover',
      )}
    >
      {isFirst ? (
        <AvatarWithFallback src={avatar} name={name} size={35} radius={6} />
      ) : (
        <time className="w-8.75 shrink-0 pt-0.75 text-right text-2xs text-faint opacity-0 group-hover:opacity-100">
          {time.replace(/\s[AP]M$/, '')}
        </time>
      )}
      <div className="min-w-0 flex-1">
        {isFirst && (
          <header className="flex items-baseline gap-2">
            <span className="text-base font-semibold">{name}</span>
            <time className="text-xs text-faint">{time}</time>
          </header>
        )}
        {isEditing ? (
          <EditField
            text={message.message}
            onCancel={() => setIsEditing(false)}
            onSave={(text) => {
              // The field closes without waiting for the save, so the former text shows until the
              // message prop carries the new one.
              setIsEditing(false);
              onEdit(id, text);
            }}
          />
        ) : (
          <div className={cn('text-base xl:text-md', is_deleted && 'text-faint italic')}>
            <MarkdownMessage text={message.message || previewOf(message)} mentions={mentions_data} />
            {is_edited && !is_deleted && <span className="text-xs text-faint">(edited)</span>}
          </div>
        )}
        {reactions.length > 0 && (
          <ul className="mt-1 flex gap-1 text-xs text-quiet">
            {reactions.map(({ emoji, count }) => (
              <li key={emoji} className="rounded-full border border-line px-2 py-0.5">
                {emoji} {count}
              </li>
            ))}
          </ul>
        )}
        {Boolean(message.thread_count) && (
          <p className="mt-1 text-sm font-medium text-brand">
            {message.thread_count === 1 ? '1 reply' : `${message.thread_count} replies`}
          </p>
        )}
        {status === 'queued' && (
          <p className="flex items-center gap-1 text-xs text-faint">
            <Clock className="size-3" /> Waiting for the network
          </p>
        )}
        {status === 'error' && (
          <p className="flex items-center gap-1.5 text-xs text-danger-ink">
            <CircleAlert className="size-3" /> Not sent
            <Button variant="quiet" size="sm" onClick={() => onResend(id)}>
              Retry
            </Button>
          </p>
        )}
      </div>
      {canChange && !isEditing && (
        <div className="absolute -top-3 right-6 hidden rounded-lg bg-surface p-0.5 shadow-md group-focus-within:flex group-hover:flex max-xl:right-2">
          <IconButton size="sm" label="Edit" onClick={() => setIsEditing(true)}>
            <Pencil className="size-4" />
          </IconButton>
          <IconButton
            size="sm"
            label="Delete"
            onClick={async () => (await confirmDeletion()) && onDelete(id)}
          >
            <Trash2 className="size-4" />
          </IconButton>
        </div>
      )}
    </article>
  );
});
