/** Tasks and projects as the whole area knows them. `forms.ts` makes them of what the employee API sends. */

import type { TaskUiStatus } from './status';

/** "high", "moderate" or "low"; "urgent" is drawn, but never written. */
export type TaskPriority = string;

export interface TaskMember {
  employee_id: number;
  name?: string;
  /** Key or address of the picture. */
  profile_image?: string;
}

export interface TaskLabel {
  id: number;
  name: string;
  /** "#EF4444". */
  color: string;
}

/** The time that the employee works on a task. */
interface TaskTracker {
  tracker_id?: number;
  is_running?: boolean;
  is_paused?: boolean;
  total_worked_formatted?: string;
}

/** What became of the timer when a task was created or its status changed. */
export interface TaskTimerNotice {
  /** "already_running", "not_checked_in", "resumed" or "started". */
  action?: string;
  message?: string;
}

export interface Task {
  id: number;
  /** "GF-118"; a personal task has none. */
  identifier?: string;
  title?: string;
  /** Markdown. */
  description?: string;
  /** "todo", "in_progress", "done" or "canceled". */
  status_key?: string;
  /** The name of the status before there were keys, which some still read. */
  status?: string;
  /** The employee's own progress. */
  assignment_status?: string;
  task_priority?: TaskPriority;
  /** Wall-clock times of the employee's shift, unless they bring their own offset. */
  start_time?: string;
  end_time?: string;
  isExpired?: boolean;
  is_overdue?: boolean;
  created_at?: string;
  assigned_time?: string;
  assigned_at?: string;
  assigned_date?: string;
  project_id?: number;
  project_name?: string;
  project_key?: string;
  project?: { icon?: ProjectIcon };
  is_personal?: boolean;
  /** Whose task it is. */
  employee_id?: number;
  assigned_members?: TaskMember[];
  is_assignee?: boolean;
  is_creator?: boolean;
  is_admin?: boolean;
  can_edit?: boolean;
  can_delete?: boolean;
  can_manage_members?: boolean;
  labels?: TaskLabel[];
  tracker?: TaskTracker;
  /** "3h 20m". */
  total_work_time?: string;
  unread_chat_count?: number;
  chat_group_id?: number;
}

/** The beginning of a column of the board, or all of it. */
export interface TaskColumn {
  tasks: Task[];
  /** Tasks in the column, those included that are not here. */
  total: number;
  hasMore: boolean;
}

/** The employee's own tasks, as far as they are asked for. */
export type TaskBoard = Partial<Record<TaskUiStatus, TaskColumn>>;

/** What somebody did to a task or a project. */
export interface TaskActivityEntry {
  id: number;
  /** "created" for the first one. */
  action?: string;
  actor?: { type?: string; id?: number; name?: string };
  messages?: string[];
  message?: string;
  created_at?: string;
}

export interface TaskMembers {
  members: (TaskMember & { is_creator?: boolean })[];
  assignable_members: TaskMember[];
  can_manage_members?: boolean;
  /** "project" where only its members can be assigned. */
  assignable_scope?: string;
}

export interface AssignableMembers {
  members: TaskMember[];
  scope?: string;
}

export interface LabelPaletteRow {
  key: string;
  name: string;
  hex: string;
}

export interface TrashedTask {
  /** Of the entry, by which it is restored. */
  id: number;
  task_id: number;
  identifier?: string;
  title?: string;
  status?: { status_key?: string };
  deleted_at?: string;
  deleted_by?: { id?: number; name?: string };
  /** When it is removed for good. */
  purge_after?: string;
}

export interface ProjectIcon {
  /** "set:name" of the icon service. */
  name?: string;
  color?: string;
}

/** A project in a list. */
export interface ProjectSummary {
  project_id: number;
  project_name?: string;
  project_key?: string;
  icon?: ProjectIcon;
  /** Missing where it is allowed. */
  can_create_tasks?: boolean;
  task_count?: number;
}

export interface Project extends ProjectSummary {
  summary?: string;
  /** Markdown. */
  description?: string;
  /** As of a task, or "archived". */
  status_key?: string;
  status?: string;
  priority?: TaskPriority;
  lead?: TaskMember;
  /** `membership` is "direct", or "team" for those who belong to it by a team. */
  members: (TaskMember & { membership?: string })[];
  member_ids: number[];
  teams: { id: number; name: string }[];
  labels: TaskLabel[];
  is_open?: boolean;
  can_manage?: boolean;
  created_by?: { id?: number; name?: string };
  created_at?: string;
  /** Calendar days. */
  start_date?: string;
  end_date?: string;
}

export interface ProjectOptions {
  icons?: string[];
  icon_colors?: string[];
  default_icon?: string;
  default_icon_color?: string;
}

export interface ProjectTaskPage {
  tasks: Task[];
  lastPage: number;
  /** Missing where the server does not count them. */
  total?: number;
}
