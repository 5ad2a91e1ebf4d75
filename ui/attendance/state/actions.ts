/** The employee's actions: the server decides, then the tracking engine and this window follow. */

import type { DaySummary } from '../../../bridge';
import { forgetOnWorkspaceChange, inThisWorkspace, StaleAnswer } from '../../core/data/workspace';
import { isNetworkError, RequestError, RequestTimeout, sessionToken, sleep } from '../../core/request';
import { type EmployeeProfile, refreshProfile } from '../../core/session';
import { toast } from '../../core/toast';
import { typeAhead } from '../../core/window/typed-ahead';
import { attendance } from './attendance';
import { attendanceApi } from './client';
import { failureOf, invalidateDay, knownDay, refreshDay, showDay, statusNow, takeSummary } from './day';
import { changeBreakAtEngine, checkOutAtEngine, followDay, isCheckOutUntold } from './engine';
import type { AttendanceStatus, AttendanceSummary } from './records';
import { invalidateReports } from './reports';
import { forgetSummaryDraft } from './summary-draft';

/** The server's last events have settled by then, and the summary counts them. */
const SETTLING_MS = 500;
const TODAY_SUMMARY_LIMIT_MS = 15_000;
/** Nobody waits longer before they can leave. */
const LOOK_LIMIT_MS = 3000;
const LOOK_AGAIN_MS = 15_000;

/** Ends quietly in another workspace: there the action is nobody's any more, and so is all that follows from it. */
async function during(busy: 'actionLoading' | 'summaryLoading', action: Promise<void>): Promise<void> {
  attendance.setState({ [busy]: true });
  const failure = await inThisWorkspace(failureOf(action)).catch((error: Error) => error);
  if (failure instanceof StaleAnswer) return;
  attendance.setState({ [busy]: false });
  if (failure) throw failure;
}

/**
 * Shows the day that an action has led to. A failure alone does not say that nothing was done: the answer may have been
 * lost on its way, or this window may be behind. The day itself tells.
 */
async function showDayAfter(sent: Promise<unknown>, status: AttendanceStatus): Promise<void> {
  const token = sessionToken() ?? '';
  const failure = await inThisWorkspace(failureOf(sent));
  if (!failure) {
    // Nobody is watched on a break for as long as the day takes to load.
    const following = followDay(token, status);
    if (status === 'Not Checked In') await inThisWorkspace(following.then(() => sleep(SETTLING_MS)));
  }
  invalidateDay();
  const isLoaded = !(await inThisWorkspace(failureOf(refreshDay(failure !== undefined))));
  if (failure && !(isLoaded && statusNow() === status)) throw failure;
  if (isLoaded) return;
  // The employee may leave after a check-out, also when the day cannot be loaded any more.
  await takeSummary(token, {
    ...knownDay(),
    is_checkedout: status === 'Not Checked In',
    is_break: status === 'On Break',
    current_status: status,
  });
}

/** The engine shows by itself what it has done. Only where it is refused, or missing, the day has to tell. */
function changeBreak(status: 'On Break' | 'Working', request: () => Promise<unknown>): Promise<void> {
  const atEngine = changeBreakAtEngine(status);
  const change = atEngine
    ? atEngine.catch(() => showDayAfter(atEngine, status))
    : showDayAfter(request(), status);
  return during('actionLoading', change);
}

/** What the company has set since the last one holds for this day. */
const refreshSettings = () => void refreshProfile().catch(() => {});

/** Each fails with the reason in words, which the view that offers it shows. */
export const checkIn = () =>
  during('actionLoading', showDayAfter(attendanceApi.checkIn(), 'Working').then(refreshSettings));
export const startBreak = () => changeBreak('On Break', attendanceApi.startBreak);
export const endBreak = () => changeBreak('Working', attendanceApi.endBreak);

