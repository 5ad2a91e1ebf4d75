/**
 * Days and times between the model, the employee and the server. Times without a zone are UTC, but for those of tasks and
 * check-ins, which are on the clocks of the shift. All are shown on those of the display zone.
 */
import { SESSION } from '../../core/storage/keys';
import { local } from '../../core/storage/local';
import {
  CalendarDay,
  convertShiftTime,
  formatInZone,
  getActiveTimezone,
  isKnownZone,
  parseServerTimestamp,
  parseZonedWallTime,
  wallTimeAt,
} from '../../core/time';

export interface Shift {
  start_time?: string;
  end_time?: string;
  time_zone?: string;
  shift_type?: string;
}

const DATE = { weekday: 'short', month: 'short', day: 'numeric' } as const;
const CLOCK = { hour: 'numeric', minute: '2-digit' } as const;
const MINUTE = 60_000;
const DAY_MINUTES = 1440;

const firstProfileShift = (): Shift | undefined =>
  local.getJson<{ shifts?: Shift[] }>(SESSION.profileData)?.shifts?.[0];

export function shiftTimeZone(shift = firstProfileShift()): string | undefined {
  const zone = shift?.time_zone?.trim();
  return zone && isKnownZone(zone) ? zone : undefined;
}

/** Milliseconds; not a number when it cannot be read. */
export const toolTimeMs = (value?: string | null): number => Date.parse(parseServerTimestamp(value) ?? '');

export const formatToolClock = (instant: number | Date): string =>
  formatInZone(instant, getActiveTimezone(), CLOCK);

/** "Fri, Sep 25, 5:00 PM"; a date alone is that date in every zone. */
export function formatToolTime(
  value?: string | null,
  mode: 'utc' | 'shift' = 'utc',
  withTime = true,
): string {
  const text = String(value ?? '').trim();
  const day = CalendarDay.parse(text);
  if (day) return CalendarDay.format(day, DATE);
  const instant =
    mode === 'shift'
      ? (parseZonedWallTime(text, shiftTimeZone())?.getTime() ?? Number.NaN)
      : toolTimeMs(text);
  if (Number.isNaN(instant)) return text;
  return formatInZone(instant, getActiveTimezone(), withTime ? { ...DATE, ...CLOCK } : DATE);
}

/** A clock of the shift as the employee's shows it. */
export function formatShiftClock(value?: string | null): string {
  const zone = shiftTimeZone();
  return zone && value ? convertShiftTime(value, zone) || value : (value ?? '');
}

/** "2026-09-25 17:00" */
export const formatDisplayDateTime = (instant: number | Date = Date.now()): string =>
  wallTimeAt(instant).slice(0, 'YYYY-MM-DD HH:MM'.length);

const WRITTEN = /^(\d{4}-\d{2}-\d{2})(?:[ T](\d{2}:\d{2}))?/;

/** The instant that a date with a time means on the employee's clocks, as ISO text. */
export function parseDisplayDateTime(text: string): string | undefined {
  const [, date, clock] = WRITTEN.exec(text.trim()) ?? [];
  return date && clock ? parseZonedWallTime(`${date} ${clock}`)?.toISOString() : undefined;
}

/** As tasks and meetings go to the server. A day alone begins at nine and ends at six. */
export function toShiftWallTime(text?: string | null, isEnd = false): string | undefined {
  const [, date, clock = isEnd ? '18:00' : '09:00'] = WRITTEN.exec(String(text ?? '').trim()) ?? [];
  const instant = date && parseZonedWallTime(`${date} ${clock}`);
  return instant ? wallTimeAt(instant, shiftTimeZone()) : undefined;
}

function minutesOfDayInZone(zone: string, instant: number | Date): number {
  const [hours = 0, minutes = 0] = wallTimeAt(instant, zone).slice(11).split(':').map(Number);
  return hours * 60 + minutes;
}

export function parseClockMinutes(text?: string | null): number | undefined {
  const match = /(\d{1,2}):(\d{2})(?::\d{2})?\s*([ap])?\.?(?:m\b)?/i.exec(text ?? '');
  if (!match) return undefined;
  const half = match[3]?.toLowerCase();
  const written = Number(match[1]);
  const hour = half === 'p' && written < 12 ? written + 12 : half === 'a' && written === 12 ? 0 : written;
  const minute = Number(match[2]);
  return hour > 23 || minute > 59 ? undefined : hour * 60 + minute;
}

/** "7h 32m", "45m", "7:30" or a number. */
export function parseDurationMinutes(value: unknown): number | undefined {
  if (typeof value === 'number') return Number.isFinite(value) ? value : undefined;
  const text = String(value ?? '')
    .trim()
    .toLowerCase();
  const minutes = String.raw`(\d+)\s*(?:m|mins?|minutes?)`;
  const spoken = new RegExp(String.raw`^(\d+)\s*(?:h|hrs?|hours?)(?:\s*${minutes})?$`).exec(text);
  if (spoken) return Number(spoken[1]) * 60 + Number(spoken[2] ?? 0);
  const short = new RegExp(`^${minutes}$`).exec(text);
  if (short) return Number(short[1]);
  const clock = /^(\d{1,3}):(\d{2})(?::\d{2})?$/.exec(text);
  if (clock) return Number(clock[1]) * 60 + Number(clock[2]);
  return /^\d+$/.test(text) ? Number(text) : undefined;
}

export function formatMinutes(minutes?: number): string {
  if (minutes === undefined || Number.isNaN(minutes)) return '';
  const [hours, rest] = [Math.floor(minutes / 60), Math.round(minutes % 60)];
  return hours > 0 ? `${hours}h ${rest}m` : `${rest}m`;
}

export const formatMinutesOrZero = (minutes?: number): string =>
  formatMinutes(Math.max(0, Math.round(minutes ?? 0) || 0)) || '0m';

export interface ShiftWindow {
  /** Minutes after midnight. */
  start: number;
  length: number;
  overnight: boolean;
  sinceStart: number;
  inShift: boolean;
  /** Of the shift that goes on, else of the next one. */
  startAt: number;
  endAt: number;
  lastEndAt: number;
}

export function computeShiftWindow(shift: Shift | undefined, now = Date.now()): ShiftWindow | undefined {
  const start = parseClockMinutes(shift?.start_time);
  const end = parseClockMinutes(shift?.end_time);
  if (start === undefined || end === undefined) return undefined;
  const overnight = end <= start;
  const length = end - start + (overnight ? DAY_MINUTES : 0);
  const minute = Math.floor(now / MINUTE) * MINUTE;
  const clock = minutesOfDayInZone(shiftTimeZone(shift) ?? getActiveTimezone(), minute);
  const since = (moment: number) => (clock - moment + DAY_MINUTES) % DAY_MINUTES;
  const sinceStart = since(start);
  const inShift = sinceStart < length;
  const ahead = (start - clock + DAY_MINUTES) % DAY_MINUTES;
  const startAt = minute + (inShift ? -sinceStart : ahead) * MINUTE;
  return {
    start,
    length,
    overnight,
    sinceStart,
    inShift,
    startAt,
    endAt: startAt + length * MINUTE,
    lastEndAt: minute - since(end) * MINUTE,
  };
}

export function formatShiftRange(shift: Shift): string {
  const window = computeShiftWindow(shift);
  return window
    ? `${formatToolClock(window.startAt)}–${formatToolClock(window.endAt)}`
    : `${shift.start_time ?? ''}–${shift.end_time ?? ''}`;
}
