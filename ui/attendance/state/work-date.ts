import { useAuthContext } from '../../core/session';
import { CalendarDay, isKnownZone } from '../../core/time';
import type { AttendanceSummary } from './records';

/** The zone in which the company keeps the employee's hours, unless it names none that there is. */
export function useShiftZone(): string | undefined {
  const zone = useAuthContext().profileData?.shifts?.[0]?.time_zone;
  return isKnownZone(zone) ? zone : undefined;
}

/** The date under which the company counts the present work: it may have begun before midnight, and in another zone. */
export function workDate(
  summary: AttendanceSummary | undefined,
  shiftZone: string | undefined,
  now = Date.now(),
): CalendarDay {
  const isAtWork = summary && summary.current_status !== 'Not Checked In';
  const began = isAtWork && CalendarDay.parse(summary.check_in?.slice(0, 'YYYY-MM-DD'.length));
  return began || CalendarDay.at(now, shiftZone);
}
