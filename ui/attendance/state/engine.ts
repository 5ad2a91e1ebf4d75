/** Hands the employee's day over to the desktop process's tracking engine. In a plain browser there is none. */
import { desktop } from '../../core/desktop';
import type { AttendanceStatus } from './records';

const ENGINE_STATES = { 'Not Checked In': 'CHECKED_OUT', 'On Break': 'BRB', Working: 'CHECKED_IN' } as const;

/**
 * Has the engine follow the day as the server has it for this token, and answers the status to show: the server may not
 * have heard yet of a break that began or ended on this machine.
 */
export async function followDay(token: string, status: AttendanceStatus): Promise<AttendanceStatus> {
  try {
    const answer = await desktop()?.tracking.setAttendance(token, ENGINE_STATES[status]);
    if (answer?.success === false) throw new Error(answer.error);
    if (status === 'Not Checked In') return status;
    return { BRB: 'On Break', CHECKED_IN: 'Working', CHECKED_OUT: status }[
      answer?.state ?? 'CHECKED_OUT'
    ] as AttendanceStatus;
  } catch (error) {
    console.warn('[ATTENDANCE] The tracking engine did not follow the day:', (error as Error).message);
    return status;
  }
}
