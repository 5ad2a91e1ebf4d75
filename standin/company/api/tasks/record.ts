/** How the API shows a task. */
import type { Change, Status, Task } from '../../demo/tasks';
import type { Records } from '../../records';
import type { EmployeeContext } from '../../server/endpoints';
import { serverTime, wallClock } from '../../time';
import { cardOf } from '../people';
import { projectOf, rightsOn } from './rights';
import { timerFields } from './timers';

/**
 * Renames `id` to `employee_id` and drops the other fields of the card.
 */
export function memberCard(records: Records, employee: number) {
  const { id, name, profile_image } = cardOf(records, employee);
  return { employee_id: id, name, profile_image };
}

/**
 * The result follows the order of `records.labels`, not that of `ids`. An id without a label is
 * left out, and a repeated one appears once.
 */
export const labelRecords = (records: Records, ids: number[]) =>
  records.labels.filter(({ id }) => ids.includes(id)).map(({ id, name, color }) => ({ id, name, color }));

/**
 * `former` is the name that older clients know, and `own` the state shown to somebody who is on
 * the task. The Record type makes the compiler demand an entry for every status.
 */
const STATUSES: Record<Status, { label: string; color: string; former: string; own: string }> = {
  todo: { label: 'To do', color: '#A3A3A3', former: 'pending', own: 'not_started' },
  in_progress: { label: 'In progress', color: '#E2A300', former: 'in_progress', own: 'in_progress' },
  done: { label: 'Done', color: '#12715B', former: 'completed', own: 'completed' },
  canceled: { label: 'Canceled', color: '#A3A3A3', former: 'cancelled', own: 'stopped' },
};

export const statusLabel = (status: Status): string => STATUSES[status].label;

/** Older clients name a status as it was named before. */
export const isStatusNamed = (status: Status, name: string): boolean =>
  [status, STATUSES[status].former].includes(name);

/** Unread messages in the chat of a task, by the task's id. */
export function unreadCounts({ records, me }: EmployeeContext): Map<number, number> {
  // Tasks without a chat share the key null. No message reaches them, because messages without a
  // group are skipped before the lookup.
  const byChat = new Map(records.tasks.map((task) => [task.chat, task]));
  const counts = new Map<number, number>();
  for (const { id, group, thread, deleted, readers } of records.messages) {
    const task = group === null ? undefined : byChat.get(group);
    // A null in `readers` marks a message as unread by that employee. Somebody without an entry
    // gets undefined, which is not null, so the message does not count for them. Thread messages
    // and deleted ones do not count either.
    if (!task || thread !== null || deleted || readers.get(me.id) !== null) continue;
    // Cleared messages count as dealt with: with a mark of 40, message 40 is left out and 41
    // counts.
    if (id > (task.cleared.get(me.id) ?? 0)) counts.set(task.id, (counts.get(task.id) ?? 0) + 1);
  }
  return counts;
}

/**
 * Shows a task as the asking employee sees it: times, rights and own status depend on them. By
 * default the unread count walks through all messages, so a caller with many tasks should pass one
 * map for all, as the board does.
 */
export function taskRecord(context: EmployeeContext, task: Task, unread = unreadCounts(context)) {
  const { records, me, now } = context;
  const project = projectOf(records, task);
  const { label, color, former, own } = STATUSES[task.status];
  // Joins the parts of the wall clock with spaces, in the employee's time zone; a missing time
  // stays null.
  const wall = (at: Date | null) => at && Object.values(wallClock(at, me.shift.time_zone)).join(' ');
  // Late from the moment the due time has passed. Finished and canceled tasks are not late, nor
  // are those without a due time.
  const isLate = !['done', 'canceled'].includes(task.status) && task.due !== null && task.due < now;
  // Somebody who looks at a task without being on it has no status of their own.
  const ownStatus = task.members.includes(me.id) ? own : null;
  // Several values appear under two or three names, which must stay equal. `employee_id` is the
  // creator for a task in a project and the first member for a personal one, which also gets no
  // `chat_group_id`.
  return {
    id: task.id,
    task_id: task.id,
    identifier: task.identifier,
    title: task.title,
    description: task.description,
    status_key: task.status,
    status: former,
    status_label: label,
    status_color: color,
    assignment_status: ownStatus,
    my_status: ownStatus,
    task_priority: task.priority,
    start_time: wall(task.start),
    end_time: wall(task.due),
    isExpired: isLate,
    is_overdue: isLate,
    assigned_time: serverTime(task.created),
    assigned_at: serverTime(task.created),
    created_at: serverTime(task.created),
    is_personal: !project,
    project_id: project?.id ?? null,
    project_key: project?.key ?? null,
    project_name: project?.name ?? null,
    project: project ? { icon: project.icon } : null,
    employee_id: project ? task.creator : task.members[0],
    assigned_members: task.members.map((id) => memberCard(records, id)),
    ...rightsOn(records, me, task),
    labels: labelRecords(records, task.labels),
    ...timerFields(context, task),
    unread_chat_count: unread.get(task.id) ?? 0,
    chat_group_id: project ? task.chat : null,
  };
}

/** The latest first. */
export function activityRecords({ records, query }: EmployeeContext, history: Change[]): object {
  // `toReversed` copies, so the stored history stays oldest first. Cutting after the reversal
  // keeps the latest: of 150 entries without a limit, the newest 100 remain. A limit of 0 also
  // means 100.
  const activities = history
    .toReversed()
    .slice(0, Number(query.limit) || 100)
    .map(({ id, action, by, messages, at }) => ({
      id,
      action,
      actor: { type: 'employee', ...cardOf(records, by) },
      messages,
      created_at: serverTime(at),
    }));
  return { status: true, data: { activities } };
}
