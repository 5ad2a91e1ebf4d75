/**
 * The employee's actions: the server decides, then the tracking engine and this window follow. What follows fails with
 * `StaleAnswer` when the workspace changes meanwhile.
 */

import { sleep } from '../../core/request';
import type { EmployeeProfile } from '../../core/session';
import { forgetOnWorkspaceChange, inThisWorkspace, StaleAnswer } from '../../core/workspace';
import { attendanceCache, updateAttendance } from './cache';
import { attendanceApi } from './client';
import { engineChecksIn, engineChecksOut, engineComesBack, engineTakesBreak } from './engine';
import { Questions } from './questions';
import type { ActionAnswer, AttendanceStatus } from './records';
import { loadSummaryAfter } from './summary';

/** How the view that acts loads what it shows. Neither fails. */
export interface Reload {
  summary(isQuiet?: boolean): Promise<void>;
  overview(): Promise<void>;
}

/** The server's last events have settled by then, and the summary counts them. */
const SETTLING_MS = 500;
const TODAY_SUMMARY_LIMIT_MS = 15_000;

/**
 * The answer to an action. A failure alone does not say that nothing was done: the answer may have been lost on its way,
 * or this window may be behind. The day itself tells.
 */
async function outcome(
  action: Promise<ActionAnswer>,
  wanted: AttendanceStatus,
  reload: Reload,
): Promise<ActionAnswer> {
  try {
    return await inThisWorkspace(action);
  } catch (error) {
    if (error instanceof StaleAnswer) throw error;
    const { data: before } = attendanceCache;
    // Of both failures the employee hears the action's.
    await inThisWorkspace(reload.summary(true));
    const { data: now } = attendanceCache;
    if (now === before || now?.current_status !== wanted) throw error;
    return { success: true };
  }
}

export async function checkIn(token: string, reload: Reload): Promise<void> {
  const { success } = await outcome(attendanceApi.checkIn(token), 'Working', reload);
  if (!success) return;
  await loadSummaryAfter('Working', reload.summary);
  await inThisWorkspace(reload.overview());
  void engineChecksIn(token);
}

const turnTo =
  (
    wanted: AttendanceStatus,
    ask: (token: string) => Promise<ActionAnswer>,
    letEngineFollow: (token: string) => Promise<void>,
  ) =>
  async (token: string, reload: Reload): Promise<void> => {
    const { success } = await outcome(ask(token), wanted, reload);
    if (!success) return;
    await inThisWorkspace(letEngineFollow(token));
    await loadSummaryAfter(wanted, reload.summary);
  };

export const startBreak = turnTo('On Break', attendanceApi.startBreak, engineTakesBreak);
export const endBreak = turnTo('Working', attendanceApi.endBreak, engineComesBack);

const texts = new Questions();

/** Loads today's saved summary for the check-out popup; null when there is none or it does not come in time. */
export async function loadTodaySummary(token: string): Promise<void> {
  const isNewest = texts.ask();
  const limit = sleep(TODAY_SUMMARY_LIMIT_MS).then(() => {
    throw new Error('Request timeout');
  });
  let text: string | null = null;
  try {
    const answer = Promise.race([attendanceApi.getTodaySummary(token), limit]);
    const { success, data } = await inThisWorkspace(answer);
    if (success) text = data?.summary_text || null;
    else console.warn("[ATTENDANCE] Today's summary was refused");
  } catch (error) {
    console.warn("[ATTENDANCE] Today's summary could not be loaded:", (error as Error).message);
  }
  // Once the popup is open, its text is the employee's.
  if (isNewest() && !attendanceCache.showCheckoutPopup) updateAttendance({ todaySummary: text });
}

function assertAccepted({ success, message }: ActionAnswer, otherwise: string): void {
  if (success === false) throw new Error(message || otherwise);
}

/** Saves the daily summary, then checks out. The employee stays checked in unless both were accepted. */
export async function submitSummary(
  token: string | null,
  profile: EmployeeProfile | null,
  html: string,
  reload: Reload,
): Promise<void> {
  if (!token || !profile) throw new Error('Missing authentication or profile data');
  const shiftId = profile.shifts?.[0]?.pivot?.shift_id;
  if (!shiftId) {
    console.error('[ATTENDANCE] No shift id in', profile.shifts);
    throw new Error('Shift ID not found in profile');
  }
  assertAccepted(await attendanceApi.writeSummary(token, shiftId, html), 'Failed to write summary');
  const checkOut = outcome(attendanceApi.checkOut(token), 'Not Checked In', reload);
  assertAccepted(await checkOut, 'Check-out failed');
  await inThisWorkspace(engineChecksOut(token).then(() => sleep(SETTLING_MS)));
  await loadSummaryAfter('Not Checked In', reload.summary);
  await inThisWorkspace(reload.overview());
  updateAttendance({ showCheckoutPopup: false });
}

let logoutAfterCheckout = false;

// Asked for at another company, it would end the session at the next check-out here.
forgetOnWorkspaceChange(() => {
  logoutAfterCheckout = false;
});

/** Asks for a sign-out once the check-out is done. */
export function setLogoutAfterCheckout(on: boolean): void {
  logoutAfterCheckout = on;
}

/** Whether a sign-out was asked for; it is then forgotten. */
export function takeLogoutAfterCheckout(): boolean {
  const asked = logoutAfterCheckout;
  logoutAfterCheckout = false;
  return asked;
}
