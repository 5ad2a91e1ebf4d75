import { Coffee, Ellipsis, LogOut } from 'lucide-react';
import { useLayoutEffect, useRef } from 'react';
import { Button, cn, Dots, IconButton, Loading, Menu, MenuItem, Skeleton } from '../../core/controls';
import { useOnlineStatus } from '../../core/network';
import { checkIn, checkOut, endBreak, startBreak } from '../state/actions';
import type { AttendanceState } from '../state/attendance';
import type { AttendanceStatus } from '../state/records';
import { useAttendance } from '../state/use-attendance';
import { countWorkTime, useWorkTimeAnchor } from '../state/use-work-time-timer';
import { formatWorkTime, type WorkTimeAnchor } from '../state/work-time';
import { FadeThrough } from './FadeThrough';
import { notifyOnFailure } from './notify-on-failure';

interface StepsProps {
  attendance: AttendanceState;
  resetTimer(): void;
}

/** What the employee can do next. */
function Steps({ attendance, resetTimer }: StepsProps) {
  const { currentSummary, actionLoading, summaryLoading } = attendance;
  const isOnline = useOnlineStatus();
  const status = currentSummary?.current_status ?? 'Not Checked In';

  function begin(): void {
    resetTimer();
    void notifyOnFailure(checkIn(), 'Check-in failed');
  }

  // One button in one place, so that it keeps the focus from step to step.
  const button = { working: actionLoading, className: 'ml-4 rounded-full' };
  const nextStep = {
    'Not Checked In': (
      <Button {...button} disabled={!isOnline} onClick={begin}>
        {actionLoading ? 'Checking in…' : 'Check in'}
      </Button>
    ),
    Working: (
      <Button {...button} variant="outline" onClick={() => notifyOnFailure(startBreak(), 'Break failed')}>
        <Coffee className="size-3.5 text-quiet" />
        Break
      </Button>
    ),
    'On Break': (
      <Button {...button} onClick={() => notifyOnFailure(endBreak(), 'End break failed')}>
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
            onSelect={() => notifyOnFailure(checkOut(), 'Check-out failed')}
          >
            Check out
          </MenuItem>
        </Menu>
      )}
    </>
  );
}

interface RunningProps {
  status: AttendanceStatus;
  anchor: WorkTimeAnchor | null;
}

/**
 * The dot beats with the count, and both are written past React: whatever is drawn every second is drawn all day. An
 * animation would have the window drawn sixty times as often.
 */
function Running({ status, anchor }: RunningProps) {
  const count = useRef<HTMLSpanElement>(null);
  const beat = useRef<HTMLSpanElement>(null);
  const isWorking = status === 'Working';
  useLayoutEffect(
    () =>
      countWorkTime(anchor, (seconds) => {
        if (count.current) count.current.textContent = formatWorkTime(seconds);
        if (beat.current) beat.current.style.opacity = `${seconds % 2}`;
      }),
    [anchor],
  );
  return (
    <>
      <span className={cn('relative mr-2.5 size-2 rounded-full', isWorking ? 'bg-working' : 'bg-break')}>
        {isWorking && (
          <span ref={beat} className="absolute -inset-1 rounded-full bg-working/25 motion-reduce:hidden" />
        )}
      </span>
      <span className="text-sm font-medium">{isWorking ? 'Working' : 'On break'}</span>
      <span className="mx-3.5 h-4 w-px bg-line" />
      <span ref={count} className="text-lg font-medium tabular-nums" role="timer" />
    </>
  );
}

const PillSkeleton = () => (
  <Loading>
    <Skeleton className="h-11 w-56 rounded-full" />
  </Loading>
);

function Pill({ attendance }: { attendance: AttendanceState }) {
  const { anchor, resetTimer } = useWorkTimeAnchor(attendance.currentSummary);
  const { current_status: status = 'Not Checked In', expected_shift_time } = attendance.currentSummary ?? {};
  return (
    <section
      className="flex h-11 shrink-0 items-center rounded-full border border-line bg-surface pr-1.5 pl-4.5"
      aria-label="Work time"
      data-walkthrough="work-time-section"
    >
      <FadeThrough name={status} className="flex items-center">
        {status === 'Not Checked In' ? (
          <span className="text-sm text-quiet">Not checked in</span>
        ) : (
          <>
            <Running status={status} anchor={anchor} />
            {expected_shift_time && (
              <span className="ml-2 text-sm text-faint max-lg:hidden">of {expected_shift_time}</span>
            )}
          </>
        )}
        <Steps attendance={attendance} resetTimer={resetTimer} />
      </FadeThrough>
    </section>
  );
}

/** Whether the employee is at work, for how long, and the next step. */
export function WorkTimePill() {
  const attendance = useAttendance();
  // Until it is known, whoever is at work would seem not to be.
  return attendance.loaded ? <Pill attendance={attendance} /> : <PillSkeleton />;
}
