import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { cn } from '../../core/controls';
import { slide } from './slide';
import { useLeaving } from './use-leaving';

interface AnimatedChipProps {
  title?: string;
  className?: string;
  children: ReactNode;
}

const LEAVING_MS = 120;

/** One of several small things in a row. It pops in and out, and glides when others do. */
export function AnimatedChip({ title, className, children }: AnimatedChipProps) {
  const chip = useRef<HTMLSpanElement>(null);
  const place = useRef<{ left: number; top: number }>(undefined);

  // Whatever draws its neighbours anew draws this one as well.
  useLayoutEffect(() => {
    const element = chip.current;
    if (!element) return;
    const { offsetLeft: left, offsetTop: top } = element;
    const before = place.current ?? { left, top };
    place.current = { left, top };
    if (before.left !== left || before.top !== top)
      slide([{ element, x: before.left - left, y: before.top - top }]);
  });
  useLeaving(chip, 'chip-out', LEAVING_MS);

  return (
    <span
      ref={chip}
      title={title}
      className={cn('chip-in inline-flex [transition:translate_var(--spring-chip)]', className)}
    >
      {children}
    </span>
  );
}
