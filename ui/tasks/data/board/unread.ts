/** Counts the unread messages in the chats of tasks. */
import type { Id } from '../../../../bridge';
import type { IncomingMessageEvent, UnreadSyncEvent } from '../../../chat';
import { RecentKeys } from '../../../core/data/recent-keys';
import { listen } from '../../../core/events';
import { getSessionEmployee } from '../../../core/session';
import type { Task } from '../records';
import { loadBoard, refreshBoard } from './loading';
import { taskChanged, unreadAtLeast } from './state';
import { applyChange, keepFresh, tasksStore, trustServer } from './store';

declare module '../../../core/events' {
  interface WindowEvents {
    /** The employee has read the chat of a task. */
    'task:chat-read': { taskId: Id };
  }
}

/** For so long the server's lists may still count what was read. */
const READ_MS = 5 * 60_000;

/** One message is told by two events. */
const counted = new RecentKeys(60_000);

function countMessage(event: IncomingMessageEvent | undefined): void {
  const task = Number(event?.task_id ?? event?.taskId ?? event?.task?.id);
  if (!event || !task) return;
  trustServer(`read ${task}`);
  const { message, sender } = event;
  if (String(event.sender_id ?? sender?.id) === String(getSessionEmployee()?.id)) return;
  const id = event.message_id ?? event.id ?? message?.id;
  if (id && counted.isRepeat(String(id))) return;
  const known = tasksStore.getState().tasks.get(task);
  if (known) applyChange(unreadAtLeast(task, (known.unread_chat_count ?? 0) + 1));
  // It may be one of the employee's own by now.
  else refreshBoard();
}

function readChat({ taskId }: { taskId: Id }): void {
  const id = Number(taskId);
  const read = taskChanged(id, { unread_chat_count: 0 });
  applyChange(read);
  keepFresh(`read ${id}`, READ_MS, read);
}

/** Messages may have come while nothing was heard: only the server can tell what is unread. */
function endReads(): void {
  for (const id of tasksStore.getState().tasks.keys()) trustServer(`read ${id}`);
}

/** The task whose chat a channel is, if it is one that is known here. */
export const taskOfChat = (group: Id): Task | undefined =>
  [...tasksStore.getState().tasks.values()].find((task) => String(task.chat_group_id) === String(group));

/** The employee has read something in another window or on another device. */
function readElsewhere({ scope, employee_id, group_id }: UnreadSyncEvent): void {
  if (employee_id && String(employee_id) !== String(getSessionEmployee()?.id)) return;
  if (scope === 'all' && tasksStore.getState().board === 'loaded') void loadBoard();
  if (scope !== 'group' || !group_id) return;
  const task = taskOfChat(group_id);
  if (task?.unread_chat_count) readChat({ taskId: task.id });
}

/** Counts from now on; returns the operation that ends it. */
export function followTaskChats(): () => void {
  const ends = [
    listen('pusher:new_task_message', countMessage),
    listen('pusher:incoming_message', (event) => {
      if (event?.is_task) countMessage(event);
    }),
    listen('task:chat-read', readChat),
    listen('pusher:unread_sync', readElsewhere),
    listen('pusher:resumed', endReads),
  ];
  return () => {
    for (const end of ends) end();
  };
}
