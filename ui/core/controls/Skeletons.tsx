import type { ComponentProps, ReactNode } from 'react';
import { cn } from './cn';

/** The shape of something that is still loading. */
export function Skeleton({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={cn('animate-skeleton rounded-md bg-track', className)} />;
}

/** A line of text. */
const Line = ({ className }: { className: string }) => <Skeleton className={cn('h-3', className)} />;
const Disc = ({ className }: { className: string }) => (
  <Skeleton className={cn('shrink-0 rounded-full', className)} />
);

interface SkeletonProps {
  className?: string;
}
interface RowsProps extends SkeletonProps {
  count?: number;
}

const times = (count: number, row: (n: number) => ReactNode) =>
  Array.from({ length: count }, (_, n) => row(n));

/** A whole arrangement, which is announced as one thing that loads. */
export const Loading = ({ className, children }: SkeletonProps & { children: ReactNode }) => (
  <div role="status" aria-busy aria-label="Loading" className={className}>
    {children}
  </div>
);

export function MessageRowSkeleton({ className }: SkeletonProps) {
  return (
    <div className={cn('flex gap-3', className)}>
      <Disc className="size-8" />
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

export function MessageListSkeleton({ count = 4, className }: RowsProps) {
  return (
    <Loading className={cn('space-y-5', className)}>
      {times(count, (n) => (
        <MessageRowSkeleton key={n} />
      ))}
    </Loading>
  );
}

export function ConversationRowSkeleton({ className }: SkeletonProps) {
  return (
    <div className={cn('flex items-center gap-3', className)}>
      <Disc className="size-10" />
      <div className="min-w-0 flex-1 space-y-2">
        <div className="flex justify-between gap-2">
          <Line className="w-28" />
          <Line className="w-8" />
        </div>
        <Line className="w-full max-w-45" />
      </div>
    </div>
  );
}

export function ChatSidebarSkeleton({ className }: SkeletonProps) {
  return (
    <Loading className={cn('p-4', className)}>
      <Skeleton className="h-8" />
      <div className="mt-3 flex gap-2">
        <Skeleton className="h-7 w-14 rounded-full" />
        <Skeleton className="h-7 w-18 rounded-full" />
        <Skeleton className="h-7 w-16 rounded-full" />
      </div>
      <div className="mt-5 flex items-center justify-between">
        <Line className="w-24" />
        <Skeleton className="size-4" />
      </div>
      <div className="mt-4 space-y-4">
        {times(6, (n) => (
          <ConversationRowSkeleton key={n} />
        ))}
      </div>
    </Loading>
  );
}

export function MemberListSkeleton({ count = 4, className }: RowsProps) {
  return (
    <Loading className={cn('space-y-3', className)}>
      {times(count, (n) => (
        <div key={n} className="flex items-center gap-2.5">
          <Disc className="size-5" />
          <Line className="w-32" />
          <Skeleton className="ml-auto h-4 w-12 rounded-full" />
        </div>
      ))}
    </Loading>
  );
}

export function TimesheetRowSkeleton({ className }: SkeletonProps) {
  return (
    <div
      className={cn(
        'flex items-center justify-between gap-6 rounded-lg border border-line bg-surface px-5 py-4',
        className,
      )}
    >
      <div className="space-y-2.5">
        <Skeleton className="h-4 w-36" />
        <Skeleton className="h-2 w-24" />
      </div>
      <div className="flex gap-8">
        {times(3, (n) => (
          <div key={n} className="space-y-2">
            <Skeleton className="h-2.5 w-12" />
            <Line className="w-16" />
          </div>
        ))}
      </div>
    </div>
  );
}

export function TimesheetSkeleton({ className }: SkeletonProps) {
  return (
    <Loading className={cn('space-y-3', className)}>
      <div className="mb-5 flex gap-2">
        {times(5, (n) => (
          <Skeleton key={n} className="h-7 w-20 rounded-full" />
        ))}
      </div>
      {times(5, (n) => (
        <TimesheetRowSkeleton key={n} />
      ))}
    </Loading>
  );
}

export function SummaryItemSkeleton({ className }: SkeletonProps) {
  return (
    <div className={cn('rounded-lg border border-line bg-surface p-5', className)}>
      <div className="flex items-center gap-3">
        <Disc className="size-10" />
        <div className="space-y-2">
          <Line className="w-32" />
          <Skeleton className="h-2.5 w-20" />
        </div>
      </div>
      <div className="mt-4 space-y-2.5">
        <Line className="w-full" />
        <Line className="w-full" />
        <Line className="w-3/4" />
      </div>
    </div>
  );
}

const DateDivider = () => (
  <div className="flex items-center gap-3">
    <span className="h-px flex-1 bg-line" />
    <Line className="w-24" />
    <span className="h-px flex-1 bg-line" />
  </div>
);

export function SummariesListSkeleton({ className }: SkeletonProps) {
  return (
    <Loading className={cn('space-y-4', className)}>
      <DateDivider />
      {times(3, (n) => (
        <SummaryItemSkeleton key={n} />
      ))}
      <DateDivider />
      {times(2, (n) => (
        <SummaryItemSkeleton key={n} />
      ))}
    </Loading>
  );
}

export function ProfilePanelSkeleton({ className }: SkeletonProps) {
  const section = (row: (n: number) => ReactNode) => (
    <div className="space-y-4 border-t border-line p-5">
      <Line className="w-24" />
      {times(3, row)}
    </div>
  );
  return (
    <Loading className={className}>
      <div className="p-5">
        <div className="flex items-center gap-4">
          <Disc className="size-15" />
          <div className="min-w-0 flex-1 space-y-2">
            <Skeleton className="h-4 w-36" />
            <Line className="w-24" />
            <Skeleton className="h-2.5 w-28" />
          </div>
        </div>
        <div className="mt-4 flex gap-2">
          <Skeleton className="h-8 flex-1" />
          <Skeleton className="h-8 flex-1" />
        </div>
      </div>
      {section((n) => (
        <div key={n} className="flex items-center gap-3">
          <Skeleton className="size-9 shrink-0" />
          <div className="space-y-2">
            <Skeleton className="h-2.5 w-16" />
            <Line className="w-40" />
          </div>
        </div>
      ))}
      {section((n) => (
        <div key={n} className="flex items-center gap-3">
          <Skeleton className="size-6 shrink-0" />
          <Line className="w-36" />
        </div>
      ))}
      {section((n) => (
        <div key={n} className="flex gap-3">
          <Skeleton className="size-6 shrink-0" />
          <div className="min-w-0 flex-1 space-y-2">
            <div className="flex justify-between">
              <Line className="w-24" />
              <Line className="w-10" />
            </div>
            <Line className="w-full" />
          </div>
        </div>
      ))}
    </Loading>
  );
}

export function AttendanceOverviewSkeleton({ className }: SkeletonProps) {
  return (
    <Loading className={cn('space-y-5', className)}>
      <div className="relative mx-auto grid size-45 place-content-center justify-items-center gap-2">
        <span className="absolute inset-0 animate-skeleton rounded-full border-20 border-track" />
        <Skeleton className="h-5 w-16" />
        <Skeleton className="h-2.5 w-12" />
      </div>
      <div className="space-y-4">
        {times(4, (n) => (
          <div key={n} className="flex items-center gap-3">
            <Skeleton className="size-8 shrink-0" />
            <div className="min-w-0 flex-1 space-y-2">
              <div className="flex justify-between">
                <Line className="w-20" />
                <Line className="w-12" />
              </div>
              <Skeleton className="h-1 w-full" />
            </div>
          </div>
        ))}
      </div>
      <div className="rounded-lg border border-line p-4">
        <Skeleton className="h-5 w-20 rounded-full" />
        <div className="mt-4 flex divide-x divide-line">
          {times(2, (n) => (
            <div key={n} className="flex-1 space-y-2 not-first:pl-4">
              <Skeleton className="h-2.5 w-14" />
              <Skeleton className="h-4 w-20" />
            </div>
          ))}
        </div>
      </div>
      <Line className="w-28" />
      <div className="flex items-center gap-3 rounded-lg border border-line p-3">
        <Disc className="size-9" />
        <div className="space-y-2">
          <Line className="w-28" />
          <Skeleton className="h-2.5 w-20" />
        </div>
      </div>
    </Loading>
  );
}
