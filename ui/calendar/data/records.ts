/**
 * What the employee API's calendar sends and takes. Any field of what it sends may be missing; further ones pass through.
 */

/** "manual" is a meeting without a service, or with an address that the host gave. */
export type Platform = 'google_meet' | 'zoom' | 'manual';

interface Person {
  id?: number;
  name?: string;
  /** Keys or addresses of the same picture. */
  profile_image?: string;
  profile_image_url?: string;
  avatar?: string;
}

export interface Invited extends Person {
  is_organizer?: boolean;
  is_host?: boolean;
  /** "host", "organizer" or another one. */
  role?: string;
  /** "accepted", "declined", "tentative" or another answer. */
  status?: string;
  /** Comes before the fields of the entry itself. */
  employee?: Person;
}

/** An entry of the employee's calendar. */
export interface CalendarEvent {
  /** 0 or less for what came from an outside calendar: it is only shown. */
  id: number;
  title?: string;
  description?: string;
  location?: string;
  /** UTC where it carries no zone, as the end. */
  start_time?: string;
  end_time?: string;
  all_day?: boolean;
  /** "meeting" or "event". */
  event_type?: string;
  eventable_type?: string;
  is_meeting?: boolean;
  has_reminder?: boolean;
  /** `reminderMinutes` reads its many forms. */
  reminder_minutes_before?: unknown;
  meeting?: MeetingOfEvent;
  /** Where to join when the meeting itself does not say. */
  meet_url?: string;
  participants?: Invited[];
  /** The same, where there are no participants. */
  attendees?: Invited[];
  organizer?: Person & { is_self?: boolean };
}

export interface MeetingOfEvent {
  id?: number;
  platform?: Platform;
  join_url?: string;
  status?: string;
  host?: Person;
  participants?: Invited[];
  has_reminder?: boolean;
  reminder_minutes_before?: unknown;
}

/** An entry of the list of meetings. Its id is not that of its calendar event. */
export interface Meeting {
  id: number;
  title?: string;
  description?: string;
  scheduled_at?: string;
  /** Minutes. */
  duration?: number;
  /** "scheduled", "in_progress" or "ended". */
  status?: string;
  join_url?: string;
  /** Where to join when there is no `join_url`. */
  google_meet_url?: string;
  meeting_platform?: Platform;
  type?: string;
  host?: Person;
  participants?: { id?: number; employee?: Person; status?: string; role?: string }[];
  chat_group_id?: number;
  task_id?: number;
  timezone?: string;
  auto_recording?: boolean;
}

/** What the planner writes. */
export interface CalendarEventPayload {
  title: string;
  event_type: 'meeting' | 'event';
  /** YYYY-MM-DD HH:mm:ss on the clocks of `timezone`, as the end. */
  start_time: string;
  end_time: string;
  timezone: string;
  description?: string;
  location?: string;
  participant_ids?: number[];
  has_reminder: boolean;
  reminder_minutes_before?: number[];
  /** Of a meeting; the same as `start_time`. */
  scheduled_at?: string;
  /** Of a meeting; whole minutes, 1 at least. */
  duration?: number;
  platform?: Platform;
  /** Of a meeting without a service. */
  meeting_link?: string;
}

/** What the meetings page writes. An edit may send some of it. */
export interface MeetingPayload {
  title: string;
  description: string;
  /** ISO text in UTC. */
  scheduled_at: string;
  /** Minutes. */
  duration: number;
  participant_ids: number[];
  timezone: string;
  /** Of a new meeting. */
  platform: Platform;
  auto_recording: boolean;
}

export interface CalendarApiReply<Data = unknown> {
  data?: Data;
  message?: string;
}

/** A meeting that was planned as an event has its own id and address. */
export interface CreatedEvent extends CalendarApiReply<CalendarEvent> {
  meeting?: MeetingOfEvent;
}

export interface ConnectionStatus {
  connected?: boolean;
  data?: { zoom_email?: string; google_email?: string; email?: string };
}

/** Why a request was refused, beside its `message`. */
export interface CalendarRefusal {
  message?: string;
  error_code?: string;
  /** The employee must first allow the use of an account, at `auth_url`. */
  requires_auth?: boolean;
  auth_url?: string;
}
