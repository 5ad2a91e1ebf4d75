import type { ReactNode } from 'react';
import { cn } from '../../../core/controls';
import { AvatarWithFallback, useProfileLookup } from '../../../core/images';
import type { ChatMessage } from '../../data/records/message';
import { formatDayLabel } from './dates';

interface ListedMessageProps {
  message: Pick<ChatMessage, 'name' | 'avatar'> &
    Partial<Pick<ChatMessage, 'sender_id' | 'created_at' | 'is_edited'>>;
  /** Says how many lines are shown. */
  className: string;
  /** The words. */
  children: ReactNode;
  /** What else it holds stands below. */
  media?: ReactNode;
}

/** A message outside of its chat: who wrote it and when, and the beginning of what it says. */
export function ListedMessage({ message, className, children, media }: ListedMessageProps) {
  const { sender_id, name, avatar, created_at, is_edited } = message;
  const profile = useProfileLookup(sender_id === undefined ? null : Number(sender_id));
  const writer = profile?.name || name;
  return (
    <div className="flex gap-3">
      <span className="mt-0.5 flex size-9 shrink-0">
        <AvatarWithFallback src={profile?.avatar || avatar} name={writer} size={36} radius={4} />
      </span>
      <div className="min-w-0 flex-1">
        <p className="flex items-baseline gap-2">
          <span className="truncate text-base font-semibold">{writer}</span>
          <time className="text-xs whitespace-nowrap text-faint">{formatDayLabel(created_at)}</time>
          {is_edited && <span className="text-xs text-faint">(edited)</span>}
        </p>
        <div className={cn('text-base wrap-anywhere', className)}>{children}</div>
        {media}
      </div>
    </div>
  );
}
