/**
 * The summary that an employee has written in the check-out popup and not submitted yet. It outlives the popup, the page
 * and a restart; signing out takes it along.
 */
import { SUMMARY_DRAFT_KEY } from '../../core/storage/keys';
import { local } from '../../core/storage/local';
import { CalendarDay } from '../../core/time';
import type { AttendanceSummary } from './records';

interface SummaryDraft {
  /** Whose summary of which day. */
  of: string;
  html: string;
}

/** Names an employee's day at work, which may go on after midnight. */
export function workDayOf(employeeId: number | undefined, summary: AttendanceSummary | undefined): string {
  const began = CalendarDay.parse(summary?.check_in?.slice(0, 'YYYY-MM-DD'.length));
  return `${employeeId} ${began ?? CalendarDay.today()}`;
}

export function readSummaryDraft(of: string): string | null {
  const draft = local.getJson<SummaryDraft>(SUMMARY_DRAFT_KEY);
  return draft?.of === of ? draft.html : null;
}

export function keepSummaryDraft(of: string, html: string): void {
  if (html) local.setJson(SUMMARY_DRAFT_KEY, { of, html } satisfies SummaryDraft);
  else forgetSummaryDraft();
}

export const forgetSummaryDraft = (): void => local.remove(SUMMARY_DRAFT_KEY);
