import { type AttendanceSummary, attendanceApi } from '../../attendance';
import { forModel, reading } from './request';

type Today = Partial<AttendanceSummary>;

/** The employee's day as the server has it by now. There may be nothing yet. */
export const loadToday = async (signal?: AbortSignal): Promise<Today> =>
  (await reading(attendanceApi.getCurrentSummary(forModel(signal)))) ?? {};

/** What the employee has saved of their daily summary, as HTML. */
export const loadSavedSummary = async (signal?: AbortSignal): Promise<string> =>
  (await reading(attendanceApi.getTodaySummary(forModel(signal)))) ?? '';

/** Before the first check-in of the day the server calls it checked out as well. */
export function attendanceStatus({ is_checkedout, check_in, current_status }: Today): string {
  if (current_status && !is_checkedout) return current_status;
  return check_in ? 'Checked out' : 'Not checked in';
}
