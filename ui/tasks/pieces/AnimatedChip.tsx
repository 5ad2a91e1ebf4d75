import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { cn } from '../../core/controls';
import { slide } from './slide';

interface AnimatedChipProps {
  title?: string;
  className?: string;
  children: ReactNode;
}

/** Leaves a picture of an element in its place while that fades, unless all around it went as well. */
function fadeOut(element: HTMLElement): void {
  const { parentElement, offsetLeft, offsetTop, offsetWidth, offsetHeight } = element;
  const picture = element.cloneNode(true) as HTMLElement;
  queueMicrotask(() => {
    if (!parentElement?.isConnected) return;
    picture.inert = true;
    picture.className = cn(picture.className, 'chip-out absolute');
    Object.assign(picture.style, {
      left: `${offsetLeft}px`,
      top: `${offsetTop}px`,
      width: `${offsetWidth}px`,
      height: `${offsetHeight}px`,
    });
    parentElement.append(picture);
    setTimeout(() => picture.remove(), 120);
  });
}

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
  useLayoutEffect(() => {
    const element = chip.current;
    return () => (element?.isConnected ? fadeOut(element) : undefined);
  }, []);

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
