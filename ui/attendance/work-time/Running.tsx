import { useLayoutEffect, useRef } from 'react';
import { cn } from '../../core/controls';
import type { AttendanceStatus } from '../state/records';
import { useAttendance } from '../state/use-attendance';
import { countWorkTime } from '../state/use-work-time-timer';
import { formatWorkTime } from '../state/work-time';

/**
 * The dot beats with the count, and both are written past React:
 * whatever is drawn every second is drawn all day. An animation would have the window drawn sixty times as often.
 */
function AtWork({ isWorking }: { isWorking: boolean }) {
  const { anchor } = useAttendance();
  const count = useRef<HTMLSpanElement>(null);
  const beat = useRef<HTMLSpanElement>(null);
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

/** Whether the employee is at work, and for how long today. */
export function Running({ status }: { status: AttendanceStatus }) {
  if (status === 'Not Checked In') return <span className="text-sm text-quiet">Not checked in</span>;
  return <AtWork isWorking={status === 'Working'} />;
}
