/** How the employee API writes what stands in a calendar. */
import type { CalendarItem } from '../../demo/calendar';
import type { EmployeeContext } from '../../server/endpoints';
import { minutesBetween, serverTime } from '../../time';
import { cardOf } from '../people';

/** Over the years the API has written the same minutes in all these forms. */
const REMINDER_FORMS = [
  (minutes: number[]) => minutes,
  (minutes: number[]) => minutes.map(String),
  (minutes: number[]) => JSON.stringify(minutes),
  (minutes: number[]) => (minutes.length === 1 ? minutes[0] : minutes),
  (minutes: number[]) => minutes.join(),
];

/**
 * The id picks the form, so an item keeps the same one from request to request as long as its
 * number of reminders stays on the same side of one.
 */
function reminderFields({ id, reminders }: CalendarItem): object {
  if (!reminders.length) return { has_reminder: false, reminder_minutes_before: null };
  // A text of several numbers has to be JSON.
  const forms = reminders.length === 1 ? REMINDER_FORMS : REMINDER_FORMS.slice(0, 3);
  // For id 7, a single reminder of 15 takes form 7 % 5 = 2 and is written as the text "[15]";
  // reminders 10 and 30 take form 7 % 3 = 1, a list of strings. Math.abs is needed because a
  // negative id would give a negative remainder, which finds no form.
  return { has_reminder: true, reminder_minutes_before: forms[Math.abs(id) % forms.length]?.(reminders) };
}

/**
 * The start belongs to the item and the end does not: one from 10:00 to 10:30 is in progress at
 * 10:00 exactly and ended at 10:30. The status is worked out at each request and not stored, so
 * moving the times is enough to change it.
 */
function statusOf({ start, end }: CalendarItem, now: Date): string {
  if (now < start) return 'scheduled';
  return now < end ? 'in_progress' : 'ended';
}

const personOf = ({ records }: EmployeeContext, employee: number) => {
  const { id, name, profile_image } = cardOf(records, employee);
  return { id, name, profile_image_url: profile_image };
};

/**
 * The same item reads differently for different people, since is_self depends on the sender. A
 * plain event still has the keys of a meeting, with null or false in them, so readers can count on
 * their presence.
 */
export function eventRecord(context: EmployeeContext, item: CalendarItem): object {
  const { id, title, description, location, meeting } = item;
  const host = personOf(context, item.host);
  return {
    id,
    title,
    description,
    location,
    start_time: serverTime(item.start),
    end_time: serverTime(item.end),
    all_day: Boolean(item.allDay),
    event_type: meeting ? 'meeting' : 'event',
    eventable_type: meeting ? 'App\\Models\\Meeting' : null,
    is_meeting: Boolean(meeting),
    source: id > 0 ? 'rivive' : 'google',
    ...reminderFields(item),
    meet_url: meeting?.joinUrl ?? null,
    meeting: meeting && { ...meetingSummary(context, item), host },
    participants: [...item.people].map(([employee, status]) => ({
      ...cardOf(context.records, employee),
      is_organizer: employee === item.host,
      status,
    })),
    organizer: { ...host, is_self: item.host === context.me.id },
  };
}

/** What the answer to a new event says about its meeting. */
export const meetingSummary = ({ now }: EmployeeContext, item: CalendarItem) =>
  item.meeting && {
    id: item.meeting.id,
    platform: item.meeting.platform,
    join_url: item.meeting.joinUrl,
    status: statusOf(item, now),
  };

export function meetingRecord(context: EmployeeContext, item: CalendarItem): object {
  const { title, description, start, end, timezone, meeting } = item;
  // The address goes into one of two fields by platform, and the other is null: a google_meet link
  // stands in google_meet_url, and a zoom or manual one in join_url.
  const isGoogle = meeting?.platform === 'google_meet';
  return {
    id: meeting?.id,
    title,
    description,
    scheduled_at: start.toISOString(),
    duration: minutesBetween(start, end),
    status: statusOf(item, context.now),
    join_url: isGoogle ? null : meeting?.joinUrl,
    google_meet_url: isGoogle ? meeting.joinUrl : null,
    meeting_platform: meeting?.platform,
    host: personOf(context, item.host),
    participants: [...item.people].map(([employee, status]) => ({
      id: employee + 5000,
      employee: personOf(context, employee),
      status,
      role: employee === item.host ? 'host' : 'participant',
    })),
    chat_group_id: meeting?.channel,
    task_id: null,
    timezone,
    auto_recording: Boolean(meeting?.recording),
  };
}
