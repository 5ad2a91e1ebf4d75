import { type ReactNode, useEffect, useState } from 'react';
import { cn } from '../../core/controls';

interface AnimatedSwapProps {
  /** Another one has the content change places with the former. */
  swapKey: string | number | boolean | null | undefined;
  className?: string;
  children: ReactNode;
}

/** No former content stays longer than this. */
const LEAVING_MS = 400;

/** A short text that changes visibly: a count, a name, a status. */
export function AnimatedSwap({ swapKey, className, children }: AnimatedSwapProps) {
  const key = String(swapKey ?? '');
  const [shown, setShown] = useState({ key, content: children });
  const [former, setFormer] = useState<{ key: string; content: ReactNode }>();
  if (shown.key !== key) {
    setFormer(shown);
    setShown({ key, content: children });
  }
  useEffect(() => {
    if (!former) return;
    const timer = setTimeout(() => setFormer(undefined), LEAVING_MS);
    return () => clearTimeout(timer);
  }, [former]);

  return (
    <span className={cn('relative inline-flex max-w-full overflow-clip align-bottom', className)}>
      {former && (
        <span key={`former ${former.key}`} aria-hidden className="swap-out absolute top-0 left-0 truncate">
          {former.content}
        </span>
      )}
      <span key={key} className={cn('min-w-0 truncate', former && 'swap-in')}>
        {children}
      </span>
    </span>
  );
}
