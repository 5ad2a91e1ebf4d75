import { request } from '../../core/request';
import {
  readAnnouncement,
  readAnnouncements,
  readOverview,
  readProductivity,
  readSavedSummary,
  readSummary,
  readTopPerformer,
} from './forms';
import { forgetSummaryDraft } from './summary-draft';

/** Of the day itself the server may have nothing to say, and calls that no success. */
const accepts = () => true;

/** The employee API's attendance, reports and announcements. A failed action is told by the view that offers it. */
export const attendanceApi = {
  checkIn: () => request('/employee/check-in', { method: 'POST', refusal: 'Check-in failed' }),
  startBreak: () => request('/employee/break/start', { method: 'POST', refusal: 'Failed to start break' }),
  endBreak: () => request('/employee/break/end', { method: 'POST', refusal: 'Failed to end break' }),
  checkOut: () => request('/employee/check-out', { method: 'POST', refusal: 'Check-out failed' }),

  /** `isQuiet` where the employee did not ask for it, or is told of the failure anyway. */
  getCurrentSummary: (isQuiet = false) =>
    request('/employee/current-summary', {
      notice: isQuiet ? undefined : 'Failed to load attendance summary',
      accepts,
      read: readSummary,
    }),

  /** The popup that asks for it says when it could not be loaded. */
  getTodaySummary: () => request('/employee/get-today-summary', { accepts, read: readSavedSummary }),

  async writeSummary(shiftId: number, html: string): Promise<void> {
    const body = new FormData();
    body.append('shift_id', String(shiftId));
    body.append('summary_text', html);
    const refusal = 'Failed to write summary';
    await request('/employee/write-summary', { method: 'POST', body, refusal });
    // Submitted by the employee or by the assistant: what was written before is out of date.
    forgetSummaryDraft();
  },

  getAttendanceOverview: () =>
    request('/employee/attendance-overview', {
      notice: 'Failed to load attendance overview',
      read: readOverview,
    }),
  getProductivityStatus: () =>
    request('/employee/productivity-status', {
      notice: 'Failed to load productivity status',
      read: readProductivity,
    }),
  getTopPerformers: () =>
    request('/employee/top-performers', { notice: 'Failed to load top performer', read: readTopPerformer }),
  getAnnouncements: (page = 1, per_page = 15) =>
    request('/employee/announcements', {
      query: { page, per_page },
      notice: 'Failed to load announcements',
      read: readAnnouncements,
    }),
  getAnnouncement: (id: string) =>
    request(`/employee/announcements/${id}`, {
      notice: 'Failed to load announcement',
      read: readAnnouncement,
    }),
};
