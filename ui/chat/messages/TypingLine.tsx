/*
 * Shows in one line who is typing, with the picture of the first of them.
 */
import { cn } from '../../core/controls';
import { AvatarWithFallback, useProfileLookup } from '../../core/images';
import type { TypingUser } from '../data/use-typing-indicator';
import { typingText } from './thread/replies';

interface TypingLineProps {
  people: readonly TypingUser[];
  /** Its height. */
  className: string;
}

/** Stands above a composer. */
export function TypingLine({ people, className }: TypingLineProps) {
  const [first] = people;
  // Asked even when nobody types, because a hook has to run at each render.
  const profile = useProfileLookup(Number(first?.userId), first?.userName, first?.userAvatar);
  // The paragraph stays when it is empty, so its height is kept and screen readers notice the text
  // that comes into it.
  return (
    <p aria-live="polite" className={cn('flex items-center gap-2 text-xs text-quiet', className)}>
      {first && <AvatarWithFallback src={profile?.avatar} name={first.userName} size={20} radius={10} />}
      {typingText(people)}
    </p>
  );
}
