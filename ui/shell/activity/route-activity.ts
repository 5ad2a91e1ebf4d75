import type { Id } from '../../../bridge';
import { openPlannerEvent } from '../../calendar';
import type { Activity, ActivityTarget } from '../../chat';
import { fire } from '../../core/events';
import { openAnnouncement, openTask, openTaskChat } from '../../core/notifications/destinations';
import { typeAhead } from '../../core/window/typed-ahead';
import { taskOfChat } from '../../tasks';

declare module '../../core/events' {
  interface WindowEvents {
    /** Opens a chat, at a message where one is named. A channel comes before a colleague. */
    'notification-click': { groupId?: Id; receiverId?: Id; messageId?: Id; threadId?: Id };
  }
}

/** Leaves the screen time to appear. */
const OPEN_DELAY = 500;

const OPEN_EVENTS = [
  'meeting_created',
  'meeting_updated',
  'meeting_reminder',
  'meeting_invitation',
  'event_invitation',
];
const GONE_EVENTS = ['meeting_deleted', 'meeting_cancelled'];
const GONE_TASKS = ['task_deleted', 'task_unassigned'];

type Navigate = (to: string) => void;

function showTask({ type, message_id }: ActivityTarget, taskId: Id, navigate: Navigate): void {
  if (GONE_TASKS.includes(type)) navigate('/tasks');
  else if (message_id) openTaskChat(taskId);
  else openTask(taskId, type === 'task_assigned');
}

function showChat(target: ActivityTarget, navigate: Navigate): void {
  const { type, message_id: messageId, thread_id: threadId, group_id } = target;
  const groupId = group_id ?? undefined;
  const receiverId = target.reactor_id ?? target.mentioner_id ?? target.replier_id;
  if (!groupId && !receiverId) return;
  const chat = groupId ? { groupId } : { receiverId };
  typeAhead();
  navigate('/chat');
  // A change of the channel itself is not about a message.
  const isAboutChannel = type.startsWith('group_');
  setTimeout(
    () => fire('notification-click', isAboutChannel ? chat : { messageId, threadId, ...chat }),
    OPEN_DELAY,
  );
}

/** Leads to what an activity is about. Some, such as a new colleague, are only told. */
export function routeActivityClick({ data }: Pick<Activity, 'data'>, navigate: Navigate): void {
  // What is said in the chat of a task may name its channel alone.
  const taskId = data.task_id ?? (data.group_id && taskOfChat(data.group_id)?.id);
  if (OPEN_EVENTS.includes(data.type)) openPlannerEvent(navigate, Number(data.event_id ?? data.meeting_id));
  else if (GONE_EVENTS.includes(data.type)) navigate('/planner');
  else if (data.announcement_id) openAnnouncement(data.announcement_id);
  else if (taskId) showTask(data, taskId, navigate);
  else showChat(data, navigate);
}
