/** What the screen shows of a meeting, and when it is. */
import { CalendarDay, formatTimeOfDay } from '../../core/time';
import type { Meeting } from '../data/records';

export const meetingDay = ({ start }: Meeting): CalendarDay | undefined =>
  Number.isNaN(start) ? undefined : CalendarDay.at(start);

export const meetingEnd = ({ start, minutes }: Meeting): number => start + minutes * 60_000;

/** Such as "11:30-12:30 PM". */
export function meetingTime(meeting: Meeting): string {
  if (Number.isNaN(meeting.start)) return '';
  const [from = '', to = ''] = [meeting.start, meetingEnd(meeting)].map((moment) =>
    formatTimeOfDay(moment, { hour: '2-digit', minute: '2-digit' }),
  );
  return `${from.replace(/\s?[AP]M$/, '')}-${to}`;
}

export type MeetingStatus = 'scheduled' | 'in_progress' | 'ended';

export function deriveMeetingStatus(start: number, minutes: number, now: number): MeetingStatus {
  if (!(now >= start)) return 'scheduled';
  return now < start + minutes * 60_000 ? 'in_progress' : 'ended';
}

/** The clock time that a new meeting is offered: now, to the nearest five minutes. */
export function offeredClock(now: string): string {
  const [hour = 0, minute = 0] = now.split(':').map(Number);
  const rounded = Math.round(minute / 5) * 5;
  const parts = [(hour + Math.floor(rounded / 60)) % 24, rounded % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}
