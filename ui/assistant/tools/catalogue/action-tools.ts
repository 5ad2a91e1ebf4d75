/*
 * Names the tools that change something, once as a type for the compiler and once as a set for
 * lookups at run time. Both come from one list, so they cannot drift apart. The tests hold that
 * list against the tool descriptions and against the code that runs the actions.
 */
import type { ToolName } from './titles';

/**
 * "satisfies" rejects a name that has no title, while "as const" keeps the literal names for the
 * type below. The compiler does not notice an action that is left out here; the catalogue and
 * dispatch tests do.
 */
const NAMES = [
  'create_task',
  'update_task',
  'set_task_status',
  'send_task_message',
  'edit_task_message',
  'react_to_task_message',
  'task_timer',
  'check_in',
  'start_break',
  'end_break',
  'save_daily_summary',
  'check_out',
  'send_chat_message',
  'create_meeting',
  'rsvp_meeting',
  'cancel_meeting',
  'set_reminder',
  'cancel_reminder',
  'pin_chat_message',
  'reply_in_thread',
  'forward_message',
  'create_project',
  'update_project',
  'add_project_members',
  'remove_project_member',
  'archive_project',
  'create_label',
  'delete_task',
  'restore_task',
  'remove_task_assignee',
] as const satisfies readonly ToolName[];

/**
 * A union of just the names above, narrower than ToolName, so a record keyed by it has to cover
 * each action.
 */
export type ActionTool = (typeof NAMES)[number];

/** The tools that change something. Each call of one waits until the employee approves it. */
export const ACTION_TOOLS: ReadonlySet<string> = new Set(NAMES);
