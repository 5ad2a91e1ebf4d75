/*
 * Shows one of three things: the day with its next step, a way to ask again, or a placeholder. The
 * attendance state is read once at the top and handed down to the parts that need it. A step goes
 * through useStep to an action, and the changed state draws the pill anew; only the retry keeps a
 * state of its own.
 */
import { Coffee, Ellipsis, LogOut } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Button, Dots, IconButton, Loading, Menu, MenuItem, Skeleton } from '../../core/controls';
import { useOnlineStatus } from '../../core/network';
import { attempt } from '../../core/request';
import { checkIn, checkOut, endBreak, startBreak } from '../state/actions';
import type { AttendanceState } from '../state/attendance';
import { refreshDay } from '../state/day';
import { useAttendance } from '../state/use-attendance';
import { FadeThrough } from './FadeThrough';
import { Running } from './Running';
import { StepTaken, useStep } from './steps';

interface DayProps {
  attendance: AttendanceState;
}

/** What the employee can do next. */
function Steps({ attendance }: DayProps) {
  const { currentSummary, actionLoading, summaryLoading } = attendance;
  const isOnline = useOnlineStatus();
  const status = currentSummary?.current_status ?? 'Not Checked In';

  const step = useStep();
  // One button in one place, so that it keeps the focus from step to step.
  const button = { working: actionLoading, className: 'ml-4 rounded-full' };
  // The status picks one of these elements. Only the check-in looks at the connection. The label
  // changes while it runs, since that can be the employee's first wait of the day.
  const nextStep = {
    'Not Checked In': (
      <Button {...button} disabled={!isOnline} onClick={step('Check-in failed', checkIn)}>
        {actionLoading ? 'Checking in…' : 'Check in'}
      </Button>
    ),
    Working: (
      <Button {...button} variant="outline" onClick={step('Break failed', startBreak)}>
        <Coffee className="size-3.5 text-quiet" />
        Break
      </Button>
    ),
    'On Break': (
      <Button {...button} onClick={step('End break failed', endBreak)}>
        Back to work
      </Button>
    ),
  };

  // The check-out is offered during a break too. It goes straight to attempt, so it does not start
  // the second of waiting that useStep keeps between steps.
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

/**
 * As high as the frame's least height, so that little moves when the day arrives.
 */
const PillSkeleton = () => (
  <Loading>
    <Skeleton className="h-11 w-56 rounded-full" />
  </Loading>
);

/**
 * Shared by the loaded and the missing day, so both are found as the region "Work time". The
 * placeholder is not.
 */
const Frame = ({ children }: { children: ReactNode }) => (
  <section
    className="flex min-h-11 items-center rounded-full border border-line bg-surface pr-1.5 pl-4.5 max-sm:rounded-xl max-sm:py-1.5 sm:shrink-0"
    aria-label="Work time"
    data-walkthrough="work-time-section"
  >
    {children}
  </section>
);

function Pill({ attendance }: DayProps) {
  // The empty object is needed because a missing summary cannot be destructured. The default
  // status then stands in for it, and no shift time is shown.
  const { current_status: status = 'Not Checked In', expected_shift_time } = attendance.currentSummary ?? {};
  // StepTaken stays outside the frame, so its hidden words are no part of the region's text. It
  // must also stay mounted from status to status: it remembers the first one, and would be silent
  // again after a new start.
  return (
    <>
      <Frame>
        <FadeThrough name={status} className="flex items-center max-sm:flex-wrap">
          <Running status={status} />
          {status !== 'Not Checked In' && expected_shift_time && (
            <span className="ml-2 text-sm text-faint max-lg:hidden">of {expected_shift_time}</span>
          )}
          <Steps attendance={attendance} />
        </FadeThrough>
      </Frame>
      <StepTaken status={status} />
    </>
  );
}

/** The day is asked for again by itself; nobody has to wait for that. */
function MissingDay() {
  const [isTrying, setTrying] = useState(false);
  async function retry(): Promise<void> {
    setTrying(true);
    // A failure is dropped here, so that the button is always freed again and the same view stays
    // for another try.
    await refreshDay().catch(() => {});
    setTrying(false);
  }
  return (
    <Frame>
      <span className="text-sm text-quiet">Couldn’t load your work time</span>
      <Button variant="outline" working={isTrying} className="ml-4 rounded-full" onClick={retry}>
        Retry
      </Button>
    </Frame>
  );
}

/** Whether the employee is at work, for how long, and the next step. */
export function WorkTimePill() {
  const attendance = useAttendance();
  // Loaded is asked first: a day that is there is shown even if isMissing is set as well.
  if (attendance.loaded) return <Pill attendance={attendance} />;
  // Until it is known, anyone who is at work would seem not to be.
  return attendance.isMissing ? <MissingDay /> : <PillSkeleton />;
}
