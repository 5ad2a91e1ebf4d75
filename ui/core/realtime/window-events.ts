import { fire, type WindowEvents } from '../events';
import { normalizePayload } from '../request';
import { PUSHER_EVENTS } from './names';
import type {
  ActivityEvent,
  AnnouncementEvent,
  EmployeePresenceEvent,
  EmployeeProfileEvent,
} from './payloads';
import type { Resumed } from './resume';

type Payload = Record<string, unknown>;

declare module '../events' {
  interface WindowEvents {
    'pusher:new_activity': ActivityEvent;
    'pusher:announcement_created': AnnouncementEvent;
    'pusher:employee_profile_updated': EmployeeProfileEvent;
    'pusher:employee_presence_updated': EmployeePresenceEvent;
    'pusher:company_profile_updated': Payload;
    /** Something may have been missed: everyone fetches again what they show. */
    'pusher:resumed': Resumed;
  }
}

type PusherEvent = Extract<keyof WindowEvents, `pusher:${string}`>;

const WINDOW_EVENTS = new Map<string, PusherEvent>([
  [PUSHER_EVENTS.INCOMING_MESSAGE, 'pusher:incoming_message'],
  [PUSHER_EVENTS.NEW_CHAT_NOTIFICATION, 'pusher:incoming_message'],
  [PUSHER_EVENTS.NEW_MESSAGE, 'pusher:new_message'],
  [PUSHER_EVENTS.MESSAGE_EDITED, 'pusher:message_edited'],
  [PUSHER_EVENTS.MESSAGE_DELETED, 'pusher:message_deleted'],
  ['message_pinned', 'pusher:message_pinned'],
  ['message_unpinned', 'pusher:message_unpinned'],
  [PUSHER_EVENTS.MESSAGE_READ, 'pusher:message_read'],
  [PUSHER_EVENTS.MESSAGE_READ_DOT, 'pusher:message_read'],
  [PUSHER_EVENTS.MESSAGE_UNREAD, 'pusher:message_unread'],
  [PUSHER_EVENTS.MESSAGE_UNREAD_DOT, 'pusher:message_unread'],
  [PUSHER_EVENTS.UNREAD_SYNC, 'pusher:unread_sync'],
  [PUSHER_EVENTS.UNREAD_SYNC_ALT, 'pusher:unread_sync'],
  [PUSHER_EVENTS.MESSAGE_EVENT, 'pusher:message_event'],
  ['reaction_added', 'pusher:message_event'],
  ['reaction_removed', 'pusher:message_event'],
  [PUSHER_EVENTS.THREAD_CREATED, 'pusher:thread_created'],
  [PUSHER_EVENTS.THREAD_REPLY, 'pusher:thread_reply'],
  [PUSHER_EVENTS.THREAD_NOTIFICATION, 'pusher:thread_notification'],
  [PUSHER_EVENTS.MENTION_NOTIFICATION, 'pusher:mention_notification'],
  [PUSHER_EVENTS.REACTION_NOTIFICATION, 'pusher:reaction_notification'],
  [PUSHER_EVENTS.GROUP_NOTIFICATION, 'pusher:group_notification'],
  [PUSHER_EVENTS.MEMBER_REMOVED, 'pusher:member_removed'],
  [PUSHER_EVENTS.TASK_ASSIGNED, 'pusher:task_assigned'],
  [PUSHER_EVENTS.TASK_CREATED, 'pusher:task_created'],
  [PUSHER_EVENTS.TASK_UPDATED, 'pusher:task_updated'],
  [PUSHER_EVENTS.TASK_DELETED, 'pusher:task_deleted'],
  [PUSHER_EVENTS.TASK_MEMBER_CHANGED, 'pusher:task_member_changed'],
  ['new_task_message', 'pusher:new_task_message'],
  ['task_chat_cleared', 'pusher:task_chat_cleared'],
  [PUSHER_EVENTS.PROJECT_CREATED, 'pusher:project_event'],
  [PUSHER_EVENTS.PROJECT_UPDATED, 'pusher:project_event'],
  [PUSHER_EVENTS.PROJECT_MEMBERS_CHANGED, 'pusher:project_event'],
  [PUSHER_EVENTS.PROJECT_DELETED, 'pusher:project_event'],
  [PUSHER_EVENTS.NEW_ACTIVITY, 'pusher:new_activity'],
  [PUSHER_EVENTS.ANNOUNCEMENT_CREATED, 'pusher:announcement_created'],
  [PUSHER_EVENTS.EMPLOYEE_PROFILE_UPDATED, 'pusher:employee_profile_updated'],
  ['employee_presence_updated', 'pusher:employee_presence_updated'],
  [PUSHER_EVENTS.COMPANY_PROFILE_UPDATED, 'pusher:company_profile_updated'],
]);

/** Some changes come as a broadcast notification, which says in its `type` what happened. */
const BROADCASTS = new Map<unknown, PusherEvent>([
  ['project.member_added', 'pusher:project_event'],
  ['project.member_removed', 'pusher:project_event'],
  ['task.restored', 'pusher:task_updated'],
  ['task_restored', 'pusher:task_updated'],
]);

/** What the name of an event says, where others say it in their fields. */
const MEANT: Record<string, Payload> = {
  reaction_added: { type: 'message_reaction', action: 'add' },
  reaction_removed: { type: 'message_reaction', action: 'remove' },
};

/** What is told on the channel of a chat or a thread is about that one, and need not say so. */
function placeOf(channel: string, { group_id, conversation_id }: Payload): Payload {
  const [, kind, id] = /^private-(group|conversation|thread)_(.+)$/.exec(channel) ?? [];
  if (kind === 'thread') return { thread_id: Number(id) };
  if (!kind || group_id || conversation_id) return {};
  return kind === 'group' ? { group_id: Number(id) } : { conversation_id: id };
}

/** Fires the window event that stands for a server event, if there is one. */
export function relay(event: string, payload: unknown, channel = ''): void {
  const given = normalizePayload(payload) as Payload | undefined;
  const isBroadcast = event === PUSHER_EVENTS.BROADCAST_NOTIFICATION;
  const name = isBroadcast ? BROADCASTS.get(given?.type) : WINDOW_EVENTS.get(event);
  if (!name) return;
  const isProject = name === 'pusher:project_event';
  const detail = {
    ...(isProject && { event: isBroadcast ? given?.type : event }),
    ...given,
    ...placeOf(channel, given ?? {}),
    ...MEANT[event],
  };
  (fire as (name: PusherEvent, detail: unknown) => void)(name, detail);
}
