import { Forward } from 'lucide-react';
import type { ReactNode } from 'react';
import { AvatarWithFallback } from '../../../core/images';
import type { ForwardedFrom } from '../../data/records';

interface ForwardedBlockProps {
  caption?: string | null;
  from?: Partial<ForwardedFrom> | null;
  children: ReactNode;
}

const Words = ({ children }: { children: string }) => (
  <p className="max-w-190 wrap-anywhere whitespace-pre-wrap">{children}</p>
);

/** Whose message was passed on, behind a bar, with what it held. */
export function ForwardedBlock({ caption, from, children }: ForwardedBlockProps) {
  const { senderName, senderAvatar, groupName, originalMessage } = from ?? {};
  return (
    <>
      {caption?.trim() && <Words>{caption}</Words>}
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
        {originalMessage && <Words>{originalMessage}</Words>}
        {children}
        {senderName && (
          <p className="mt-1 text-xs text-faint">{groupName ? `Posted in ${groupName}` : 'Direct Message'}</p>
        )}
      </div>
    </>
  );
}
