/** What was done to a task in this application. It stands in for the server's history until that has come. */
import { useEffect, useState } from 'react';
import { fire, listen } from '../../core/events';
import type { Workspace } from '../../core/session';
import { SESSION } from '../../core/storage/keys';
import { local } from '../../core/storage/local';
import type { TaskLabel } from '../data/records';
import type { TaskUiStatus } from '../data/status';

declare module '../../core/events' {
  interface WindowEvents {
    'task-activity:changed': { taskId: string };
  }
}

/** One piece of a line; they are joined with nothing between them. */
export type ActivityPart =
  | { text: string }
  | { strong: string }
  | { label: Pick<TaskLabel, 'name' | 'color'> }
  | { status: TaskUiStatus }
  | { priority: string };

export interface ActivityActor {
  id?: number;
  name: string;
  /** Key or address of the picture; may be empty. */
  image: string;
}

export interface LocalActivityEntry {
  id: string;
  /** Milliseconds. */
  at: number;
  actor: ActivityActor;
  parts: ActivityPart[];
}

const MOST = 60;

function keyOf(task: number): string {
  const { company, company_id, id } =
    local.getJson<Partial<Workspace> & { company_id?: number; id?: number }>(SESSION.currentWorkspace) ?? {};
  return `rivive.task.activity.v1:${company?.id ?? company_id ?? id ?? 'default'}:${task}`;
}

/** The oldest first. */
export function readTaskActivityLog(task: number): LocalActivityEntry[] {
  const kept = local.getJson<unknown>(keyOf(task));
  return Array.isArray(kept) ? kept : [];
}

export function appendTaskActivity(task: number, actor: ActivityActor, parts: ActivityPart[]): void {
  if (parts.length === 0) return;
  const at = Date.now();
  const random = Math.random().toString(36).slice(2, 6);
  const entry = { id: at.toString(36) + random, at, actor, parts };
  local.setJson(keyOf(task), [...readTaskActivityLog(task), entry].slice(-MOST));
  fire('task-activity:changed', { taskId: String(task) });
}

export function useTaskActivityLog(task: number): LocalActivityEntry[] {
  const [log, setLog] = useState(() => readTaskActivityLog(task));
  useEffect(
    () =>
      listen('task-activity:changed', ({ taskId }) => {
        if (taskId === String(task)) setLog(readTaskActivityLog(task));
      }),
    [task],
  );
  return log;
}
