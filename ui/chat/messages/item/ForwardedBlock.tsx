/*
 * Draws a message that was passed on: first the caption written with it, then, behind a bar, its
 * source, its original text and the children. A sender's name decides the form: with one, the
 * block is headed by avatar and name and ends with where it was posted; without one, a single line
 * tells the group, or just that it was forwarded.
 */
import { Forward } from 'lucide-react';
import type { ReactNode } from 'react';
import { AvatarWithFallback } from '../../../core/images';
import type { ForwardedFrom } from '../../data/records';
import type { MessageContext } from '../text/MentionText';
import { MessageText } from './MessageText';

interface ForwardedBlockProps {
  caption?: string | null;
  from?: Partial<ForwardedFrom> | null;
  /** Whom the texts may mention. */
  people: MessageContext;
  children: ReactNode;
}

/** Whose message was passed on, behind a bar, with what it held. */
export function ForwardedBlock({ caption, from, people, children }: ForwardedBlockProps) {
  // A source that is null or missing leaves each of these undefined: the block then says
  // "Forwarded" and still shows the children.
  const { senderName, senderAvatar, groupName, originalMessage } = from ?? {};
  return (
    <>
      {caption?.trim() && <MessageText text={caption} {...people} />}
      <div className="relative mt-1 pl-3.5 before:absolute before:inset-y-0.5 before:left-0 before:w-0.75 before:rounded-full before:bg-edge">
        {senderName ? (
          <p className="flex items-center gap-1.5 text-sm font-medium">
            <AvatarWithFallback src={senderAvatar} name={senderName} size={16} radius={3} />
            {senderName}
          </p>
        ) : (
          <p className="flex items-center gap-1.5 text-sm text-quiet">
            <Forward className="size-3.5" />
            {groupName ? `Forwarded from ${groupName}` : 'Forwarded'}
          </p>
        )}
        {originalMessage && <MessageText text={originalMessage} {...people} />}
        {children}
        {senderName && (
          <p className="mt-1 text-xs text-faint">{groupName ? `Posted in ${groupName}` : 'Direct Message'}</p>
        )}
      </div>
    </>
  );
}