/** Opens the popup that asks for the day's summary, with what was submitted of it. */
async function openCheckoutPopup(): Promise<void> {
  // In the popup it is asked for again.
  if (!attendance.getState().showCheckoutPopup) typeAhead();
  const limit = sleep(TODAY_SUMMARY_LIMIT_MS).then(() => Promise.reject(new RequestTimeout()));
  const submitted = Promise.race([attendanceApi.getTodaySummary(), limit]);
  const found = await inThisWorkspace(
    submitted.then(
      (todaySummary) => ({ todaySummary, isSummaryUnknown: false }),
      () => ({ todaySummary: undefined, isSummaryUnknown: true }),
    ),
  );
  attendance.setState({ ...found, showCheckoutPopup: true });
}

/** Begins the check-out; `submitSummary` ends it. In the popup it looks again for what was submitted. */
export const checkOut = () => during('summaryLoading', openCheckoutPopup());

/** The server has not said no: it could not be reached, or is out of order. */
const isUnanswered = (failure: unknown): boolean =>
  isNetworkError(failure) ||
  failure instanceof RequestTimeout ||
  (failure instanceof RequestError && failure.status >= 500);

/** The draft is all there is of the summary until the company has it. Then it is listed, and nobody is to send it again. */
async function forgetOnceSubmitted(html: string): Promise<void> {
  while (await inThisWorkspace(isCheckOutUntold())) await inThisWorkspace(sleep(LOOK_AGAIN_MS));
  invalidateReports();
  if ((await inThisWorkspace(attendanceApi.getTodaySummary())) === html) forgetSummaryDraft(html);
}

/** Nobody is kept at work by a lost connection. Without an engine that tells the server later, nothing is done. */
function checkOutWithoutServer(summary: DaySummary): boolean {
  const atEngine = checkOutAtEngine(summary);
  if (!atEngine) return false;
  showDay({ ...(knownDay() as AttendanceSummary), is_checkedout: true, current_status: 'Not Checked In' });
  const wantedSignOut = takeLogoutAfterCheckout();
  toast.info(
    'Checked out without a connection',
    wantedSignOut
      ? 'Sign out once there is one: the company has to be told first.'
      : 'The company is told as soon as there is one.',
  );
  atEngine.catch((error: Error) => {
    toast.error('Check-out failed', error.message);
    void refreshDay(true).catch(() => {});
  });
  atEngine.then(() => forgetOnceSubmitted(summary.html)).catch(() => {});
  return true;
}

/** The last one that left this window. Its answer may have been lost. */
let sentSummary: string | undefined;

/** Nothing is replaced unseen that was submitted on another device, or could not be loaded before: the popup shows it first. */
async function lookForOther(html: string): Promise<void> {
  const { todaySummary, showCheckoutPopup } = attendance.getState();
  if (!showCheckoutPopup) return;
  const look = attendanceApi.getTodaySummary().catch(() => undefined);
  const found = await inThisWorkspace(Promise.race([look, sleep(LOOK_LIMIT_MS)]));
  if (!found || [todaySummary, html, sentSummary].includes(found)) return;
  attendance.setState({ todaySummary: found, isSummaryUnknown: false });
  throw new Error('Another summary was submitted meanwhile. It shows now, and yours is kept as a draft.');
}

async function saveAndCheckOut(shiftId: number, html: string): Promise<void> {
  try {
    await lookForOther(html);
    sentSummary = html;
    await inThisWorkspace(attendanceApi.writeSummary(shiftId, html));
    // The day itself may not change any more: it has ended on another device, or the check-out is refused.
    invalidateReports();
    await showDayAfter(attendanceApi.checkOut(), 'Not Checked In');
  } catch (failure) {
    if (!isUnanswered(failure) || !checkOutWithoutServer({ shiftId, html })) throw failure;
  }
  closeCheckoutPopup();
}

/** Saves the daily summary, then checks out. The employee stays checked in if the server refuses one of them. */
export async function submitSummary(profile: EmployeeProfile | null, html: string): Promise<void> {
  const shiftId = profile?.shifts?.[0]?.pivot?.shift_id;
  if (!shiftId) throw new Error('Shift ID not found in profile');
  await during('summaryLoading', saveAndCheckOut(shiftId, html));
}

export const closeCheckoutPopup = (): void => attendance.setState({ showCheckoutPopup: false });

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
