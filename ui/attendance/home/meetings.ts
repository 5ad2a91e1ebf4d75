import type { CalendarEvent } from '../../calendar';
import { CalendarDay, formatTimeOfDay } from '../../core/time';

const MINUTE = 60_000;
const DAY = 86_400_000;

/** It began on the evening before, and has not ended with that day. What takes several days leads on its first one. */
const isNight = (start: number, end: number, day: CalendarDay): boolean =>
  end - start < DAY && CalendarDay.at(start) < day && CalendarDay.at(end - 1) === day;

/** The meetings and events that take place on the day at a certain time, from the earliest on. */
export function meetingsOfDay(events: CalendarEvent[], day: CalendarDay): CalendarEvent[] {
  return events
    .filter(({ kind, isAllDay, start }) => kind !== 'other' && !isAllDay && start)
    .filter(({ start, end }) => CalendarDay.at(start) === day || isNight(start, end, day))
    .toSorted((a, b) => a.start - b.start);
}

export interface MeetingsAt {
  /** Those that lead: all that run, else the next one, else the last that ended. */
  featured: CalendarEvent[];
  stage: 'ahead' | 'running' | 'over';
  /** Others that are still to come. */
  later: CalendarEvent[];
}

const LATER = 2;

/** It is time to join: the meeting runs, or begins soon. */
export const isNear = ({ featured: [first], stage }: MeetingsAt, now: number): boolean =>
  stage === 'running' || (first !== undefined && first.start - now <= 10 * MINUTE);

export function meetingsAt(events: CalendarEvent[], now: number): MeetingsAt {
  const running = events.filter(({ start, end }) => start <= now && now < end);
  const coming = events.filter(({ start }) => start > now);
  if (running.length > 0) return { featured: running, stage: 'running', later: coming.slice(0, LATER) };
  const [next, ...others] = coming;
  if (next) return { featured: [next], stage: 'ahead', later: others.slice(0, LATER) };
  return { featured: events.slice(-1), stage: 'over', later: [] };
}

export function meetingsTitle({ featured: [first], stage }: MeetingsAt, now: number): string {
  if (!first) return 'Meetings';
  if (stage === 'over') return 'Summarize your last meeting';
  if (stage === 'running') return 'Happening now';
  const minutes = Math.round((first.start - now) / MINUTE);
  return `Next meeting · ${minutes < 60 ? `in ${Math.max(minutes, 1)} min` : formatTimeOfDay(first.start)}`;
}

export const startTime = (event: CalendarEvent): string => formatTimeOfDay(event.start);
export const endTime = (event: CalendarEvent): string => formatTimeOfDay(event.end);

/** What the assistant is asked about a meeting that is over. */
export function summaryPrompt(event: CalendarEvent): string {
  const notes = event.description ? `Agenda/notes: ${event.description}` : '';
  const time = `${startTime(event)}–${endTime(event)}`;
  return `Summarize my meeting "${event.title}" (${time} today). ${notes} List decisions and my action items.`;
}
