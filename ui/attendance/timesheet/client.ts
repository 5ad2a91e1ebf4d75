import { appConfig } from '../../core/config';
import { request } from '../../core/request';
import type { TimesheetMonth } from './month';

export interface DailySummaryEntry {
  id: number;
  /** HTML. */
  summary_text: string;
  /** HTML. */
  admin_remarks?: string;
  /** UTC where it carries no zone. */
  submitted_at: string;
  /** The date as it is shown. */
  submitted_at_formatted: string;
  /** A wall-clock time of the shift's zone, with or without its date. */
  submitted_at_time?: string;
}

const { timeout } = appConfig.api;

/** `month` counts from 1. */
export const fetchTimesheetMonth = (month: number, year: number): Promise<TimesheetMonth> =>
  request('/employee/get-yearly-summary', {
    query: { month, year },
    timeout,
    refusal: 'Failed to fetch timesheet data',
    notice: 'Failed to load timesheet data',
  });

export async function fetchSummaries(): Promise<DailySummaryEntry[]> {
  const refusal = 'Failed to fetch summaries';
  const options = { timeout, refusal };
  const { data } = await request<{ data?: DailySummaryEntry[] }>('/employee/get-summaries', options);
  if (!data) throw new Error(refusal);
  return data;
}
