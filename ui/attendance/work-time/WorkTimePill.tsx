import { Coffee, Ellipsis, LogOut } from 'lucide-react';
import { memo, useSyncExternalStore } from 'react';
import { Button, cn, Dots, IconButton, Menu, MenuItem } from '../../core/controls';
import { useOnlineStatus } from '../../core/network';
import { checkIn, checkOut, endBreak, startBreak } from '../state/actions';
import type { AttendanceState } from '../state/attendance';
import { useAttendance } from '../state/use-attendance';
import { useWorkTimeTimer } from '../state/use-work-time-timer';
import { FadeThrough } from './FadeThrough';
import { notifyOnFailure } from './notify-on-failure';

interface StepsProps {
  attendance: AttendanceState;
  resetTimer(): void;
}

/** What the employee can do next. It stands apart from the count, which draws itself anew every second. */
const Steps = memo(function Steps({ attendance, resetTimer }: StepsProps) {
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
});

function followFocus(changed: () => void): () => void {
  const ended = new AbortController();
  for (const event of ['focus', 'blur']) window.addEventListener(event, changed, { signal: ended.signal });
  return () => ended.abort();
}

/** For whoever is in this window: the windows are drawn behind others too, and that would cost power all day. */
function Pulse() {
  const isInFront = useSyncExternalStore(followFocus, () => document.hasFocus());
  return isInFront && <span className="absolute inset-0 animate-ring rounded-full bg-working" />;
}

function Pill({ attendance }: Pick<StepsProps, 'attendance'>) {
  const { currentSummary } = attendance;
  const { activeTime, formatTime, resetTimer } = useWorkTimeTimer(currentSummary);
  const { current_status: status = 'Not Checked In', expected_shift_time } = currentSummary ?? {};
  const isWorking = status === 'Working';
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
          <span className="flex items-center">
            <span
              className={cn('relative mr-2.5 size-2 rounded-full', isWorking ? 'bg-working' : 'bg-break')}
            >
              {isWorking && <Pulse />}
            </span>
            <span className="text-sm font-medium">{isWorking ? 'Working' : 'On break'}</span>
            <span className="mx-3.5 h-4 w-px bg-line" />
            <span className="text-lg font-medium tabular-nums" role="timer">
              {formatTime(activeTime)}
            </span>
            {expected_shift_time && (
              <span className="ml-2 text-sm text-faint max-lg:hidden">of {expected_shift_time}</span>
            )}
          </span>
        )}
        <Steps attendance={attendance} resetTimer={resetTimer} />
      </FadeThrough>
    </section>
  );
}

/** Whether the employee is at work, for how long, and the next step. */
export const WorkTimePill = () => <Pill attendance={useAttendance()} />;
