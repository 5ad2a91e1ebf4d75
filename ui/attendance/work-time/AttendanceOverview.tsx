/*
 * Puts today's work time above the month's attendance, the hours worked and the top performer. The
 * day, the overview and the performer come from separate sources, so one report can fail while the
 * rest is still shown. A single refresh asks for all of them again and serves the Refresh button,
 * the offline notice and the Retry button alike. Being offline hides the figures even if they were
 * loaded before, and a running attendance action covers the whole panel.
 */
import { RefreshCw, TriangleAlert, WifiOff } from 'lucide-react';
import { useState } from 'react';
import {
  AttendanceOverviewSkeleton,
  Button,
  cn,
  DotSpinner,
  FailedState,
  Loading,
  NoteState,
  ScrollArea,
  Skeleton,
} from '../../core/controls';
import { useOnlineStatus } from '../../core/network';
import { convertShiftTime } from '../../core/time';
import { refreshDay } from '../state/day';
import { useAttendanceOverview, useTopPerformer } from '../state/reports';
import { useAttendance } from '../state/use-attendance';
import { useShiftZone } from '../state/work-date';
import { AttendanceShares, WorkedHours } from './AttendanceFigures';
import { TopPerformerCard } from './TopPerformerCard';
import { WorkTimeHeader } from './WorkTimeHeader';

/**
 * Adds the seconds to the check-in time, as in "8:03:12 AM".
 */
const TO_THE_SECOND = { hour: 'numeric', minute: '2-digit', second: '2-digit' } as const;

/** The attendance beside a screen's content: today's work time with its buttons, and how the month went so far. */
export function AttendanceOverview({ className }: { className?: string }) {
  const { currentSummary, actionLoading } = useAttendance();
  // Each report has its own loading state, value and reload. Only the overview's loading holds
  // back everything below the heading; the performer has a placeholder of its own.
  const overview = useAttendanceOverview();
  const performer = useTopPerformer();
  const shiftZone = useShiftZone();
  const isOnline = useOnlineStatus();
  const [isRefreshing, setRefreshing] = useState(false);
  // Before the check-in there is nothing to tell of today, so both the hours and the check-in line
  // at the bottom drop out.
  const today = currentSummary?.current_status === 'Not Checked In' ? undefined : currentSummary;

  async function refresh(): Promise<void> {
    // The button is only marked as disabled and still takes clicks, so a second refresh during the
    // first is turned away here.
    if (isRefreshing) return;
    setRefreshing(true);
    // Waits for all three to end, however they end. With Promise.all, one rejected reload would
    // skip the next line and leave the icon spinning and the button blocked.
    await Promise.allSettled([overview.reload(), performer.reload(), refreshDay()]);
    setRefreshing(false);
  }

  // Offline goes before loading, and loading before the figures, so just one of the three shows.
  // Once loading is over, a missing overview gives way to a note with Retry, while the hours and
  // the top performer stay below it.
  return (
    <aside
      aria-label="Attendance"
      className={cn('relative flex w-panel shrink-0 flex-col border-r border-line bg-surface', className)}
    >
      <WorkTimeHeader />
      <ScrollArea className="pt-4 pr-4 pb-4 pl-6">
        <div className="flex h-7 items-center justify-between">
          <h3 className="text-base font-semibold">Attendance Overview</h3>
          <Button
            variant="quiet"
            size="sm"
            className="-mr-2 px-2 font-normal aria-disabled:text-mute"
            // Truly disabled, it would lose the focus.
            aria-disabled={isRefreshing}
            onClick={refresh}
          >
            <RefreshCw className={cn('size-3.5', isRefreshing && 'animate-spin')} />
            Refresh
          </Button>
        </div>
        {!isOnline && (
          <FailedState
            icon={<WifiOff className="size-4.5" />}
            title="No Internet Connection"
            text="Unable to load attendance data"
            onRetry={refresh}
          />
        )}
        {isOnline && overview.loading && <AttendanceOverviewSkeleton className="mt-5" />}
        {isOnline && !overview.loading && (
          <>
            {overview.value ? (
              <AttendanceShares stats={overview.value} />
            ) : (
              <NoteState
                failed
                icon={<TriangleAlert />}
                title="Couldn’t load your attendance"
                className="mt-4"
              >
                <Button variant="outline" size="sm" onClick={refresh}>
                  Retry
                </Button>
              </NoteState>
            )}
            {today && <WorkedHours today={today} />}
            <h3 className="mt-6 text-base font-semibold">Top Performer</h3>
            {performer.loading ? (
              <Loading className="mt-2.5">
                <Skeleton className="h-16.5 rounded-lg" />
              </Loading>
            ) : (
              <TopPerformerCard performer={performer.value?.performer} isUnknown={Boolean(performer.error)} />
            )}
          </>
        )}
        <p className="mt-5 h-4 text-center text-xs text-faint">
          {today?.check_in &&
            `Checked in at ${convertShiftTime(today.check_in, shiftZone, undefined, TO_THE_SECOND)}`}
        </p>
      </ScrollArea>
      {actionLoading && (
        <div className="absolute inset-0 grid place-items-center bg-surface/90">
          <DotSpinner />
        </div>
      )}
    </aside>
  );
}
