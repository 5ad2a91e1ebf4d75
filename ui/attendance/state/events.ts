/** What changes today's attendance without an action in this window, and when the window asks the server again. */
import { confirmDialog } from '../../core/controls';
import { coalesce } from '../../core/data/coalesce';
import { desktop } from '../../core/desktop';
import { fire, listen } from '../../core/events';
import { getSessionEmployee, refreshProfile } from '../../core/session';
import { isMainWindow } from '../../core/window/kind';
import { askBeforeLeavingWorkspace } from '../../core/window/leaving';
import { onReturn } from '../../core/window/returns';
import { type AttendanceState, attendance } from './attendance';
import { invalidateDay, refreshDay, showStatus, showSummary, statusNow } from './day';
import { onEngineStatus, onMiscounted } from './engine';
import { tellMiscounted } from './miscounted';
import { type AttendanceSummary, deriveAttendanceStatus } from './records';
import { invalidateReports } from './reports';

declare module '../../core/events' {
  interface WindowEvents {
    /** The attendance was changed at the server, or the day's summary saved, outside the shared attendance state. */
    'attendance:force-refresh': undefined;
    'attendance:summary-updated': AttendanceSummary | undefined;
  }
}

const LOOK_AGAIN_MS = 30_000;
const MINUTE = 60_000;
/**
 * Nobody is monitored for much longer than the company or another device says: while somebody is at work, the company's
 * settings and the day are loaded so often, whatever events have come.
 */
const CHECK_MS = 45_000;

/** Calls back when a day has begun, and when the clock has jumped because the machine slept or was set. */
function onNewTime(changed: () => void): void {
  let last = Date.now();
  setInterval(() => {
    const now = Date.now();
    const isAnotherDay = new Date(now).toDateString() !== new Date(last).toDateString();
    const hasJumped = Math.abs(now - last - MINUTE) > MINUTE;
    last = now;
    if (isAnotherDay || hasJumped) changed();
  }, MINUTE);
}

/** The company that is left goes on counting, and nothing in the other one tells of it. */
const mayLeaveCompany = (): true | Promise<boolean> =>
  statusNow() === 'Not Checked In' ||
  confirmDialog({
    title: 'Switch while you are checked in?',
    text: 'Your day here goes on counting until you come back and check out.',
    action: 'Switch',
    danger: true,
  });

/** What the reports count of the day. */
const factsOf = ({ currentSummary: day }: AttendanceState) =>
  [day?.current_status, day?.check_in, day?.break_count].join();

let following = false;

/** To be called by the code that shows the attendance; it listens once for the page's life. */
export function followAttendance(): void {
  if (following) return;
  following = true;

  askBeforeLeavingWorkspace(mayLeaveCompany);
  const refresh = coalesce(() => refreshDay(true));
  const otherWindows = new BroadcastChannel('attendance');
  otherWindows.onmessage = refresh;
  attendance.subscribe((now, before) => {
    if (!now.loaded || !before.loaded || factsOf(now) === factsOf(before)) return;
    invalidateReports();
    otherWindows.postMessage(null);
    fire('attendance:changed', { isWorking: now.currentSummary?.current_status === 'Working' });
  });

  listen('attendance:force-refresh', async () => {
    await refresh();
    // The day's written summary may be all that has changed.
    invalidateReports();
  });
  listen('attendance:summary-updated', (summary) => summary && showSummary(deriveAttendanceStatus(summary)));
  listen('pusher:resumed', refresh);
  listen('pusher:employee_presence_updated', ({ employee_id }) => {
    // The employee may have checked in or out, or taken a break, on another device.
    if (Number(employee_id) === getSessionEmployee()?.id) void refresh();
  });
  onEngineStatus((status) => {
    if (status) showStatus(status);
    invalidateDay();
    void refresh();
  });
  onMiscounted(tellMiscounted);
  if (desktop() && isMainWindow)
    setInterval(() => {
      if (statusNow() === 'Not Checked In') return;
      void refresh();
      void refreshProfile(true).catch(() => {});
    }, CHECK_MS);
  onNewTime(refresh);

  let returnedAt = 0;
  onReturn(() => {
    if (Date.now() - returnedAt < LOOK_AGAIN_MS) return;
    returnedAt = Date.now();
    void refresh();
  });
  window.addEventListener('pageshow', (event) => {
    // A page from the browser's back-forward cache shows a day that may be over.
    if (event.persisted) window.location.reload();
  });
}
