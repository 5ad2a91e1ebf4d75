/** What changes today's attendance without an action in this window, and when the window asks the server again. */
import { appConfig } from '../../core/config';
import { desktop } from '../../core/desktop';
import { listen } from '../../core/events';
import { networkManager } from '../../core/network';
import { onReturn } from '../../core/returns';
import { local } from '../../core/storage/local';
import { attendanceCache } from './cache';
import { engineChecksOut } from './engine';
import { type AttendanceSummary, deriveAttendanceStatus } from './records';
import { expectChange, loadSummary, onAttendanceChange, showSummary } from './summary';

declare module '../../core/events' {
  interface WindowEvents {
    /** The attendance was changed at the server, or the day's summary saved, outside the shared attendance state. */
    'attendance:force-refresh': undefined;
    'attendance:summary-updated': AttendanceSummary | undefined;
  }
}

const LOOK_AGAIN_MS = 30_000;
const MINUTE = 60_000;

const isAtWork = () => (attendanceCache.data?.current_status ?? 'Not Checked In') !== 'Not Checked In';

async function reload(): Promise<void> {
  const token = local.get(appConfig.storage.authToken);
  if (!token) return;
  const wasAtWork = isAtWork();
  // The client tells the employee of a failure.
  await loadSummary(token, true).catch(() => {});
  // Checked out on another device: nobody is watched after work.
  if (wasAtWork && !isAtWork()) await engineChecksOut(token);
}

/** For a summary that may have grown old on the screen. */
function refresh(): void {
  if (attendanceCache.loaded) reload();
}

function refreshNowAndThen(): () => void {
  let refreshedAt = 0;
  return () => {
    if (Date.now() - refreshedAt < LOOK_AGAIN_MS) return;
    refreshedAt = Date.now();
    refresh();
  };
}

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

let following = false;

/** To be called by whoever shows the attendance; it listens once for the page's life. */
export function followAttendance(): void {
  if (following) return;
  following = true;

  listen('attendance:force-refresh', () => {
    expectChange();
    reload();
  });
  listen('attendance:summary-updated', (summary) => {
    if (!summary) return;
    console.log('[attendanceCache] The summary was updated from outside');
    showSummary(deriveAttendanceStatus(summary));
  });
  desktop()?.tracking.onStateChange(() => {
    console.log('[AttendanceOverview] The tracking engine changed its state');
    reload();
  });

  const otherWindows = new BroadcastChannel('attendance');
  otherWindows.onmessage = refresh;
  onAttendanceChange(() => otherWindows.postMessage(null));

  onReturn(refreshNowAndThen());
  networkManager.subscribe((isOnline) => isOnline && refresh());
  onNewTime(refresh);
  window.addEventListener('pageshow', (event) => {
    // A page from the browser's back-forward cache shows a day that may be over.
    if (event.persisted) window.location.reload();
  });
}
