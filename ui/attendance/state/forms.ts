/**
 * What the employee API answers about the day at work, its reports and the announcements, in the one form that the area
 * knows. Each reader takes the body of an answer, and fails with `UnexpectedForm` on one that it does not know.
 */
import { type Fields, isRecord, listIn, recordIn, UnexpectedForm } from '../../core/request';
import {
  type Announcement,
  type AttendanceOverviewStats,
  type AttendanceSummary,
  deriveAttendanceStatus,
  type PerformanceDay,
  type PerformanceReport,
  type ProductivityStatus,
  type TopPerformer,
  type WeeklyReport,
} from './records';

/** The record under `data`, which has these fields or none at all. */
export function dataIn(body: unknown, ...known: string[]): Fields {
  const data = recordIn(recordIn(body).data, body);
  const names = Object.keys(data);
  if (names.length > 0 && known.length > 0 && !known.some((name) => names.includes(name)))
    throw new UnexpectedForm(body);
  return data;
}

/**
 * Today's attendance: undefined before the first check-in, null where the server has nothing to say about the day. Anyone at
 * work is monitored, which is never taken from an answer that does not say so.
 */
export function readSummary(body: unknown): AttendanceSummary | undefined | null {
  const { success, status, data } = recordIn(body);
  if (success === false || status === false) return null;
  if (data === undefined) return undefined;
  const summary = dataIn(body, 'is_checkedout', 'is_break');
  const isEmpty = Object.keys(summary).length === 0;
  return isEmpty ? undefined : deriveAttendanceStatus(summary as unknown as AttendanceSummary);
}

/** The text of today's saved summary as HTML. */
export function readSavedSummary(body: unknown): string | undefined {
  const { success, data } = recordIn(body);
  if (success === false || data === undefined) return undefined;
  return String(dataIn(body, 'summary_text').summary_text ?? '') || undefined;
}

export const readOverview = (body: unknown): AttendanceOverviewStats =>
  dataIn(body, 'present_percentage', 'total_attendance', 'statistics');

/** Anyone who is new has neither days nor averages. */
export function readProductivity(body: unknown): ProductivityStatus {
  const data = dataIn(body, 'chart_data', 'current_week', 'status', 'productivity', 'score');
  const { chart_data, current_week = {}, last_week = {}, score } = data;
  const days = listIn({ chart_data }, 'chart_data') as unknown[];
  const status = data.status ?? data.productivity;
  return { chart_data: days, current_week, last_week, status, score } as ProductivityStatus;
}

/** Of a week in which nobody has worked yet there may be nothing. */
export function readWeeklyReport(body: unknown): Partial<WeeklyReport> {
  const { days, data } = recordIn(body);
  return days || !data ? recordIn(body) : dataIn(body, 'days');
}

export const readPerformance = (body: unknown): PerformanceDay[] =>
  listIn(body, 'data') as unknown as PerformanceDay[];

export const readPerformanceReport = (body: unknown): PerformanceReport => recordIn(body);

/** Nobody may have been the best. */
export function readTopPerformer(body: unknown): { performer?: TopPerformer } {
  const { top_performer } = dataIn(body, 'top_performer');
  if (!top_performer) return {};
  const { id, employee_id, name, profile_image, ...figures } = recordIn(top_performer, body);
  const score = figures.performance_score ?? figures.productivity_percentage;
  return {
    performer: { id: id ?? employee_id, name, profile_image, score: score && Number(score) } as TopPerformer,
  };
}

export const readAnnouncement = (body: unknown): Announcement =>
  recordIn(dataIn(body), body) as unknown as Announcement;

/** A page of them, or all at once. */
export function readAnnouncements(body: unknown): Announcement[] {
  const { data } = recordIn(body);
  const page = isRecord(data) ? data : recordIn(body);
  const list = page.announcements ? { data: page.announcements } : page;
  return listIn(list, 'data') as unknown as Announcement[];
}
