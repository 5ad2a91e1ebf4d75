import type { Id, MessageTarget } from '../../../bridge';
import { fire } from '../events';
import { clearWay } from '../window/layers';
import { navigate } from '../window/navigation';
import { typeAhead } from '../window/typed-ahead';

declare module '../events' {
  interface WindowEvents {
    /** Opens a task on the screen of the tasks. */
    'open-task': { taskId: Id };
  }
}

/** Leaves the screen of the tasks time to appear. */
const OPEN_DELAY = 250;

/** Shows a channel, or a conversation of two, at a message where one is named. */
export function openChat({ conversationId, groupId, messageId, threadId }: MessageTarget): void {
  typeAhead();
  fire('app:navigate-to-chat', { conversationId, groupId, isGroup: Boolean(groupId), messageId, threadId });
}

/** Shows the chat of a task. */
export function openTaskChat(taskId: Id): void {
  typeAhead();
  navigate(`/tasks?taskId=${taskId}&tab=chat`);
  setTimeout(() => fire('open-task', { taskId }), OPEN_DELAY);
}

/** Whoever `mayAnswer` at once, as to a task that they were given, writes in its chat, where that stands beside it. */
export function openTask(taskId: Id, mayAnswer = false): void {
  if (mayAnswer) typeAhead();
  else clearWay();
  fire('app:navigate-to-task', { taskId: Number(taskId) });
}

/** Home shows its announcements, and opens the one that the address names. */
export const openAnnouncement = (id?: Id): void => navigate(id ? `/?scrollTo=${id}` : '/');
