/** The shapes of single screens that still load, apart from what every window starts with. */
import type { ReactNode } from 'react';
import { cn } from './cn';
import { Disc, Line, Loading, type RowsProps, Skeleton, type SkeletonProps, times } from './Skeletons';

/**
 * Brings no status of its own, so a row shown by itself announces nothing to a screen reader;
 * `ChatSidebarSkeleton` wraps its rows in `Loading` for that. The bar fills the width that is
 * left, up to `max-w-32`, so it shrinks with a narrow sidebar.
 */
export function ConversationRowSkeleton({ className }: SkeletonProps) {
  return (
    <div className={cn('flex h-8 items-center gap-2.5 px-2', className)}>
      <Skeleton className="size-5 shrink-0 rounded-sm" />
      <Line className="w-full max-w-32" />
    </div>
  );
}

/**
 * Two sections of six rows each, twelve in all, stand in one `Loading`, so they are announced once
 * and not row by row. The index serves as key at both levels because the counts are fixed and
 * nothing changes places.
 */
export function ChatSidebarSkeleton({ className }: SkeletonProps) {
  return (
    <Loading className={cn('space-y-3 pt-1.5 pl-2', className)}>
      {times(2, (section) => (
        <div key={section}>
          <div className="flex h-8 items-center px-2">
            <Line className="w-20" />
          </div>
          <div className="grid gap-px">
            {times(6, (n) => (
              <ConversationRowSkeleton key={n} />
            ))}
          </div>
        </div>
      ))}
    </Loading>
  );
}

/**
 * Without `count` there are four rows; with 0 the status remains but holds nothing. `ml-auto`
 * takes up the free width, which keeps the pill at the right edge however wide the list is.
 */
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

/**
 * Five cells are always rendered, but below `xl` the grid has only four columns: 4 × 84 = 336
 * pixels against 5 × 100 = 500 from there on. `last:max-xl:hidden` removes the fifth cell there,
 * which would otherwise wrap into a second line. Whoever changes the number of cells has to change
 * both column templates along with it.
 */
export function TimesheetRowSkeleton({ className }: SkeletonProps) {
  // The grid has a fixed width, so the column before it takes what remains, and `min-w-0` lets
  // that column shrink.
  return (
    <div className={cn('flex items-center gap-6 px-5 py-4 max-xl:gap-4 max-xl:px-4', className)}>
      <div className="flex min-w-0 flex-1 flex-col">
        <Line className="my-1 w-28" />
        <Skeleton className="mt-2 h-1.5 rounded-full" />
        <Skeleton className="mt-2.5 mb-1 h-2 w-40" />
      </div>
      <div className="grid grid-cols-[repeat(4,84px)] xl:grid-cols-[repeat(5,100px)]">
        {times(5, (n) => (
          <div key={n} className="space-y-2 border-l border-line py-1 pl-4 last:max-xl:hidden max-xl:pl-3">
            <Skeleton className="h-2.5 w-12" />
            <Line className="w-16" />
          </div>
        ))}
      </div>
    </div>
  );
}

/** `weeks` are the days that are to come of each. */
export function TimesheetSkeleton({ weeks, className }: SkeletonProps & { weeks: readonly number[] }) {
  // Each number becomes one block: `[3, 5]` draws a heading with three rows and then a heading
  // with five. A 0 still draws its heading and an empty frame, and an empty array leaves a status
  // without content. The index is enough as key because the blocks keep no state.
  return (
    <Loading className={className}>
      {weeks.map((days, week) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they have nothing else
        <div key={week}>
          <div className="flex items-center gap-4 pt-6 pb-3">
            <Line className="my-1 w-14" />
            <span className="h-px flex-1 bg-line" />
          </div>
          <div className="divide-y divide-line rounded-lg border border-line">
            {times(days, (n) => (
              <TimesheetRowSkeleton key={n} />
            ))}
          </div>
        </div>
      ))}
    </Loading>
  );
}

/**
 * Like the other single rows it has no `Loading`, which the list around it brings. Margins don't
 * collapse in a flex column, so the `my-1` of the two lower bars adds up to a gap between them,
 * and the shorter last one looks like the end of a paragraph.
 */
export function SummaryItemSkeleton({ className }: SkeletonProps) {
  return (
    <div className={cn('flex flex-col rounded-lg border border-line px-5 py-4', className)}>
      <div className="mb-2 flex gap-2">
        <Line className="my-1 w-28" />
        <Line className="my-1 w-12" />
      </div>
      <Line className="my-1 w-full" />
      <Line className="my-1 w-3/4" />
    </div>
  );
}

/**
 * Five groups of one item each. The rules on both sides of the label grow equally and so keep it
 * in the middle, whereas `TimesheetSkeleton` has a rule only after its label.
 */
export function SummariesListSkeleton({ className }: SkeletonProps) {
  return (
    <Loading className={className}>
      {times(5, (n) => (
        <div key={n}>
          <div className="flex items-center gap-4 pt-6 pb-3">
            <span className="h-px flex-1 bg-line" />
            <Line className="my-1 w-40" />
            <span className="h-px flex-1 bg-line" />
          </div>
          <SummaryItemSkeleton />
        </div>
      ))}
    </Loading>
  );
}

/**
 * A head with picture, three lines and two buttons, then three sections that share their frame and
 * differ only in the shape of a row. One `Loading` around everything makes it a single
 * announcement.
 */
export function ProfilePanelSkeleton({ className }: SkeletonProps) {
  // A plain function called while rendering, not a component. It hands `row` to `times`, which
  // calls it with 0, 1 and 2 and returns the bare array, so each `row` has to set the `key` on its
  // outermost element itself.
  const section = (row: (n: number) => ReactNode) => (
    <div className="space-y-4 border-t border-line p-5">
      <Line className="w-24" />
      {times(3, row)}
    </div>
  );
  // The sections come one after another without keys, as they are fixed children and not an array.
  // Their order here is their order on the screen.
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

/**
 * The ring is a span with a border and not a `Skeleton`, whose filled background would cover the
 * middle; therefore it carries `animate-skeleton` itself. Being absolute, it takes no cell of the
 * grid, and the two bars alone are centred in it.
 */
export function AttendanceOverviewSkeleton({ className }: SkeletonProps) {
  // At Tailwind's default spacing and 16 pixels to the rem, the box is 180 pixels wide and the
  // inset takes 14 from each side, so the ring measures 152 outside and, with its border of 14,
  // 124 inside.
  return (
    <Loading className={className}>
      <div className="relative mx-auto mb-5 grid size-45 place-content-center justify-items-center gap-2">
        <span className="absolute inset-3.5 animate-skeleton rounded-full border-14 border-track" />
        <Skeleton className="h-6 w-10" />
        <Line className="w-20" />
      </div>
      <div className="space-y-3.5">
        {times(3, (n) => (
          <div key={n} className="flex items-center gap-3">
            <Skeleton className="size-8 shrink-0" />
            <div className="min-w-0 flex-1 space-y-2">
              <div className="flex justify-between">
                <Line className="w-20" />
                <Line className="w-8" />
              </div>
              <Skeleton className="h-1" />
            </div>
          </div>
        ))}
      </div>
      <Line className="mt-7 mb-3.5 w-28" />
      <div className="flex items-center gap-3 rounded-lg border border-line p-3">
        <Disc className="size-10" />
        <div className="space-y-2">
          <Line className="w-28" />
          <Skeleton className="h-2.5 w-20" />
        </div>
      </div>
    </Loading>
  );
}
