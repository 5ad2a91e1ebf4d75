/** Today's attendance as the server has it: loaded, shown and followed by the tracking engine. */

import { forgetOnWorkspaceChange, inThisWorkspace, StaleAnswer } from '../../core/data/workspace';
import { sessionToken, sleep } from '../../core/request';
import { steadyNow } from '../../core/time';
import { attendance } from './attendance';
import { attendanceApi } from './client';
import { followDay } from './engine';
import type { AttendanceStatus, AttendanceSummary } from './records';
import { anchorAfter, countedOn, heldSeconds, keepAnchor, parseActiveTime, readAnchor } from './work-time';

/** The desktop process reads this copy before it lets the main window close. */
const SESSION_COPY = 'attendance_status';

/** How long a first summary that could not be loaded waits for the next try. */
const TRY_AGAIN_MS = 30_000;

/** Requests are numbered: an answer is shown unless that to a later request is there already. */
let sent = 0;
let shown = 0;

export const statusNow = (): AttendanceStatus =>
  attendance.getState().currentSummary?.current_status ?? 'Not Checked In';

/** The one way by which a summary is shown: the work time is counted on from it. */
export function showSummary(summary: AttendanceSummary | undefined): void {
  const now = steadyNow();
  const currentSummary = summary && { received_at: now, ...summary };
  const held = attendance.getState().anchor ?? readAnchor(now);
  const anchor = currentSummary ? anchorAfter(held, currentSummary, now) : null;
  if (anchor && anchor !== held)
    console.log('[TIMER] Counting from', anchor.baseSeconds, 'with', anchor.activeTimeKey);
  keepAnchor(anchor);
  attendance.setState({ currentSummary, anchor, loaded: true });
}

/** What is known of the day, with its figures as they are by now. */
export function knownDay(): Partial<AttendanceSummary> {
  const { currentSummary, anchor } = attendance.getState();
  const { received_at: _, ...today } = currentSummary ?? {};
  return anchor ? countedOn(today as AttendanceSummary, heldSeconds(anchor, steadyNow())) : today;
}

/** Shows what the engine has done by itself, also while the server cannot be reached. */
export function showStatus(current_status: AttendanceStatus): void {
  const today = knownDay();
  if (today.current_status && today.current_status !== current_status)
    showSummary({ ...today, current_status } as AttendanceSummary);
}

/** The day's work time, unless the server has none yet for somebody at work. */
function workedMs({ active_time = '', current_status }: Partial<AttendanceSummary> = {}): number | undefined {
  const isMissing = !/\d/.test(active_time) && current_status === 'Working';
  return current_status && isMissing ? undefined : parseActiveTime(active_time) * 1000;
}

export async function takeSummary(token: string, summary: AttendanceSummary | undefined): Promise<void> {
  const status = summary?.current_status ?? 'Not Checked In';
  const following = inThisWorkspace(followDay(token, status, workedMs(summary)));
  // After work the engine may take a while to send what it has, and knows nothing that is shown.
  const current_status = status === 'Not Checked In' ? status : await following;
  showDay(summary && { ...summary, current_status });
}

/** Shows the day, also to the desktop process. */
export function showDay(today: AttendanceSummary | undefined): void {
  try {
    sessionStorage.setItem(SESSION_COPY, JSON.stringify(today ?? null));
  } catch (error) {
    console.error(`[ATTENDANCE] ${SESSION_COPY} could not be kept:`, error);
  }
  showSummary(today);
}

/** Lets answers pass by that were requested until now: they do not know of what has happened since. */
export function invalidateDay(): void {
  shown = sent + 1;
}

/** Loads the day anew. `isQuiet` where the employee did not ask for it. */
export async function refreshDay(isQuiet = false): Promise<void> {
  const token = sessionToken();
  if (!token) return;
  const number = ++sent;
  const summary = await inThisWorkspace(attendanceApi.getCurrentSummary({ isQuiet }));
  if (number < shown) return;
  shown = number;
  if (summary !== null) return takeSummary(token, summary);
  // What is known of the day stays, and a first check-in is possible.
  attendance.setState({ loaded: true });
  throw new Error('The server has nothing to say about today.');
}

export const failureOf = (task: Promise<unknown>): Promise<Error | undefined> =>
  task.then(
    () => undefined,
    (error: Error) => error,
  );

let loading: Promise<void> | undefined;

forgetOnWorkspaceChange(() => {
  loading = undefined;
  keepAnchor(null);
});

async function loadUntilThere(): Promise<void> {
  for (let isRetry = false; !attendance.getState().loaded; isRetry = true) {
    if (isRetry) await inThisWorkspace(sleep(TRY_AGAIN_MS));
    const failure = await failureOf(refreshDay(isRetry));
    if (failure instanceof StaleAnswer) return;
    if (failure) attendance.setState({ isMissing: true });
  }
}

/** Loads the day once for all views, again and again until it is there. */
export function loadDay(): void {
  if (loading) return;
  const load = loadUntilThere()
    .catch(() => {})
    // What is known may be forgotten, and is then loaded again.
    .finally(() => {
      if (loading === load) loading = undefined;
    });
  loading = load;
}
