/** What the realtime events of tasks and projects carry, as the server sends it: any field may be missing. */
import type { Id } from '../../bridge';
import type { IncomingMessageEvent } from '../chat';
import type { WindowEvents } from '../core/events';

declare module '../core/events' {
  interface WindowEvents {
    'pusher:task_assigned': TaskEvent;
    'pusher:task_created': TaskEvent;
    'pusher:task_updated': TaskEvent;
    'pusher:task_deleted': TaskEvent;
    'pusher:task_member_changed': TaskEvent;
    'pusher:new_task_message': IncomingMessageEvent;
    'pusher:project_event': ProjectEvent;
  }
}

/** After each of these a list of tasks may be out of date. */
export const TASK_NEWS = [
  'pusher:task_assigned',
  'pusher:task_created',
  'pusher:task_updated',
  'pusher:task_deleted',
  'pusher:task_member_changed',
] as const;

interface Person {
  id?: Id;
  name?: string;
}

export interface TaskEvent {
  type?: string;
  task_id?: Id;
  taskId?: Id;
  task?: { id?: Id };
  data?: { task_id?: Id };
  task_title?: string;
  updated_by?: Person;
  deleted_by?: Person;
}

export const taskIdOf = ({ task_id, taskId, task, data }: TaskEvent = {}): number =>
  Number(task_id ?? taskId ?? task?.id ?? data?.task_id);

/** What an entry of the employee's activity tells, and about which task. */
export function activityOf(event: WindowEvents['pusher:new_activity']): { type: string; task: number } {
  const { type, data, task_id } = event.activity ?? event;
  return { type: data?.type ?? type ?? '', task: Number(data?.task_id ?? data?.taskId ?? task_id) };
}

export interface ProjectEvent {
  /** "project.updated", "project.member_removed" … */
  event: string;
  type?: string;
  project?: { id?: Id; title?: string };
  project_id?: Id;
  project_title?: string;
  project_name?: string;
  removed_employee_ids?: Id[];
  message?: string;
}
