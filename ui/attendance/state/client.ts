import type { Logger } from '../../core/logger';
import { networkManager } from '../../core/network';
import {
  extractServerMessage,
  type PlainAnswer,
  type PlainRequestOptions,
  reportApiError,
  requestAnswer,
} from '../../core/request';
import {
  type ActionAnswer,
  type AnnouncementPage,
  type AttendanceOverviewStats,
  type AttendanceSummary,
  type DataAnswer,
  deriveAttendanceStatus,
  type ProductivityStatus,
  type TopPerformerReport,
} from './records';
import { forgetSummaryDraft } from './summary-draft';

interface AskOptions extends PlainRequestOptions {
  /** The error for an HTTP failure. Without it the body alone decides, whatever the status. */
  refuse?(answer: PlainAnswer): Error;
  /** Shown to the employee when the request fails; without it the caller says what happened. */
  notice?: string;
  /** Written to the log where the answer cannot be read. */
  unreadable?: string;
  /** Takes every failure; without it the caller writes the log. */
  log?: Logger;
}

function assertOnlineForAttendance(log?: Logger): void {
  if (networkManager.isOnline) return;
  const blocked = 'No internet connection - API call blocked';
  if (log) log.error(blocked);
  else console.error(`[Attendance] ${blocked}`);
  throw new Error('No internet connection. Please check your network and try again.');
}

/** One question to the employee API: without a retry, and without an end of the session on 401. */
export async function ask<Body>(
  token: string,
  path: string,
  { refuse, notice, unreadable, log, ...options }: AskOptions = {},
): Promise<Body> {
  assertOnlineForAttendance(log);
  try {
    const answer = await requestAnswer(`/employee${path}`, { token, ...options });
    if (refuse && (answer.status < 200 || answer.status > 299)) throw refuse(answer);
    if (!answer.data) {
      if (unreadable) console.error(unreadable, answer.status);
      throw new Error('Invalid response from server');
    }
    return answer.data as Body;
  } catch (error) {
    log?.error('API Failed:', error);
    if (notice) reportApiError(error, notice);
    throw error;
  }
}

/** The server's own words, else `otherwise` with the status. */
const inItsWords =
  (otherwise: string) =>
  ({ status, data }: PlainAnswer) =>
    new Error(extractServerMessage(data) ?? `${otherwise} (${status})`);

/** For the loads whose failures are known by their status. */
const byStatus = (tag: string, what: string): AskOptions => ({
  refuse({ status, statusText }) {
    const title = what.replace(/\b[a-z]/g, (letter) => letter.toUpperCase());
    console.error(`[${tag}] ${title} API error: ${status} ${statusText}`);
    return new Error(`Failed to get ${what}: ${status} ${statusText}`);
  },
  unreadable: `[${tag}] Failed to parse ${what} response:`,
  notice: `Failed to load ${what}`,
});

/** One of the four attendance actions; the caller tells the employee of a failure. */
async function act(token: string, path: string, name: string, otherwise: string): Promise<ActionAnswer> {
  try {
    return await ask<ActionAnswer>(token, path, {
      method: 'POST',
      refuse(answer) {
        console.error(`[ATTENDANCE] ${name} failed with status:`, answer.status);
        return inItsWords(otherwise)(answer);
      },
    });
  } catch (error) {
    console.error(`[ATTENDANCE] ${name} error:`, (error as Error).message);
    throw error;
  }
}

/** The employee API's attendance, reports and announcements. Every operation fails with an error whose text can be shown. */
export const attendanceApi = {
  /** `isQuiet` where the employee did not ask for it, or is told of the failure anyway. */
  async getCurrentSummary(token: string, isQuiet = false): Promise<DataAnswer<AttendanceSummary | null>> {
    const answer = await ask<DataAnswer<AttendanceSummary | null>>(token, '/current-summary', {
      ...byStatus('ATTENDANCE', 'current summary'),
      notice: isQuiet ? undefined : 'Failed to load attendance summary',
    });
    console.log('[ATTENDANCE] GET /employee/current-summary →', answer);
    return answer.data ? { ...answer, data: deriveAttendanceStatus(answer.data) } : answer;
  },

  async checkIn(token: string): Promise<ActionAnswer> {
    const answer = await act(token, '/check-in', 'Check-in', 'Check-in failed');
    console.log('[ATTENDANCE] POST /employee/check-in →', answer);
    return answer;
  },

  startBreak: (token: string) => act(token, '/break/start', 'Start break', 'Failed to start break'),
  endBreak: (token: string) => act(token, '/break/end', 'End break', 'Failed to end break'),
  checkOut: (token: string) => act(token, '/check-out', 'Check-out', 'Check-out failed'),

  getTodaySummary: (token: string) =>
    ask<DataAnswer<{ summary_text?: string | null } | null>>(token, '/get-today-summary', {
      refuse: inItsWords('Failed to get today summary'),
      notice: 'Failed to load today summary',
    }),

  async writeSummary(token: string, shiftId: number, html: string): Promise<ActionAnswer> {
    const body = new FormData();
    body.append('shift_id', String(shiftId));
    body.append('summary_text', html);
    const answer = await ask<ActionAnswer>(token, '/write-summary', {
      method: 'POST',
      body,
      refuse: inItsWords('Failed to write summary'),
      notice: 'Failed to save summary',
    });
    // Whoever submitted it, the employee or the assistant: what was written before is out of date.
    if (answer.success !== false) forgetSummaryDraft();
    return answer;
  },

  getAttendanceOverview: (token: string) =>
    ask<DataAnswer<AttendanceOverviewStats>>(
      token,
      '/attendance-overview',
      byStatus('ATTENDANCE', 'attendance overview'),
    ),

  getWeeklyPerformance: (token: string) =>
    ask<DataAnswer<unknown>>(token, '/weekly-performance', {
      refuse: inItsWords('Failed to get weekly performance'),
      notice: 'Failed to load weekly performance',
    }),

  getPerformanceSummaryReport: (token: string, month?: number | string) =>
    ask<ActionAnswer>(token, '/performance-summary-report', {
      query: { month: month || undefined },
      notice: 'Failed to load performance summary',
    }),

  getYearlySummary: (token: string, month?: number | string, year?: number | string) =>
    ask<object>(token, '/get-yearly-summary', {
      query: { month: month || undefined, year: year || undefined },
      notice: 'Failed to load yearly summary',
    }),

  getProductivityStatus: (token: string) =>
    ask<DataAnswer<ProductivityStatus>>(
      token,
      '/productivity-status',
      byStatus('PRODUCTIVITY', 'productivity status'),
    ),

  getWeeklyReport: (token: string) =>
    ask<{ status: unknown }>(token, '/get-weekly-report', { notice: 'Failed to load weekly report' }),

  getTopPerformers: (token: string) =>
    ask<TopPerformerReport>(token, '/top-performers', { notice: 'Failed to load top performer' }),

  getAnnouncements: (token: string, page = 1, perPage = 15) =>
    ask<AnnouncementPage>(token, '/announcements', {
      query: { page, per_page: perPage },
      notice: 'Failed to load announcements',
    }),
};
