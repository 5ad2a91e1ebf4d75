import { appConfig } from '../../core/config';
import { createLogger } from '../../core/logger';
import { extractServerMessage, type PlainAnswer } from '../../core/request';
import { ask } from '../state/client';
import type { DataAnswer } from '../state/records';
import type { TimesheetMonth } from './month';

export interface DailySummaryEntry {
  id: number;
  /** HTML. */
  summary_text: string;
  /** HTML. */
  admin_remarks?: string | null;
  /** UTC where it carries no zone. */
  submitted_at: string;
  /** The date as it is shown. */
  submitted_at_formatted: string;
  /** A wall-clock time of the shift's zone, with or without its date. */
  submitted_at_time?: string | null;
}

const { timeout } = appConfig.api;
const timesheetLog = createLogger({ prefix: 'TIMESHEET' });
const summaryLog = createLogger({ prefix: 'SUMMARY' });

const inItsWords =
  (otherwise: string) =>
  ({ data, statusText }: PlainAnswer) =>
    new Error(extractServerMessage(data) ?? `${otherwise}: ${statusText}`);

function held(token: string | null): string {
  if (token) return token;
  throw new Error('No authentication token found');
}

/** `month` counts from 1. */
export const fetchTimesheetMonth = async (month: number, year: number, token: string | null) =>
  ask<TimesheetMonth>(held(token), '/get-yearly-summary', {
    query: { month, year },
    timeout,
    refuse: inItsWords('Failed to fetch timesheet data'),
    notice: 'Failed to load timesheet data',
    log: timesheetLog,
  });

/** Nothing where the server did not accept the question. */
export async function fetchSummaries(token: string | null): Promise<DailySummaryEntry[] | undefined> {
  const { success, data, message } = await ask<DataAnswer<DailySummaryEntry[] | undefined>>(
    held(token),
    '/get-summaries',
    { timeout, refuse: inItsWords('Failed to fetch summaries'), log: summaryLog },
  );
  if (data) return success ? data : undefined;
  const failure = new Error(message || 'Failed to fetch summaries');
  summaryLog.error('API Failed:', failure);
  throw failure;
}
