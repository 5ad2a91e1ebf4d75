/*
 * Compares this week's productivity with last week's, as two averages and a chart. The report of
 * useProductivity is turned into points, and these into a range; without a range there is nothing
 * to draw and a note stands instead. A report that is there stays on show whatever the state of
 * loading, so the skeleton and the failed note appear only without one.
 */
import { ArrowUpRight, TrendingUp } from 'lucide-react';
import { Suspense } from 'react';
import { cn, Loading, Skeleton } from '../../core/controls';
import { onDemand } from '../../core/on-demand';
import { getActiveTimezone, getZonedDateParts } from '../../core/time';
import type { ProductivityStatus } from '../state/records';
import { useProductivity } from '../state/reports';
import { FailedNote, Panel, PanelNote } from './Panel';
import { chartPoints, chartRange, percent } from './productivity';

/**
 * Comes by a dynamic import, so the chart and its use of d3-shape are not among this module's
 * static imports. Suspense below covers the wait.
 */
const ProductivityChart = onDemand(async () => (await import('./ProductivityChart')).ProductivityChart);

/**
 * Stands in for the chart while the report loads and again while the chart's code does. Its
 * margin, least height and growth match those of the chart, so that the panel keeps its layout.
 */
const ChartSkeleton = () => <Skeleton className="mt-4 min-h-30 flex-1" />;

function Averages({ current_week, last_week }: ProductivityStatus) {
  const [now, before] = [current_week.average, last_week.average];
  // The difference between the averages, not a ratio: 72.4 after 80 gives -7.6, shown as 8% with
  // the arrow turned down. It needs both numbers, and an average of 0 counts as one.
  const change = typeof now === 'number' && typeof before === 'number' ? now - before : null;
  return (
    <>
      <div className="mt-3 flex items-baseline gap-2.5">
        <span className="text-xl font-semibold">{percent(now)}</span>
        {change !== null && (
          <span
            className={cn(
              'inline-flex items-center gap-1 text-sm font-medium',
              change < 0 ? 'text-danger-ink' : 'text-brand',
            )}
          >
            <ArrowUpRight
              role="img"
              aria-label={change < 0 ? 'Down' : 'Up'}
              className={cn('size-3.5', change < 0 && '-scale-y-100')}
            />
            {Math.abs(Math.round(change))}% vs last week
          </span>
        )}
      </div>
      <p className="text-xs text-faint">This week’s average</p>
    </>
  );
}

/**
 * Repeats the colours and the dashes of the two paths in ProductivityChart, so a change there
 * belongs here too.
 */
const Legend = () => (
  <div className="mt-3 flex gap-5 text-xs text-quiet">
    <span className="flex items-center gap-2">
      <span className="h-0.5 w-4 rounded-full bg-brand" />
      This week
    </span>
    <span className="flex items-center gap-2">
      <span className="w-4 border-t-2 border-dashed border-mute" />
      Last week
    </span>
  </div>
);

/**
 * The time only serves to find the present weekday, in the active time zone, which the chart sets
 * in bold.
 */
export function WeeklyProductivityCard({ now }: { now: number }) {
  const { value: status, loading, reload } = useProductivity();
  const points = status ? chartPoints(status) : [];
  const range = chartRange(points);
  return (
    <Panel name="Weekly productivity" Icon={TrendingUp}>
      {!status && !loading && <FailedNote what="your productivity" onRetry={reload} />}
      {!status && loading && (
        <Loading className="mt-3 flex flex-1 flex-col">
          <Skeleton className="h-10 w-44" />
          <ChartSkeleton />
        </Loading>
      )}
      {status && !range && (
        <PanelNote
          Icon={TrendingUp}
          title="No productivity data yet"
          text="Check in and work through the week — your trend will show up here."
        />
      )}
      {status && range && (
        <>
          <Averages {...status} />
          <Suspense fallback={<ChartSkeleton />}>
            <ProductivityChart
              points={points}
              range={range}
              today={getZonedDateParts(now, getActiveTimezone()).weekday}
            />
          </Suspense>
          <Legend />
        </>
      )}
    </Panel>
  );
}
