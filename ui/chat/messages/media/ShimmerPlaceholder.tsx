import type { ComponentProps } from 'react';
import { cn } from '../../../core/controls';

/** Holds the place of a picture that is still loading. */
export function ShimmerPlaceholder({ className, ...rest }: ComponentProps<'span'>) {
  return (
    <span {...rest} className={cn('block overflow-hidden rounded-md bg-track', className)}>
      <span className="block size-full animate-sweep bg-linear-to-r from-transparent via-white/60 to-transparent" />
    </span>
  );
}
