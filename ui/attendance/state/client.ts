/*
 * Turns each question to the employee API into one call of the shared `request`. Loads hand over a
 * reader from `./forms` for the answer, and most of them a `notice` for a failure; actions hand
 * over a `refusal`, which ends up in the error they reject with. Only saving the summary does
 * more: it also drops the local draft.
 */
import { type RequestOptions, request } from '../../core/request';
import {
  readAnnouncement,
  readAnnouncements,
  readOverview,
  readPerformance,
  readPerformanceReport,
  readProductivity,
  readSavedSummary,
  readSummary,
  readTopPerformer,
  readWeeklyReport,
} from './forms';
import { forgetSummaryDraft } from './summary-draft';

/** Of the day itself the server may have nothing to say, and calls that no success. */
const accepts = () => true;

/** The employee API's attendance, reports and announcements. A failed action is told by the view that offers it. */
export const attendanceApi = {
  // The wording counts only where the server gives no reason itself. A 422 without one reads
  // 'Check-in failed (422)'.
  checkIn: () => request('/employee/check-in', { method: 'POST', refusal: 'Check-in failed' }),
  startBreak: () => request('/employee/break/start', { method: 'POST', refusal: 'Failed to start break' }),
  endBreak: () => request('/employee/break/end', { method: 'POST', refusal: 'Failed to end break' }),
  checkOut: () => request('/employee/check-out', { method: 'POST', refusal: 'Check-out failed' }),

  // The options are spread last, so a caller's own take precedence over those set here.
  // `refreshDay` takes a null from here as no word about today, and keeps what it knows.
  getCurrentSummary: (options?: RequestOptions) =>
    request('/employee/current-summary', {
      notice: 'Failed to load attendance summary',
      accepts,
      read: readSummary,
      ...options,
    }),

  /** The popup that asks for it says when it could not be loaded. */
  getTodaySummary: (options?: RequestOptions) =>
    request('/employee/get-today-summary', { ...options, accepts, read: readSavedSummary }),

  // The draft is forgotten only after the request has succeeded; a rejection skips that line and
  // the text is still there for another try. The check-out is a separate request that follows, so
  // its failure does not bring the draft back.
  async writeSummary(shiftId: number, html: string): Promise<void> {
    const body = new FormData();
    body.append('shift_id', String(shiftId));
    body.append('summary_text', html);
    const refusal = 'Failed to write summary';
    await request('/employee/write-summary', { method: 'POST', body, refusal });
    forgetSummaryDraft(html);
  },

  // Without `accepts`, unlike the day's own loads, so an answer that is no success fails here.
  getAttendanceOverview: (options?: RequestOptions) =>
    request('/employee/attendance-overview', {
      notice: 'Failed to load attendance overview',
      read: readOverview,
      ...options,
    }),
  getWeeklyReport: (options?: RequestOptions) =>
    request('/employee/get-weekly-report', {
      notice: 'Failed to load weekly report',
      read: readWeeklyReport,
      ...options,
    }),
  getWeeklyPerformance: (options?: RequestOptions) =>
    request('/employee/weekly-performance', {
      notice: 'Failed to load weekly performance',
      read: readPerformance,
      ...options,
    }),
  /** Of this month, or of another as in "2026-03". */
  getPerformanceSummaryReport: (month?: string, options?: RequestOptions) =>
    request('/employee/performance-summary-report', {
      query: { month },
      notice: 'Failed to load performance summary',
      read: readPerformanceReport,
      ...options,
    }),
  getProductivityStatus: (options?: RequestOptions) =>
    request('/employee/productivity-status', {
      notice: 'Failed to load productivity status',
      read: readProductivity,
      ...options,
    }),
  // Takes no options, so a caller cannot change how this one loads.
  getTopPerformers: () =>
    request('/employee/top-performers', { notice: 'Failed to load top performer', read: readTopPerformer }),
  getAnnouncements: (page = 1, per_page = 15, options?: RequestOptions) =>
    request('/employee/announcements', {
      query: { page, per_page },
      notice: 'Failed to load announcements',
      read: readAnnouncements,
      ...options,
    }),
  // The id is encoded to remain one segment of the path: 'a/b' is sent as 'a%2Fb'.
  getAnnouncement: (id: string) =>
    request(`/employee/announcements/${encodeURIComponent(id)}`, {
      notice: 'Failed to load announcement',
      read: readAnnouncement,
    }),
};
