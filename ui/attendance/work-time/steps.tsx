/** What the buttons of the work time have in common: once a step is taken, the same button is the next one. */
import { type MouseEvent, useRef, useState } from 'react';
import { attempt } from '../../core/request';
import type { AttendanceStatus } from '../state/records';

/** For so long a press that comes again is meant for the step that was just taken. A single click is aimed at what it says. */
const SECOND_PRESS_MS = 1000;

/** Makes the press of a step. A failure is told under its title. */
export function useStep() {
  const steppedAt = useRef(Number.NEGATIVE_INFINITY);
  return (failed: string, take: () => Promise<void>, otherwise?: string, duration?: number) =>
    async (event: MouseEvent): Promise<void> => {
      if (event.detail !== 1 && Date.now() - steppedAt.current < SECOND_PRESS_MS) return;
      await attempt(failed, take(), otherwise, duration);
      steppedAt.current = Date.now();
    };
}

const CHANGES: Record<AttendanceStatus, string> = {
  'Not Checked In': 'You are checked out',
  Working: 'You are working',
  'On Break': 'You are on a break',
};

/** Says aloud what a step has led to. */
export function StepTaken({ status }: { status: AttendanceStatus }) {
  const [first, setFirst] = useState<AttendanceStatus | undefined>(status);
  if (first && first !== status) setFirst(undefined);
  return (
    // By `aria-live` it is also said while the dialog of the check-out is closing.
    <span aria-live="polite" className="sr-only">
      {!first && CHANGES[status]}
    </span>
  );
}
