import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import type { Rest } from '../data/live-list';
import { Button } from './Button';
import { cn } from './cn';

interface ListEndProps {
  rest: Rest;
  onMore(): void;
  /** What failed to load, as the end of "Couldn't load …". */
  what: string;
  /** For the words that say so. */
  className?: string;
  /** The shape of what comes. */
  children?: ReactNode;
}

/** Ends a list that comes page by page: it loads the next page shortly before the reader arrives. */
export function ListEnd({ rest, onMore, what, className, children }: ListEndProps) {
  const edge = useRef<HTMLDivElement>(null);
  const load = useEffectEvent(onMore);

  useEffect(() => {
    if (rest !== 'waiting' || !edge.current) return;
    // A new observer reports at once, so a short page is followed by the next one.
    const observer = new IntersectionObserver(([entry]) => {
      if (entry?.isIntersecting) load();
    });
    observer.observe(edge.current);
    return () => observer.disconnect();
  }, [rest]);

  if (rest === 'none') return null;
  if (rest === 'failed') {
    return (
      <p
        role="alert"
        className={cn('flex items-center justify-between gap-3 px-4 py-2.5 text-sm text-quiet', className)}
      >
        Couldn’t load {what}.
        <Button variant="outline" size="sm" onClick={onMore}>
          Retry
        </Button>
      </p>
    );
  }
  return (
    <div className="relative">
      <div ref={edge} className="pointer-events-none absolute bottom-0 h-64 w-px" />
      {children}
    </div>
  );
}
