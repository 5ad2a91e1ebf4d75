/** Times of tasks. They are written in the zone of the shift, chosen in the display zone, and listed in the computer's own. */
import {
  convertWallTime,
  getActiveTimezone,
  getZonedDateParts,
  parseServerTimestamp,
  parseZonedWallTime,
} from '../../core/time';
import type { Task } from './records';
import { toUiStatus } from './status';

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
  if (!at) return '';
  const { year, month, day, hour, minute } = getZonedDateParts(at, getActiveTimezone());
  const two = (value: number) => String(value).padStart(2, '0');
  return `${String(year).padStart(4, '0')}-${two(month)}-${two(day)}T${two(hour)}:${two(minute)}`;
}

/** The same time as the API writes it: "2026-03-12 17:00:00". */
export function toApiDateTime(value: string): string {
  const text = value.trim().replace('T', ' ');
  return /^\d{4}-\d\d-\d\d \d\d:\d\d$/.test(text) ? `${text}:00` : text;
}

/** "7:15pm" of "19:15". */
export function toTimeLabel(clock: string): string {
  if (!clock) return '';
  const [hour = '0', minute = '00'] = clock.split(':');
  return `${Number(hour) % 12 || 12}:${minute}${Number(hour) < 12 ? 'am' : 'pm'}`;
}

export function timeLabelTo24h(label: string): string {
  const [, hour, minute, half] = /^(\d{1,2}):(\d\d)(am|pm)$/i.exec(label) ?? [];
  if (!half) return '00:00';
  const hours = (Number(hour) % 12) + (half.toLowerCase() === 'pm' ? 12 : 0);
  return `${String(hours).padStart(2, '0')}:${minute}`;
}

/** The quarters of a day, from "12:00am". */
export const quarterHourTimes = Array.from({ length: 96 }, (_, quarter) =>
  toTimeLabel(`${Math.floor(quarter / 4)}:${String((quarter % 4) * 15).padStart(2, '0')}`),
);

function shortDate(at: Date, now: number): string {
  const isThisYear = at.getFullYear() === new Date(now).getFullYear();
  return at.toLocaleDateString(undefined, {
    month: 'short',
    day: 'numeric',
    ...(!isThisYear && { year: 'numeric' }),
  });
}

function readLocal(value: string | undefined): Date | undefined {
  const at = new Date(value?.replace(' ', 'T') ?? '');
  return Number.isNaN(at.getTime()) ? undefined : at;
}

export function shortTaskDate(value: string | undefined, now = Date.now()): string | undefined {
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
  return days < 7 ? `${days}d ago` : shortDate(new Date(at), now);
}

/** Whole days until a deleted task is removed for good. */
export function trashDaysLeft(purgeAfter: string | undefined, now = Date.now()): number {
  const left = Date.parse(parseServerTimestamp(purgeAfter) ?? '') - now;
  return left > 0 ? Math.ceil(left / 86_400_000) : 0;
}
