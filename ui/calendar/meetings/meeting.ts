/** What the screen shows of a meeting, and when it is. */
import { CalendarDay, formatInZone, getActiveTimezone, normalizeServerTimestamp } from '../../core/time';
import { webAddressOf } from '../data/read-event';
import type { Meeting } from '../data/records';

export const meetingStart = ({ scheduled_at }: Meeting): number =>
  scheduled_at ? Date.parse(normalizeServerTimestamp(scheduled_at)) : Number.NaN;

export const meetingDay = (meeting: Meeting): CalendarDay | undefined => {
  const start = meetingStart(meeting);
  return Number.isNaN(start) ? undefined : CalendarDay.at(start);
};

/** Such as "11:30-12:30 PM". */
export function meetingTime(meeting: Meeting): string {
  const start = meetingStart(meeting);
  if (Number.isNaN(start)) return '';
  const [from = '', to = ''] = [start, start + (meeting.duration ?? 0) * 60_000].map((moment) =>
    formatInZone(moment, getActiveTimezone(), { hour: '2-digit', minute: '2-digit' }),
  );
  return `${from.replace(/\s?[AP]M$/, '')}-${to}`;
}

/** Where to join. */
export const meetingLink = ({ join_url, google_meet_url }: Meeting): string | undefined =>
  webAddressOf(join_url) ?? webAddressOf(google_meet_url);

export const participantIds = ({ participants = [] }: Meeting): number[] =>
  participants.flatMap(({ employee, id }) => employee?.id ?? id ?? []);

export const isEvent = ({ meeting_platform, type }: Meeting): boolean =>
  [meeting_platform, type].includes('manual');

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
