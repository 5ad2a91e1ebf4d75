import { convertShiftTime, normalizeServerTimestamp } from '../../core/time';
import type { DailySummaryEntry } from '../timesheet/client';

/** The summaries of each date, dates and summaries in the order in which they came. */
export function byDate(summaries: DailySummaryEntry[]): [date: string, entries: DailySummaryEntry[]][] {
  const dates = new Map<string, DailySummaryEntry[]>();
  for (const entry of summaries) {
    const date = entry.submitted_at_formatted;
    dates.set(date, [...(dates.get(date) ?? []), entry]);
  }
  return [...dates];
}

/** When a summary was submitted, in the display zone. */
export function timeOfEntry(entry: DailySummaryEntry, shiftZone: string | undefined): string {
  const text = entry.submitted_at_time ?? '';
  const at = new Date(normalizeServerTimestamp(entry.submitted_at));
  const isKnown = !Number.isNaN(at.getTime());
  const date = { year: at.getUTCFullYear(), month: at.getUTCMonth(), day: at.getUTCDate() };
  try {
    return convertShiftTime(text, shiftZone, isKnown ? date : undefined);
  } catch {
    return text;
  }
}
