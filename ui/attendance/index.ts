export { setLogoutAfterCheckout, takeLogoutAfterCheckout } from './state/actions';
export { attendanceCache } from './state/cache';
export { attendanceApi } from './state/client';
export {
  engineChecksIn,
  engineChecksOut,
  engineComesBack,
  engineTakesBreak,
  refreshTrackingSettings,
} from './state/engine';
export type * from './state/records';
export { onAttendanceChange } from './state/summary';
export { useAttendance } from './state/use-attendance';
export { useWorkTimeTimer } from './state/use-work-time-timer';
export { heldSeconds, readAnchor, type WorkTimeAnchor } from './state/work-time';
