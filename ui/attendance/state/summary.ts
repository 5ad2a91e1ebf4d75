import { forgetOnWorkspaceChange, inThisWorkspace } from '../../core/workspace';
import { attendanceCache, updateAttendance } from './cache';
import { attendanceApi } from './client';
import { engineJoins } from './engine';
import { Questions } from './questions';
import type { AttendanceStatus, AttendanceSummary } from './records';

/** The desktop process reads this copy before it lets the main window close. */
const SESSION_COPY = 'attendance_status';

const questions = new Questions();
let underWay: Promise<void> | undefined;

forgetOnWorkspaceChange(() => {
  underWay = undefined;
});

const watchers = new Set<() => void>();

/** What the reports of the day and the month were last told of. */
let told = '';

/** Has `changed` called whenever today's attendance is no longer what it was: reports that count it are out of date. */
export function onAttendanceChange(changed: () => void): () => void {
  watchers.add(changed);
  return () => watchers.delete(changed);
}

/** Lets the next summary count as a change, whatever it says: the day's written summary may have changed. */
export function expectChange(): void {
  told = '';
}

export function showSummary(summary: AttendanceSummary | null): void {
  const { loaded } = attendanceCache;
  updateAttendance({ data: summary && { received_at: Date.now(), ...summary }, loaded: true });
  const { current_status, check_in, break_count } = summary ?? {};
  const news = [current_status, check_in, break_count].join();
  if (loaded && news !== told) for (const changed of watchers) changed();
  told = news;
}

function keepSummary(summary: AttendanceSummary | null): void {
  try {
    sessionStorage.setItem(SESSION_COPY, JSON.stringify(summary));
  } catch (error) {
    console.error(`[ATTENDANCE] ${SESSION_COPY} could not be kept:`, error);
  }
  showSummary(summary);
}

async function askForSummary(token: string, force: boolean, isQuiet: boolean): Promise<void> {
  const isNewest = questions.ask();
  const { success, data } = await inThisWorkspace(attendanceApi.getCurrentSummary(token, isQuiet));
  if (!success) return;
  if (isNewest()) keepSummary(data ?? null);
  const { data: today } = attendanceCache;
  if (!force && today) void engineJoins(token, today.current_status);
}

/**
 * Loads today's attendance. Without `force` a known summary and a load under way are good enough, and the tracking
 * engine joins an employee who is at work already.
 */
export async function loadSummary(token: string, force = false, isQuiet = false): Promise<void> {
  if (!force && attendanceCache.loaded) return;
  if (!force && underWay) return underWay;
  const load = askForSummary(token, force, isQuiet).finally(() => {
    if (underWay === load) underWay = undefined;
  });
  underWay = load;
  return load;
}

/**
 * Loads today's attendance after an action that the server has accepted. Where that fails, the status that the action
 * leads to holds: an employee who has checked out may leave.
 */
export async function loadSummaryAfter(
  current_status: AttendanceStatus,
  load: () => Promise<void>,
): Promise<void> {
  questions.outdate();
  const { data: before } = attendanceCache;
  await inThisWorkspace(load());
  if (attendanceCache.data !== before || before?.current_status === current_status) return;
  const { received_at: _, ...known } = before ?? {};
  keepSummary({
    ...known,
    is_checkedout: current_status === 'Not Checked In',
    is_break: current_status === 'On Break',
    current_status,
    // Nobody knows; the counter goes on from its own.
    active_time: '-',
  });
}

const AUTOMATIC_CHECKOUT = 'rodove_dedu_ruradize_de';
const CHECKOUT_COUNTS_FOR_MS = 60_000;

/** Whether the employee was checked out automatically a moment ago; the mark is then taken away. */
export function takeAutomaticCheckout(): boolean {
  try {
    const at = Number.parseInt(sessionStorage.getItem(AUTOMATIC_CHECKOUT) ?? '', 10);
    if (!at || Date.now() - at >= CHECKOUT_COUNTS_FOR_MS) return false;
    sessionStorage.removeItem(AUTOMATIC_CHECKOUT);
    return true;
  } catch {
    return false;
  }
}

export const forgetSummary = (): void => updateAttendance({ data: null, loaded: false });
