/*
 * Draws the day's work time with two buttons whose meaning follows the current status. The header
 * and its buttons both read the state of useAttendance, while the seconds come from
 * useWorkTimeTimer. A press runs an action from the state folder, and the status that results from
 * it picks the next button.
 */
import { Clock, Coffee, LogIn, LogOut, Undo2 } from 'lucide-react';
import { Button, Loading, Skeleton } from '../../core/controls';
import { desktop } from '../../core/desktop';
import { useOnlineStatus } from '../../core/network';
import { checkIn, checkOut, endBreak, startBreak } from '../state/actions';
import { useAttendance } from '../state/use-attendance';
import { useWorkTimeTimer } from '../state/use-work-time-timer';
import { StepTaken, useStep } from './steps';

/**
 * Worn by BRB and Check Out; Check In and Back keep the button's own look.
 */
const OUTLINE = { variant: 'outline', className: 'enabled:*:text-quiet' } as const;

/**
 * Handed through useStep to attempt, as how long a failure is shown.
 */
const NOTICE_MS = 3000;

/** By itself, so that nothing else is drawn every second. */
function RunningTime() {
  const { activeTime, formatTime } = useWorkTimeTimer();
  return formatTime(activeTime);
}

/** What comes next, and the check-out. */
function Steps() {
  const { currentSummary, loaded, actionLoading, summaryLoading } = useAttendance();
  const isOnline = useOnlineStatus();
  const status = currentSummary?.current_status ?? 'Not Checked In';

  // Called before the early return below, as hooks must run in the same order on each render. Its
  // time of the last step is shared by the three handlers.
  const step = useStep();
  // All three handlers are made on each render, and the status picks one. Without a summary that
  // is Check In.
  const { name, Icon, onClick } = {
    'Not Checked In': {
      name: 'Check In',
      Icon: LogIn,
      onClick: step('Check-in Failed', checkIn, 'Failed to check in', NOTICE_MS),
    },
    Working: {
      name: 'BRB',
      Icon: Coffee,
      onClick: step('Break Failed', startBreak, 'Failed to start break', NOTICE_MS),
    },
    'On Break': {
      name: 'Back',
      Icon: Undo2,
      onClick: step('End Break Failed', endBreak, 'Failed to end break', NOTICE_MS),
    },
  }[status];

  // Until it is known, anyone who is at work would seem not to be.
  if (!loaded)
    return (
      <Loading className="contents">
        <Skeleton className="h-8" />
        <Skeleton className="h-8" />
      </Loading>
    );
  // Check Out is open only while working, so a break has to be ended first. StepTaken appears only
  // once the day is loaded: it takes its first status as already known, and would otherwise
  // announce the loaded one as a change.
  return (
    <>
      <Button
        {...(status === 'Working' && OUTLINE)}
        // The tracking engine takes a break also without a connection.
        disabled={!isOnline && (status === 'Not Checked In' || !desktop())}
        working={actionLoading}
        onClick={onClick}
        data-walkthrough={status === 'On Break' ? 'break-button' : 'checkin-button'}
      >
        <Icon />
        {name}
      </Button>
      <Button
        {...OUTLINE}
        disabled={!isOnline || actionLoading || status !== 'Working'}
        working={summaryLoading}
        onClick={checkOut}
      >
        <LogOut />
        Check Out
      </Button>
      <StepTaken status={status} />
    </>
  );
}

/** Today's work time, with the buttons by which it begins, pauses and ends. */
export function WorkTimeHeader() {
  const { currentSummary: today } = useAttendance();
  return (
    <header className="h-28 shrink-0 border-b border-line px-6 pt-4" data-walkthrough="work-time-section">
      <div className="flex h-7 items-center justify-between">
        <h2 className="text-lg font-semibold">Work Time</h2>
        {today && today.current_status !== 'Not Checked In' && (
          <span className="flex items-center gap-2 text-lg font-medium tabular-nums" role="timer">
            <Clock className="text-brand" />
            <RunningTime />
          </span>
        )}
      </div>
      <div className="mt-3.5 grid grid-cols-2 gap-2">
        <Steps />
      </div>
    </header>
  );
}
