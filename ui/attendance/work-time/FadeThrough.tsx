import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { cn } from '../../core/controls';

const FADE_MS = 150;

interface FadeThroughProps {
  /** Names the content. Under a new name the old content leaves before the new one enters. */
  name: string;
  className?: string;
  children: ReactNode;
}

export function FadeThrough({ name, className, children }: FadeThroughProps) {
  const [shown, setShown] = useState({ name, children, hasChanged: false });
  const isLeaving = shown.name !== name;
  // What leaves stays as it was last seen.
  if (!isLeaving && shown.children !== children) setShown({ ...shown, children });

  const enter = useEffectEvent(() => setShown({ name, children, hasChanged: true }));
  useEffect(() => {
    if (!isLeaving) return;
    const timer = setTimeout(() => enter(), FADE_MS);
    return () => clearTimeout(timer);
  }, [isLeaving]);

  return (
    <div
      className={cn(
        isLeaving &&
          'pointer-events-none -translate-y-1 opacity-0 transition-[opacity,translate] duration-150',
        !isLeaving && shown.hasChanged && 'animate-rise [--rise-from:4px] [animation-duration:150ms]',
        className,
      )}
    >
      {shown.children}
    </div>
  );
}
