import { listen } from '../../core/events';
import { forgetOnWorkspaceChange } from '../../core/workspace';
import type {
  AnnouncementPage,
  AttendanceOverviewStats,
  AttendanceSummary,
  ProductivityStatus,
  TopPerformerReport,
} from './records';

export interface AttendanceState {
  /** Today's attendance; null also before the day's first check-in. */
  data: AttendanceSummary | null;
  /** The server has said what `data` is. */
  loaded: boolean;
  showCheckoutPopup: boolean;
  /** Today's saved summary as HTML. */
  todaySummary: string | null;
  attendanceOverview: AttendanceOverviewStats | null;
  topPerformer: TopPerformerReport | null;
  /** The first page only. */
  announcements: AnnouncementPage | null;
  productivityStatus: ProductivityStatus | null;
}

const EMPTY: AttendanceState = {
  data: null,
  loaded: false,
  showCheckoutPopup: false,
  todaySummary: null,
  attendanceOverview: null,
  topPerformer: null,
  announcements: null,
  productivityStatus: null,
};

const state = { ...EMPTY };
const subscribers = new Set<() => void>();

/** What this window knows of the employee's attendance. Everyone reads it; only this folder changes it. */
export const attendanceCache: Readonly<AttendanceState> = state;

export function updateAttendance(changes: Partial<AttendanceState>): void {
  Object.assign(state, changes);
  for (const changed of subscribers) changed();
}

export function subscribeToAttendance(changed: () => void): () => void {
  subscribers.add(changed);
  return () => subscribers.delete(changed);
}

forgetOnWorkspaceChange(() => updateAttendance(EMPTY));
listen('answers:forget', () =>
  updateAttendance({
    ...EMPTY,
    showCheckoutPopup: state.showCheckoutPopup,
    todaySummary: state.todaySummary,
  }),
);
