/** Times of tasks. They are written in the zone of the shift, chosen in the display zone, and lists read them off its clocks. */
import { convertWallTime, parseServerTimestamp, parseZonedWallTime, wallTimeAt } from '../../core/time';
import type { Task } from './records';
import { toUiStatus } from './status';

export { quarterHourTimes, timeLabelTo24h, toTimeLabel } from '../../core/time';

/** A chosen time, "2026-03-12T17:00", as a wall time of the shift. */
export function toApiLocalDateTime(picked: string | undefined, shiftZone?: string): string | undefined {
  if (!picked) return undefined;
  const [date = '', clock = '00:00'] = picked.split('T');
  const [year = 0, month = 1, day = 1] = date.split('-').map(Number);
  return convertWallTime(new Date(year, month - 1, day), clock, shiftZone, undefined, true);
}

/** The way back: a stored time as a date input of the display zone writes it. Without its own offset it is of the shift. */
export function toZonedInputValue(stored: string | undefined, shiftZone?: string): string {
  const at = parseZonedWallTime(stored, shiftZone);
  return at ? wallTimeAt(at).slice(0, 'YYYY-MM-DD HH:MM'.length).replace(' ', 'T') : '';
}

/** What the clocks of the display zone show at a stored time, which is of `zone`. A date without a time stays that day. */
export const onShownClocks = (stored: string | undefined, zone: string | undefined): string | undefined =>
  stored?.includes(':') ? toZonedInputValue(stored, zone) : stored;

/** The beginning of today in the display zone, as the dates of lists are compared with it. */
export const shownToday = (now = Date.now()): number =>
  new Date(`${wallTimeAt(now).slice(0, 'YYYY-MM-DD'.length)}T00:00`).getTime();

/** The same time as the API writes it: "2026-03-12 17:00:00". */
export function toApiDateTime(value: string): string {
  const text = value.trim().replace('T', ' ');
  return /^\d{4}-\d\d-\d\d \d\d:\d\d$/.test(text) ? `${text}:00` : text;
}

// A list has many dates, and to make a format takes longer than to use it.
const thisYear = new Intl.DateTimeFormat(undefined, { month: 'short', day: 'numeric' });
const otherYear = new Intl.DateTimeFormat(undefined, { month: 'short', day: 'numeric', year: 'numeric' });

function shortDate(at: Date, now: number): string {
  const isThisYear = at.getFullYear() === new Date(now).getFullYear();
  return (isThisYear ? thisYear : otherYear).format(at);
}

function readLocal(value: string | undefined): Date | undefined {
  // A date alone would be read as one of UTC, which is the day before on clocks west of it.
  const at = new Date(value?.replace(/^\S{10}$/, '$& 00:00').replace(' ', 'T') ?? '');
  return Number.isNaN(at.getTime()) ? undefined : at;
}

export function shortTaskDate(value: string | undefined, now = shownToday()): string | undefined {
  const at = readLocal(value);
  return at && shortDate(at, now);
}

/** Calendar days from today: 0 today, 1 tomorrow, below 0 when past. */
export function daysUntilDue(value: string | undefined, now = Date.now()): number | undefined {
  const due = readLocal(value);
  if (!due) return undefined;
  const today = new Date(now);
  // In UTC every day has 24 hours.
  const dayOf = (at: Date) => Date.UTC(at.getFullYear(), at.getMonth(), at.getDate()) / 86_400_000;
  return dayOf(due) - dayOf(today);
}

export type DueState = 'overdue' | 'today' | 'tomorrow' | 'later';

/** How near the end of a task is. The server may know that a task is late without an end that can be read. */
export function dueStateOf(task: Task, now = Date.now()): DueState {
  const status = toUiStatus(task);
  const isClosed = status === 'done' || status === 'canceled';
  const days = daysUntilDue(task.end_time, now);
  if (status !== 'done' && (task.isExpired || task.is_overdue)) return 'overdue';
  if (isClosed || days === undefined || days > 1) return 'later';
  if (days < 0) return 'overdue';
  return days === 0 ? 'today' : 'tomorrow';
}

/** "5min ago", and after a week the date. */
export function relativeTimeAgo(at: number, now = Date.now()): string {
  const seconds = Math.max(0, Math.round((now - at) / 1000));
  if (seconds < 45) return 'just now';
  const minutes = Math.round(seconds / 60);
  if (minutes < 60) return `${minutes}min ago`;
  const hours = Math.round(minutes / 60);
  if (hours < 24) return `${hours}h ago`;
  const days = Math.round(hours / 24);
  return days < 7 ? `${days}d ago` : (shortTaskDate(wallTimeAt(at), shownToday(now)) ?? '');
}

/** Whole days until a deleted task is removed for good. */
export function trashDaysLeft(purgeAfter: string | undefined, now = Date.now()): number {
  const left = Date.parse(parseServerTimestamp(purgeAfter) ?? '') - now;
  return left > 0 ? Math.ceil(left / 86_400_000) : 0;
}
