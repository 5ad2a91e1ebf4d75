import { type RequestOptions, request } from '../../core/request';
import {
  type Announcement,
  type AttendanceOverviewStats,
  type AttendanceSummary,
  deriveAttendanceStatus,
  type ProductivityStatus,
  type TopPerformer,
} from './records';
import { forgetSummaryDraft } from './summary-draft';

const read = async <Data>(path: string, notice?: string, query?: RequestOptions['query']): Promise<Data> =>
  (await request<{ data: Data }>(`/employee${path}`, { notice, query })).data;

/** The employee API's attendance, reports and announcements. A failed action is told by the view that offers it. */
export const attendanceApi = {
  checkIn: () => request('/employee/check-in', { method: 'POST', refusal: 'Check-in failed' }),
  startBreak: () => request('/employee/break/start', { method: 'POST', refusal: 'Failed to start break' }),
  endBreak: () => request('/employee/break/end', { method: 'POST', refusal: 'Failed to end break' }),
  checkOut: () => request('/employee/check-out', { method: 'POST', refusal: 'Check-out failed' }),

  /** `isQuiet` where the employee did not ask for it, or is told of the failure anyway. */
  async getCurrentSummary(isQuiet = false): Promise<AttendanceSummary | undefined> {
    const notice = isQuiet ? undefined : 'Failed to load attendance summary';
    const summary = await read<AttendanceSummary | undefined>('/current-summary', notice);
    return summary && deriveAttendanceStatus(summary);
  },

  /** The text of today's saved summary as HTML. The popup that asks for it says when it could not be loaded. */
  async getTodaySummary(): Promise<string | undefined> {
    const saved = await read<{ summary_text?: string } | undefined>('/get-today-summary');
    return saved?.summary_text || undefined;
  },

  async writeSummary(shiftId: number, html: string): Promise<void> {
    const body = new FormData();
    body.append('shift_id', String(shiftId));
    body.append('summary_text', html);
    const refusal = 'Failed to write summary';
    await request('/employee/write-summary', {
      method: 'POST',
      body,
      refusal,
      notice: 'Failed to save summary',
    });
    // Submitted by the employee or by the assistant: what was written before is out of date.
    forgetSummaryDraft();
  },

  getAttendanceOverview: () =>
    read<AttendanceOverviewStats>('/attendance-overview', 'Failed to load attendance overview'),
  getProductivityStatus: () =>
    read<ProductivityStatus>('/productivity-status', 'Failed to load productivity status'),
  getTopPerformers: () =>
    read<{ top_performer?: TopPerformer }>('/top-performers', 'Failed to load top performer'),
  getAnnouncements: (page = 1, per_page = 15) =>
    read<{ data: Announcement[] }>('/announcements', 'Failed to load announcements', { page, per_page }),
};
