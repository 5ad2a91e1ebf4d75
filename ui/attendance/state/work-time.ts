/** The server tells today's work time in minutes and seldom; between its answers the page counts the seconds itself. */
import type { AttendanceStatus, AttendanceSummary } from './records';

/** From where the count goes on. Other views may read it; only the counter writes it. */
export interface WorkTimeAnchor {
  baseSeconds: number;
  /** Milliseconds of `steadyNow`. */
  anchorMs: number;
  status: Exclude<AttendanceStatus, 'Not Checked In'>;
  /** The summary's `active_time`, a vertical bar and the status. */
  activeTimeKey: string;
}

const ANCHOR_KEY = 'timer_anchor';

/** How far the server may be ahead, and behind, before it is believed over the count. */
const MOST_BEHIND_SECONDS = 60;
const MOST_AHEAD_SECONDS = 120;

/** Seconds of a duration such as "7h 32m"; 0 for an empty one and "-". */
export function parseActiveTime(text: string): number {
  const part = (unit: string) => Number(text.match(new RegExp(`(\\d+)${unit}`))?.[1] ?? 0);
  return part('h') * 3600 + part('m') * 60 + part('s');
}

const secondsSince = (at: number, now: number) => Math.max(0, Math.floor((now - at) / 1000));

/** Hours and minutes as the server writes them: "7h 32m". */
export function formatDuration(seconds: number): string {
  const minutes = Math.floor(seconds / 60);
  return `${Math.floor(minutes / 60)}h ${minutes % 60}m`;
}

/** A sum of the server, "16h 19m" or "154 H 34 Min", with so many minutes more. Any other text stays as it is. */
export function plusMinutes(sum: string, minutes: number): string {
  const [, hours, h, rest, m] = /^(\d+)(\s*h\s*)(\d+)(\s*m.*)$/i.exec(sum) ?? [];
  if (hours === undefined) return sum;
  const total = Number(hours) * 60 + Number(rest) + minutes;
  return `${Math.floor(total / 60)}${h}${total % 60}${m}`;
}

/** The whole minutes of a duration of the server; 0 for none. */
export const minutesOf = (text = ''): number => Math.floor(parseActiveTime(text) / 60);

/** The work time that an anchor stands for at a moment. */
export function heldSeconds(anchor: WorkTimeAnchor | null, now: number): number {
  if (!anchor) return 0;
  const { baseSeconds, anchorMs, status } = anchor;
  return status === 'Working' ? Math.max(0, baseSeconds + Math.floor((now - anchorMs) / 1000)) : baseSeconds;
}

/** A summary with the day's work as the count has it by now. */
export function countedOn(summary: AttendanceSummary, seconds: number): AttendanceSummary {
  const { active_time, weekly_working_time: week } = summary;
  return {
    ...summary,
    active_time: formatDuration(seconds),
    weekly_working_time: week && plusMinutes(week, Math.floor(seconds / 60) - minutesOf(active_time)),
  };
}

/** The anchor after a new summary: the same one as long as count and server agree. */
export function anchorAfter(
  anchor: WorkTimeAnchor | null,
  { current_status: status, active_time = '', received_at }: AttendanceSummary,
  now: number,
): WorkTimeAnchor | null {
  if (status === 'Not Checked In') return null;
  const told = parseActiveTime(active_time);
  const hasFigure = /\d/.test(active_time);
  const held = heldSeconds(anchor, now);
  const at = (baseSeconds: number): WorkTimeAnchor => ({
    baseSeconds,
    anchorMs: now,
    status,
    activeTimeKey: `${active_time}|${status}`,
  });

  if (anchor?.status === status) {
    const expected = status === 'Working' ? told + secondsSince(received_at ?? now, now) : told;
    if (told > held + MOST_BEHIND_SECONDS) return at(told);
    if (hasFigure && held - expected > MOST_AHEAD_SECONDS) return at(expected);
    return anchor;
  }
  const isAhead = held >= told && held - told < MOST_BEHIND_SECONDS;
  const goesOn = anchor !== null && (isAhead || (!hasFigure && held > 0));
  return at(goesOn ? held : told);
}

/** Hours, minutes and seconds: "01:02:05". */
export function formatWorkTime(seconds: number): string {
  const parts = [Math.floor(seconds / 3600), Math.floor((seconds % 3600) / 60), seconds % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}

/** The count of this window, unless it is of another day. */
export function readAnchor(now: number): WorkTimeAnchor | null {
  try {
    const anchor: WorkTimeAnchor | null = JSON.parse(sessionStorage.getItem(ANCHOR_KEY) ?? 'null');
    const isOfToday =
      anchor?.anchorMs && new Date(anchor.anchorMs).toDateString() === new Date(now).toDateString();
    return isOfToday ? anchor : null;
  } catch {
    return null;
  }
}

export function keepAnchor(anchor: WorkTimeAnchor | null): void {
  try {
    if (anchor) sessionStorage.setItem(ANCHOR_KEY, JSON.stringify(anchor));
    else sessionStorage.removeItem(ANCHOR_KEY);
  } catch {
    // The page counts on from its own copy.
  }
}
