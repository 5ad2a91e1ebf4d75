import { appConfig } from '../../core/config';
import { listIn, recordIn, request, UnexpectedForm } from '../../core/request';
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

/** By year; a server without any may say so by an empty list. */
export function readMonths(body: unknown): TimesheetMonth {
  if (Array.isArray(body) && body.length === 0) return {};
  const { success: _, status: __, message: ___, ...years } = recordIn(body);
  if (Object.keys(years).some((year) => !/^\d{4}$/.test(year))) throw new UnexpectedForm(body);
  return years as TimesheetMonth;
}

/** `month` counts from 1. */
export const fetchTimesheetMonth = (month: number, year: number): Promise<TimesheetMonth> =>
  request('/employee/get-yearly-summary', {
    query: { month, year },
    timeout,
    refusal: 'Failed to fetch timesheet data',
    notice: 'Failed to load timesheet data',
    read: readMonths,
  });

const NO_SUMMARIES = 'Failed to fetch summaries';

function readSummaries(body: unknown): DailySummaryEntry[] {
  if (recordIn(body).data === undefined) throw new Error(NO_SUMMARIES);
  return listIn(body, 'data') as unknown as DailySummaryEntry[];
}

export const fetchSummaries = (): Promise<DailySummaryEntry[]> =>
  request('/employee/get-summaries', { timeout, refusal: NO_SUMMARIES, read: readSummaries });
