/** The employee's working day, changed the way in which the work-time controls change it. */
import {
  attendanceApi,
  checkIn,
  endBreak,
  markdownToSummaryHtml,
  startBreak,
  submitSummary,
} from '../../../attendance';
import { fire } from '../../../core/events';
import type { EmployeeProfile } from '../../../core/session';
import { SESSION } from '../../../core/storage/keys';
import { local } from '../../../core/storage/local';
import type { ToolInput } from '../../core/types';
import { loadSavedSummary } from '../attendance-status';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { requireAuthToken } from '../request';

const NO_SHIFT = "No shift is set on the user's profile, so a daily summary can't be saved.";

/**
 * Read from storage at each call, so a profile stored later is seen without a reload.
 */
const profile = (): EmployeeProfile | null => local.getJson<EmployeeProfile>(SESSION.profileData) ?? null;

/**
 * Takes the first shift of the profile. A missing profile, an empty list or a null id ends as NaN
 * or 0, and both are refused.
 */
function shiftId(): number {
  const id = Number(profile()?.shifts?.[0]?.pivot?.shift_id);
  if (!id) throw new Error(NO_SHIFT);
  return id;
}

/** The model writes plain text with a little Markdown; the summary is kept as HTML. */
const asHtml = (summary: unknown): string => markdownToSummaryHtml(String(summary ?? '').trim());

/**
 * The action comes as a function so that it starts only after the token check; a promise would
 * already be running.
 */
async function change(action: () => Promise<void>): Promise<void> {
  requireAuthToken();
  await action();
}

/** The summary is replaced as a whole: what the employee has saved since the card was made would go unseen. */
async function replaceSummary({ summary, summary_before = '' }: ToolInput): Promise<string> {
  // An absent `summary_before` counts as an empty text, so a first summary passes only while none
  // is saved.
  if ((await loadSavedSummary()) !== summary_before)
    throw new Error(
      'Nothing was changed: the user has saved another daily summary since they saw the card. Offer the action again.',
    );
  return asHtml(summary);
}

/**
 * Stands apart from the table below because the undo of `start_break` runs it too.
 */
const endTheBreak: ToolExecutor = async () => {
  await change(endBreak);
  return { text: 'Break ended — back to work.', summary: 'Back from break' };
};

export const attendanceActionTools = {
  async check_in() {
    await change(checkIn);
    return { text: 'Checked in.', summary: 'Checked in' };
  },

  // The undo goes through the whole tool, token check included, and answers with that tool's text.
  async start_break(input, workspace) {
    await change(startBreak);
    return {
      text: 'Break started.',
      summary: 'On break',
      undo: { label: 'End break', run: async () => (await endTheBreak(input, workspace)).text },
    };
  },

  end_break: endTheBreak,

  async save_daily_summary(input) {
    // Asked for first: without a shift the call ends before the saved summary is read or anything
    // is written.
    const shift = shiftId();
    const html = await replaceSummary(input);
    await change(() => attendanceApi.writeSummary(shift, html));
    // Reached only when the write went through.
    fire('attendance:force-refresh');
    return { text: "Saved today's daily summary.", summary: 'Summary saved' };
  },

  async check_out(input) {
    // Called only for its error; `submitSummary` gets the profile itself.
    shiftId();
    const html = await replaceSummary(input);
    await change(() => submitSummary(profile(), html));
    return {
      text: 'Saved the daily summary and checked out. Have a good evening.',
      summary: 'Checked out',
    };
  },
} satisfies ToolExecutors;
