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
import type { ToolExecutor, ToolExecutors } from '../executor';
import { requireAuthToken } from '../request';

const NO_SHIFT = "No shift is set on the user's profile, so a daily summary can't be saved.";

const profile = (): EmployeeProfile | null => local.getJson<EmployeeProfile>(SESSION.profileData) ?? null;

function shiftId(): number {
  const id = Number(profile()?.shifts?.[0]?.pivot?.shift_id);
  if (!id) throw new Error(NO_SHIFT);
  return id;
}

/** The model writes plain text with a little Markdown; the summary is kept as HTML. */
const asHtml = (summary: unknown): string => markdownToSummaryHtml(String(summary ?? '').trim());

async function change(action: () => Promise<void>): Promise<void> {
  requireAuthToken();
  await action();
}

const endTheBreak: ToolExecutor = async () => {
  await change(endBreak);
  return { text: 'Break ended — back to work.', summary: 'Back from break' };
};

export const attendanceActionTools = {
  async check_in() {
    await change(checkIn);
    return { text: 'Checked in.', summary: 'Checked in' };
  },

  async start_break(input, workspace) {
    await change(startBreak);
    return {
      text: 'Break started.',
      summary: 'On break',
      undo: { label: 'End break', run: async () => (await endTheBreak(input, workspace)).text },
    };
  },

  end_break: endTheBreak,

  async save_daily_summary({ summary }) {
    const shift = shiftId();
    await change(() => attendanceApi.writeSummary(shift, asHtml(summary)));
    fire('attendance:force-refresh');
    return { text: "Saved today's daily summary.", summary: 'Summary saved' };
  },

  async check_out({ summary }) {
    shiftId();
    await change(() => submitSummary(profile(), asHtml(summary)));
    return {
      text: 'Saved the daily summary and checked out. Have a good evening.',
      summary: 'Checked out',
    };
  },
} satisfies ToolExecutors;
