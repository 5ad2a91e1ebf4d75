/** Hands the employee's day over to the desktop process's tracking engine. In a plain browser there is none. */
import type { DaySummary, Miscounted, TrackingState } from '../../../bridge';
import { desktop } from '../../core/desktop';
import type { AttendanceStatus } from './records';

/** Nothing for an engine that follows no day: it may be the former session's. */
const STATUSES: Record<TrackingState, AttendanceStatus | undefined> = {
  CHECKED_OUT: undefined,
  CHECKED_IN: 'Working',
  BRB: 'On Break',
};
const ENGINE_STATES = { 'Not Checked In': 'CHECKED_OUT', 'On Break': 'BRB', Working: 'CHECKED_IN' } as const;

/**
 * Has the engine follow the day as the server has it for this token, and answers the status to show: the server may not
 * have heard yet of a break or a check-out on this machine. `workedMs` is the day's work time, where the server gives one.
 */
export async function followDay(
  token: string,
  status: AttendanceStatus,
  workedMs?: number,
): Promise<AttendanceStatus> {
  try {
    const answer = await desktop()?.tracking.setAttendance(token, ENGINE_STATES[status], workedMs);
    if (answer?.success === false) throw new Error(answer.error);
    if (status === 'Not Checked In' || answer?.hasLeft) return 'Not Checked In';
    return STATUSES[answer?.state ?? 'CHECKED_OUT'] ?? status;
  } catch (error) {
    console.warn('[ATTENDANCE] The tracking engine did not follow the day:', (error as Error).message);
    return status;
  }
}

/** Calls back with each status that the engine takes by itself, such as a break after a while without input. */
export const onEngineStatus = (changed: (status: AttendanceStatus | undefined) => void): void =>
  desktop()?.tracking.onStateChange(({ state }) => changed(STATUSES[state]));

/**
 * Has the engine take or end a break. It stops monitoring at once, and tells the server as soon as there is a connection.
 * Nothing where there is no engine.
 */
export function changeBreakAtEngine(status: 'On Break' | 'Working'): Promise<void> | undefined {
  const tracking = desktop()?.tracking;
  const change = status === 'On Break' ? tracking?.brb() : tracking?.back();
  return change?.then((answer) => {
    if (!answer.success) throw new Error(answer.error);
  });
}

/**
 * Has the engine check out where the server cannot be reached: it stops monitoring at once, and tells the server as soon as
 * there is a connection. Nothing where there is no engine.
 */
export function checkOutAtEngine(summary: DaySummary): Promise<void> | undefined {
  return desktop()
    ?.tracking.leave(summary)
    .then((answer) => {
      if (!answer.success) throw new Error(answer.error);
    });
}

/** Whether the server has not heard yet that the employee has checked out on this machine. */
export async function isCheckOutUntold(): Promise<boolean> {
  const answer = await desktop()?.tracking.getStatus();
  return Boolean(answer?.success && answer.hasLeft);
}

/** Calls back with the time that the server counts as what it was not. */
export const onMiscounted = (tell: (spans: Miscounted[]) => void): void =>
  desktop()?.tracking.onMiscounted(tell);
