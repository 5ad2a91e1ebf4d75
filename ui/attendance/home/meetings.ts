import { type CalendarEvent, endOf, startOf } from '../../calendar';
import { CalendarDay, formatTimeOfDay } from '../../core/time';

const MINUTE = 60_000;

/** The day's meetings and events with a time, from the earliest on. */
export function meetingsOfDay(events: CalendarEvent[], day: CalendarDay): CalendarEvent[] {
  const isMeeting = ({ is_meeting, event_type }: CalendarEvent) =>
    is_meeting || event_type === 'meeting' || event_type === 'event';
  return events
    .filter((event) => isMeeting(event) && !event.all_day)
    .filter((event) => startOf(event) && CalendarDay.at(startOf(event)) === day)
    .toSorted((a, b) => startOf(a) - startOf(b));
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
  stage === 'running' || (featured !== undefined && startOf(featured) - now <= 10 * MINUTE);

export function meetingsAt(events: CalendarEvent[], now: number): MeetingsAt {
  const next = events.find((event) => endOf(event) > now);
  const featured = next ?? events.findLast((event) => endOf(event) <= now);
  const later = events.filter((event) => event !== featured && startOf(event) > now).slice(0, LATER);
  if (!next) return { featured, stage: 'over', later };
  return { featured, stage: startOf(next) > now ? 'ahead' : 'running', later };
}

export function meetingsTitle({ featured, stage }: MeetingsAt, now: number): string {
  if (!featured) return 'Meetings';
  if (stage === 'over') return 'Summarize your last meeting';
  if (stage === 'running') return 'Happening now';
  const minutes = Math.round((startOf(featured) - now) / MINUTE);
  return `Next meeting · ${minutes < 60 ? `in ${Math.max(minutes, 1)} min` : formatTimeOfDay(startOf(featured))}`;
}

export const startTime = (event: CalendarEvent): string => formatTimeOfDay(startOf(event));
export const endTime = (event: CalendarEvent): string => formatTimeOfDay(endOf(event));

/** What the assistant is asked about a meeting that is over. */
export function summaryPrompt(event: CalendarEvent): string {
  const notes = event.description ? `Agenda/notes: ${event.description}` : '';
  const time = `${startTime(event)}–${endTime(event)}`;
  return `Summarize my meeting "${event.title}" (${time} today). ${notes} List decisions and my action items.`;
}
