/**
 * What the realtime events of the whole company carry, as the server sends it: any field may be missing, and ids come as
 * numbers or text. The names are the server's. The events of an area are declared there.
 */
type Id = number | string;

interface Activity {
  title?: string;
  message?: string;
  type?: string;
  task_id?: Id;
  created_at?: string;
  actor?: { name?: string };
  data?: { type?: string; task_id?: Id; taskId?: Id; [field: string]: unknown };
}

/** An entry of the employee's activity, under `activity` or bare. */
export interface ActivityEvent extends Activity {
  activity?: Activity;
}

export interface EmployeeProfileEvent {
  employee_id?: Id;
  employee?: { name?: string; profile_image?: string | null; profile_tagline?: string | null };
}

/** Somebody came, went, or began or ended their work. */
export interface EmployeePresenceEvent {
  employee_id?: Id;
  presence_status?: string;
  last_seen_at?: string;
}

export interface AnnouncementEvent {
  id?: Id;
  title?: string;
  /** HTML. */
  description?: string;
  created_by_name?: string;
  created_at?: string;
}
