interface Invited {
  name?: string;
  profile_image?: string;
  is_organizer?: boolean;
}

/** An entry of the employee's calendar as the employee API sends it. Any field may be missing; further ones pass through. */
export interface CalendarEvent {
  id: number;
  title?: string;
  description?: string;
  /** UTC where it carries no zone, as the end. */
  start_time?: string;
  end_time?: string;
  all_day?: boolean;
  /** "meeting" or "event". */
  event_type?: string;
  is_meeting?: boolean;
  meeting?: {
    join_url?: string;
    host?: { name?: string; profile_image_url?: string | null };
  };
  /** Where to join when the meeting itself does not say. */
  meet_url?: string;
  participants?: Invited[];
  organizer?: { name?: string };
}

export interface CalendarApiReply<Data> {
  success?: boolean;
  data?: Data;
}
