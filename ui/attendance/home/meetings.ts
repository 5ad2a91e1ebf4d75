import type { CalendarEvent } from '../../calendar';
import { CalendarDay, formatTimeOfDay } from '../../core/time';

const MINUTE = 60_000;

/** The day's meetings and events with a time, from the earliest on. */
export function meetingsOfDay(events: CalendarEvent[], day: CalendarDay): CalendarEvent[] {
  return events
    .filter(({ kind, isAllDay, start }) => kind !== 'other' && !isAllDay && start)
    .filter(({ start }) => CalendarDay.at(start) === day)
    .toSorted((a, b) => a.start - b.start);
}

export interface MeetingsAt {
  /** The meeting that leads: the next or running one, else the last that ended. */
  featured?: CalendarEvent;
  stage: 'ahead' | 'running' | 'over';
  /** Others that are still to come. */
  later: CalendarEvent[];
}

const LATER = 2;

/** It is time to join: the meeting runs, or begins soon. */
export const isNear = ({ featured, stage }: MeetingsAt, now: number): boolean =>
  stage === 'running' || (featured !== undefined && featured.start - now <= 10 * MINUTE);

export function meetingsAt(events: CalendarEvent[], now: number): MeetingsAt {
  const next = events.find((event) => event.end > now);
  const featured = next ?? events.findLast((event) => event.end <= now);
  const later = events.filter((event) => event !== featured && event.start > now).slice(0, LATER);
  if (!next) return { featured, stage: 'over', later };
  return { featured, stage: next.start > now ? 'ahead' : 'running', later };
}

export function meetingsTitle({ featured, stage }: MeetingsAt, now: number): string {
  if (!featured) return 'Meetings';
  if (stage === 'over') return 'Summarize your last meeting';
  if (stage === 'running') return 'Happening now';
  const minutes = Math.round((featured.start - now) / MINUTE);
  return `Next meeting · ${minutes < 60 ? `in ${Math.max(minutes, 1)} min` : formatTimeOfDay(featured.start)}`;
}

export const startTime = (event: CalendarEvent): string => formatTimeOfDay(event.start);
export const endTime = (event: CalendarEvent): string => formatTimeOfDay(event.end);

/** What the assistant is asked about a meeting that is over. */
export function summaryPrompt(event: CalendarEvent): string {
  const notes = event.description ? `Agenda/notes: ${event.description}` : '';
  const time = `${startTime(event)}–${endTime(event)}`;
  return `Summarize my meeting "${event.title}" (${time} today). ${notes} List decisions and my action items.`;
}
