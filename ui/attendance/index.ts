export { firstName, greetingNow } from './home/greeting';
export {
  checkIn,
  checkOut,
  endBreak,
  setLogoutAfterCheckout,
  startBreak,
  submitSummary,
} from './state/actions';
export { attendance } from './state/attendance';
export { attendanceApi } from './state/client';
export { isCheckOutUntold } from './state/engine';
export type * from './state/records';
export { deriveAttendanceStatus } from './state/records';
export { useAttendance } from './state/use-attendance';
export { markdownToSummaryHtml } from './work-time/summary-text';
