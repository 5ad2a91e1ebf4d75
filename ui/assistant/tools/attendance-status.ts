import { type AttendanceSummary, deriveAttendanceStatus } from '../../attendance';
import type { Row } from './phrases';
import { firstText } from './values';

/** Before the first check-in of the day the server calls it checked out as well. */
export function attendanceStatus(day: Row): string {
  if (day.is_checkedout) return day.check_in ? 'Checked out' : 'Not checked in';
  return (
    firstText(day.current_status) ||
    deriveAttendanceStatus(day as unknown as AttendanceSummary).current_status
  );
}
