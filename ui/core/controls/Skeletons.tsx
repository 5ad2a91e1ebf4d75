/*
 * Supplies the grey shapes from which loading screens are built. `Line` and `Disc` are a
 * `Skeleton` with part of its form settled, `times` repeats a row, and `Loading` wraps a whole
 * arrangement in one status, because the shapes themselves say nothing to a screen reader.
 */
import type { ComponentProps, ReactNode } from 'react';
import { cn } from './cn';

/** The shape of something that is still loading. */
export function Skeleton({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={cn('animate-skeleton rounded-md bg-track', className)} />;
}

/** A line of text. */
export const Line = ({ className }: { className: string }) => <Skeleton className={cn('h-3', className)} />;
/**
 * Brings no size, which is why `className` is required; unequal sides would make it an oval.
 */
export const Disc = ({ className }: { className: string }) => (
  <Skeleton className={cn('shrink-0 rounded-full', className)} />
);

export interface SkeletonProps {
  className?: string;
}
export interface RowsProps extends SkeletonProps {
  count?: number;
}

/**
 * Counts from 0, so `times(3, row)` calls `row` with 0, 1 and 2. The `key` is left to `row`.
 */
export const times = (count: number, row: (n: number) => ReactNode) =>
  Array.from({ length: count }, (_, n) => row(n));

/** A whole arrangement, which is announced as one thing that loads. */
export const Loading = ({
  label = 'Loading',
  className,
  children,
}: SkeletonProps & { label?: string; children: ReactNode }) => (
  <div role="status" aria-busy aria-label={label} className={className}>
    {children}
  </div>
);

interface MessagesProps extends RowsProps {
  /** Size and corners of the pictures where they are not small and round. */
  face?: string;
}

export function MessageRowSkeleton({ face = 'size-8', className }: MessagesProps) {
  return (
    <div className={cn('flex gap-3', className)}>
      <Disc className={face} />
      <div className="min-w-0 flex-1 space-y-2.5 pt-1">
        <div className="flex gap-2">
          <Line className="w-24" />
          <Line className="w-12" />
        </div>
        <Line className="w-full max-w-70" />
        <Line className="w-2/3 max-w-50" />
      </div>
    </div>
  );
}

/**
 * `face` may be undefined here: the default of `MessageRowSkeleton` then applies.
 */
export function MessageListSkeleton({ count = 4, face, className }: MessagesProps) {
  return (
    <Loading className={cn('space-y-5', className)}>
      {times(count, (n) => (
        <MessageRowSkeleton key={n} face={face} />
      ))}
    </Loading>
  );
}
