import { Coffee, Ellipsis, LogOut } from 'lucide-react';
import { Button, Dots, IconButton, Loading, Menu, MenuItem, Skeleton } from '../../core/controls';
import { useOnlineStatus } from '../../core/network';
import { attempt } from '../../core/request';
import { checkIn, checkOut, endBreak, startBreak } from '../state/actions';
import type { AttendanceState } from '../state/attendance';
import { useAttendance } from '../state/use-attendance';
import { FadeThrough } from './FadeThrough';
import { Running } from './Running';

interface DayProps {
  attendance: AttendanceState;
}

/** What the employee can do next. */
function Steps({ attendance }: DayProps) {
  const { currentSummary, actionLoading, summaryLoading } = attendance;
  const isOnline = useOnlineStatus();
  const status = currentSummary?.current_status ?? 'Not Checked In';

  // One button in one place, so that it keeps the focus from step to step.
  const button = { working: actionLoading, className: 'ml-4 rounded-full' };
  const nextStep = {
    'Not Checked In': (
      <Button {...button} disabled={!isOnline} onClick={() => attempt('Check-in failed', checkIn())}>
        {actionLoading ? 'Checking in…' : 'Check in'}
      </Button>
    ),
    Working: (
      <Button {...button} variant="outline" onClick={() => attempt('Break failed', startBreak())}>
        <Coffee className="size-3.5 text-quiet" />
        Break
      </Button>
    ),
    'On Break': (
      <Button {...button} onClick={() => attempt('End break failed', endBreak())}>
        Back to work
      </Button>
    ),
  };

  return (
    <>
      {nextStep[status]}
      {status !== 'Not Checked In' && (
        <Menu
          align="end"
          trigger={
            <IconButton label="More attendance actions" className="ml-0.5 rounded-full">
              {summaryLoading ? <Dots className="size-4" /> : <Ellipsis />}
            </IconButton>
          }
        >
          <MenuItem
            danger
            icon={<LogOut />}
            disabled={actionLoading || summaryLoading}
            onSelect={() => attempt('Check-out failed', checkOut())}
          >
            Check out
          </MenuItem>
        </Menu>
      )}
    </>
  );
}

const PillSkeleton = () => (
  <Loading>
    <Skeleton className="h-11 w-56 rounded-full" />
  </Loading>
);

function Pill({ attendance }: DayProps) {
  const { current_status: status = 'Not Checked In', expected_shift_time } = attendance.currentSummary ?? {};
  return (
    <section
      className="flex h-11 shrink-0 items-center rounded-full border border-line bg-surface pr-1.5 pl-4.5"
      aria-label="Work time"
      data-walkthrough="work-time-section"
    >
      <FadeThrough name={status} className="flex items-center">
        <Running status={status} />
        {status !== 'Not Checked In' && expected_shift_time && (
          <span className="ml-2 text-sm text-faint max-lg:hidden">of {expected_shift_time}</span>
        )}
        <Steps attendance={attendance} />
      </FadeThrough>
    </section>
  );
}

/** Whether the employee is at work, for how long, and the next step. */
export function WorkTimePill() {
  const attendance = useAttendance();
  // Until it is known, anyone who is at work would seem not to be.
  return attendance.loaded ? <Pill attendance={attendance} /> : <PillSkeleton />;
}
