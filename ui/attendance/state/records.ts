export type { Announcement } from '../../chat';

/** What the employee API says about attendance. The server may send further fields; they pass through. */

export type AttendanceStatus = 'Not Checked In' | 'On Break' | 'Working';

/** Today's attendance. Times of work are texts such as "7h 32m", or "-" when there is none. */
export interface AttendanceSummary {
  is_checkedout: boolean;
  is_break: boolean;
  current_status: AttendanceStatus;
  /** A wall-clock time of the shift's zone: "2026-03-02 09:03" or "09:03". */
  check_in?: string;
  active_time?: string;
  session_time?: string;
  break_count?: number;
  total_break_minutes?: number;
  expected_shift_time?: string;
  weekly_working_time?: string;
  /** When this page received the summary, in milliseconds of its own clock. */
  received_at?: number;
}

/** Percentages are numbers or numeric texts. */
export interface AttendanceOverviewStats {
  present_percentage?: number | string;
  break_percentage?: number | string;
  late_percentage?: number | string;
  absent_percentage?: number | string;
  total_attendance?: number;
  statistics?: {
    month: string;
    present_days: number;
    absent_days: number;
    late_check_ins: number;
    working_days_up_to_today: number;
    total_working_days: number;
    total_worked_minutes: number;
    total_break_minutes: number;
  };
}

export interface ProductivityDay {
  day: string;
  day_short?: string;
  /** Percent; a day may have none. */
  current_week?: number;
  last_week?: number;
}

export interface ProductivityStatus {
  /** None for anyone who is new. */
  chart_data: ProductivityDay[];
  current_week: { average?: number };
  last_week: { average?: number };
  /** How it goes today, in a word and in percent. */
  status?: string;
  score?: number;
}

/** Lengths of time are texts such as "7h 32m". */
export interface WeeklyReport {
  days: {
    day: string;
    date: string;
    worked: string;
    expected?: string;
    overtime?: string;
    status?: string;
  }[];
  total_worked: string;
  total_expected: string;
  total_overtime?: string;
  total_breaks?: string;
}

export interface PerformanceDay {
  date: string;
  performance?: string;
  total_active_time?: string;
  total_time?: string;
  tasks_completed?: number;
  tasks_assigned?: number;
  overtime?: string;
}

export interface PerformanceReport {
  month_name?: string;
  weekly_performance?: string;
  monthly_performance?: string;
  summary_performance?: string;
  total_monthly_working_time?: string;
  expected_shift_hours?: number;
}

/** The best performer of the previous week. */
export interface TopPerformer {
  id?: number;
  name: string;
  profile_image?: string;
  /** Percent. */
  score?: number;
}

/** `is_checkedout` wins over `is_break`. */
export function deriveAttendanceStatus<S extends Pick<AttendanceSummary, 'is_checkedout' | 'is_break'>>(
  summary: S,
): S & { current_status: AttendanceStatus } {
  const atWork = summary.is_break ? 'On Break' : 'Working';
  return { ...summary, current_status: summary.is_checkedout ? 'Not Checked In' : atWork };
}
