/** Events and meetings as this area knows them; `read-answers.ts` makes them of what the server sends. */
import type { PersonOption } from '../../core/people';

/** Somebody who takes part. */
export interface Participant extends PersonOption {
  /** Leads the meeting. */
  isHost?: boolean;
  /** What came of the invitation: "accepted", "declined" or "tentative". */
  answer?: string;
}

/** What an event and an entry of the list of meetings have in common. */
interface Planned {
  id: number;
  title: string;
  description: string;
  /** A moment; not a number where the server names none that can be read. Nothing compares with that. */
  start: number;
  host?: Participant;
  /** "google_meet", "zoom", "manual" for a meeting without a service, or one that is not known here. */
  platform?: string;
  /** Where to join, as somebody has typed it; `joinAddress` says where that leads. */
  link?: string;
}

/** An entry of the employee's calendar. */
export interface CalendarEvent extends Planned {
  /** 0 or less for what came from an outside calendar: it is only shown. */
  id: number;
  /** Its start where the server names none. */
  end: number;
  location: string;
  kind: 'meeting' | 'event' | 'other';
  isAllDay: boolean;
  /** On whose clocks its days are meant, where that is not the display zone. */
  zone?: string;
  /** This employee has planned it. */
  isOwn: boolean;
  /** The host may be missing among them. */
  participants: Participant[];
  /** How many minutes before the start the employee is reminded. */
  reminders: number[];
  /** The meeting's own id. */
  meetingId?: number;
}

/** An entry of the list of meetings. Its id is not that of its calendar event. */
export interface Meeting extends Planned {
  minutes: number;
  participantIds: number[];
  isRecorded: boolean;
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
  platform?: string;
  /** Of a meeting without a service. */
  meeting_link?: string;
}

/** What the meetings page writes. An edit may send some of it. */
export interface MeetingPayload {
  title: string;
  description: string;
  /** ISO text in UTC, or as the clocks of `timezone` show it. */
  scheduled_at: string;
  /** Minutes. */
  duration: number;
  participant_ids: number[];
  timezone: string;
  /** Of a new meeting. */
  platform: string;
  auto_recording: boolean;
}

/** Why a request was refused, beside its `message`. */
export interface CalendarRefusal {
  message?: string;
  error_code?: string;
  /** The employee must first allow the use of an account, at `auth_url`. */
  requires_auth?: boolean;
  auth_url?: string;
}
