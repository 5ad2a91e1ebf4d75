import { workspaceStore } from '../../core/data/workspace';
import { listen } from '../../core/events';
import type { AttendanceSummary } from './records';
import type { WorkTimeAnchor } from './work-time';

export interface AttendanceState {
  /** Today's attendance; nothing also before the day's first check-in. */
  currentSummary?: AttendanceSummary;
  /** The server has said what `currentSummary` is. */
  loaded: boolean;
  /** It has not, and was asked. */
  isMissing: boolean;
  /** From where today's work time is counted, by every view alike. */
  anchor: WorkTimeAnchor | null;
  /** A check-in, or the start or end of a break, is under way. */
  actionLoading: boolean;
  /** The daily summary is being loaded or submitted. */
  summaryLoading: boolean;
  showCheckoutPopup: boolean;
  /** Today's submitted summary as HTML. */
  todaySummary?: string;
  /** Whether there is one could not be found out. */
  isSummaryUnknown: boolean;
}

/** What this window knows of the employee's day. Everyone reads it; only this folder changes it. */
export const attendance = workspaceStore<AttendanceState>(() => ({
  loaded: false,
  isMissing: false,
  anchor: null,
  actionLoading: false,
  summaryLoading: false,
  showCheckoutPopup: false,
  isSummaryUnknown: false,
}));

// The popup stays: what is written in it is the employee's.
listen('answers:forget', () =>
  attendance.setState({ currentSummary: undefined, loaded: false, isMissing: false }),
);
