import { request } from '../../core/request';
import {
  type ActionAnswer,
  type AnnouncementPage,
  type AttendanceOverviewStats,
  type AttendanceSummary,
  type DataAnswer,
  deriveAttendanceStatus,
  type ProductivityStatus,
  type TopPerformerReport,
} from './records';
import { forgetSummaryDraft } from './summary-draft';

/** An action's failure is told by the view that offers the action. */
const post = (token: string, path: string, refusal: string): Promise<ActionAnswer> =>
  request(`/employee${path}`, { method: 'POST', token, refusal });

/** The employee API's attendance, reports and announcements. */
export const attendanceApi = {
  /** `isQuiet` where the employee did not ask for it, or is told of the failure anyway. */
  async getCurrentSummary(
    token: string,
    isQuiet = false,
  ): Promise<DataAnswer<AttendanceSummary | undefined>> {
    const answer = await request<DataAnswer<AttendanceSummary | undefined>>('/employee/current-summary', {
      token,
      refusal: 'Failed to get current summary',
      notice: isQuiet ? undefined : 'Failed to load attendance summary',
    });
    return { ...answer, data: answer.data && deriveAttendanceStatus(answer.data) };
  },

  checkIn: (token: string) => post(token, '/check-in', 'Check-in failed'),
  startBreak: (token: string) => post(token, '/break/start', 'Failed to start break'),
  endBreak: (token: string) => post(token, '/break/end', 'Failed to end break'),
  checkOut: (token: string) => post(token, '/check-out', 'Check-out failed'),

  getTodaySummary: (token: string) =>
    request<DataAnswer<{ summary_text?: string } | undefined>>('/employee/get-today-summary', {
      token,
      refusal: 'Failed to get today summary',
      notice: 'Failed to load today summary',
    }),

  async writeSummary(token: string, shiftId: number, html: string): Promise<ActionAnswer> {
    const body = new FormData();
    body.append('shift_id', String(shiftId));
    body.append('summary_text', html);
    const answer = await request<ActionAnswer>('/employee/write-summary', {
      method: 'POST',
      token,
      body,
      refusal: 'Failed to write summary',
      notice: 'Failed to save summary',
    });
    // Whoever submitted it, the employee or the assistant: what was written before is out of date.
    forgetSummaryDraft();
    return answer;
  },

  getAttendanceOverview: (token: string) =>
    request<DataAnswer<AttendanceOverviewStats>>('/employee/attendance-overview', {
      token,
      notice: 'Failed to load attendance overview',
    }),

  getProductivityStatus: (token: string) =>
    request<DataAnswer<ProductivityStatus>>('/employee/productivity-status', {
      token,
      notice: 'Failed to load productivity status',
    }),

  getTopPerformers: (token: string) =>
    request<TopPerformerReport>('/employee/top-performers', {
      token,
      notice: 'Failed to load top performer',
    }),

  getAnnouncements: (token: string, page = 1, per_page = 15) =>
    request<AnnouncementPage>('/employee/announcements', {
      token,
      query: { page, per_page },
      notice: 'Failed to load announcements',
    }),
};
