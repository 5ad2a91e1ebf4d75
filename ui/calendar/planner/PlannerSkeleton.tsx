/*
 * Draws the planner's outline from fixed numbers: a toolbar strip, seven day heads and below them
 * a week or a month grid, as the view asks. It has no state and reads no data, so the same view
 * gives the same picture in each render.
 */
import { cn, Loading, Skeleton } from '../../core/controls';
import type { View } from './view';

/** How many bars stand in the days of the month. */
const BARS = [
  0, 2, 1, 1, 1, 2, 0, 0, 1, 2, 1, 1, 1, 0, 0, 1, 1, 2, 1, 1, 0, 0, 1, 1, 2, 1, 0, 0, 2, 1, 1, 1, 2, 0, 0,
];
/**
 * A day takes as many of these as its number in BARS: 2 gives a full bar and a shorter one, 0
 * gives none.
 */
const WIDTHS = ['w-full', 'w-2/3'];
const SEVEN = [0, 1, 2, 3, 4, 5, 6];
const HOURS = Array.from({ length: 12 }, (_, hour) => hour);

/**
 * Each hour yields eight cells, its label and seven days, to fill one row of the eight columns. A
 * bar stands where the sum divides by 11: in hour 1 that is day 2 (5 + 6), in hour 4 no day.
 */
const Week = () => (
  <div className="grid min-h-0 flex-1 grid-cols-[55px_repeat(7,minmax(0,1fr))] overflow-hidden">
    {HOURS.flatMap((hour) => [
      <Skeleton key={hour} className="mt-2 mr-2 ml-auto h-2.5 w-7" />,
      ...SEVEN.map((day) => (
        <div key={`${hour} ${day}`} className="h-15 border-b border-l border-line p-1">
          {(hour * 5 + day * 3) % 11 === 0 && <Skeleton className="h-6" />}
        </div>
      )),
    ])}
  </div>
);

/**
 * The 35 numbers of BARS fill the 7 columns and 5 rows exactly.
 */
const Month = () => (
  <div className="grid min-h-0 flex-1 grid-cols-7 grid-rows-5">
    {BARS.map((bars, day) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they never change
      <div key={day} className="space-y-1 border-b border-l border-line p-1 pt-6.5">
        {WIDTHS.slice(0, bars).map((width) => (
          <Skeleton key={width} className={cn('h-5', width)} />
        ))}
      </div>
    ))}
  </div>
);

/** The planner's shape while its first events load. */
export function PlannerSkeleton({ view }: { view: View }) {
  return (
    <Loading className="flex h-full flex-col">
      <div className="flex h-16 shrink-0 items-center gap-2 border-b border-line px-6 max-xl:px-4">
        <span className="mr-auto space-y-2">
          <Skeleton className="h-2.5 w-28" />
          <Skeleton className="h-3.5 w-18" />
        </span>
        <Skeleton className="h-8 w-16" />
        <Skeleton className="h-8 w-31" />
        <Skeleton className="h-8 w-20" />
      </div>
      <div
        className={cn(
          'grid h-15 shrink-0 grid-cols-7 items-center justify-items-end border-b border-line',
          view === 'week' && 'pl-[55px]',
        )}
      >
        {SEVEN.map((day) => (
          <Skeleton key={day} className="mr-2 h-3 w-7" />
        ))}
      </div>
      {view === 'week' ? <Week /> : <Month />}
    </Loading>
  );
}
