/*
 * Translates events of the realtime service into events of the window, so that listeners need not
 * know channels or the server's varying names. `relay` normalizes the payload, looks up the window
 * event by the event's name or, for a broadcast notification, by the payload's `type`, and ends
 * there if neither table has it. Otherwise it adds to the payload what only the channel or the
 * event's name tells, and fires the result once.
 */
import { fire, type WindowEvents } from '../events';
import { normalizePayload } from '../request';
import type {
  ActivityEvent,
  AnnouncementEvent,
  EmployeePresenceEvent,
  EmployeeProfileEvent,
} from './payloads';
import type { Resumed } from './resume';

type Payload = Record<string, unknown>;

/**
 * Merges these names into the shared interface, which makes `fire` and `listen` know their
 * details. It has no effect at run time.
 */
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

/**
 * Takes in the names that other modules merge into the interface. A table entry with an undeclared
 * name therefore does not compile.
 */
type PusherEvent = Extract<keyof WindowEvents, `pusher:${string}`>;

/**
 * Several server names may lead to one window event, as `message.read` and `message_read` do.
 * Where the difference matters, as between an added and a removed reaction, the detail has to
 * carry it.
 */
const WINDOW_EVENTS = new Map<string, PusherEvent>([
  ['incoming_message', 'pusher:incoming_message'],
  ['new_chat_notification', 'pusher:incoming_message'],
  ['new_message', 'pusher:new_message'],
  ['message_edited', 'pusher:message_edited'],
  ['message_deleted', 'pusher:message_deleted'],
  ['message_pinned', 'pusher:message_pinned'],
  ['message_unpinned', 'pusher:message_unpinned'],
  ['message_read', 'pusher:message_read'],
  ['message.read', 'pusher:message_read'],
  ['message_unread', 'pusher:message_unread'],
  ['message.unread', 'pusher:message_unread'],
  ['chat.unread.sync', 'pusher:unread_sync'],
  ['chat_unread_sync', 'pusher:unread_sync'],
  ['message_event', 'pusher:message_event'],
  ['reaction_added', 'pusher:message_event'],
  ['reaction_removed', 'pusher:message_event'],
  ['thread_created', 'pusher:thread_created'],
  ['thread_reply', 'pusher:thread_reply'],
  ['thread_notification', 'pusher:thread_notification'],
  ['mention_notification', 'pusher:mention_notification'],
  ['reaction_notification', 'pusher:reaction_notification'],
  ['group_notification', 'pusher:group_notification'],
  ['pusher_internal:member_removed', 'pusher:member_removed'],
  ['TaskAssigned', 'pusher:task_assigned'],
  ['TaskCreated', 'pusher:task_created'],
  ['task.updated', 'pusher:task_updated'],
  ['task.deleted', 'pusher:task_deleted'],
  ['task.member.changed', 'pusher:task_member_changed'],
  ['new_task_message', 'pusher:new_task_message'],
  ['task_chat_cleared', 'pusher:task_chat_cleared'],
  ['project.created', 'pusher:project_event'],
  ['project.updated', 'pusher:project_event'],
  ['project.members_changed', 'pusher:project_event'],
  ['project.deleted', 'pusher:project_event'],
  ['new_activity', 'pusher:new_activity'],
  ['announcement_created', 'pusher:announcement_created'],
  ['employee_profile_updated', 'pusher:employee_profile_updated'],
  ['employee_presence_updated', 'pusher:employee_presence_updated'],
  ['company_profile_updated', 'pusher:company_profile_updated'],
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
  // `private-conversation_dm_3_7` gives `conversation` and `dm_3_7`. Other names, such as
  // `private-message_reaction.3`, do not match and leave `kind` undefined.
  const [, kind, id] = /^private-(group|conversation|thread)_(.+)$/.exec(channel) ?? [];
  // Comes before the check below, so a thread's id is added even when the payload names its group
  // or conversation.
  if (kind === 'thread') return { thread_id: Number(id) };
  // One of the two is enough: a message that names its conversation must not get a group as well.
  if (!kind || group_id || conversation_id) return {};
  // Group ids become numbers, while a conversation's id is text like `dm_3_7` and would turn into
  // NaN.
  return kind === 'group' ? { group_id: Number(id) } : { conversation_id: id };
}

/** Fires the window event that stands for a server event, if there is one. */
export function relay(event: string, payload: unknown, channel = ''): void {
  const given = normalizePayload(payload) as Payload | undefined;
  const isBroadcast = event === 'Illuminate\\Notifications\\Events\\BroadcastNotificationCreated';
  const name = isBroadcast ? BROADCASTS.get(given?.type) : WINDOW_EVENTS.get(event);
  if (!name) return;
  const isProject = name === 'pusher:project_event';
  // Later spreads win. The payload may replace the project event's name, but not the thread id
  // taken from the channel, nor the `type` and `action` that a reaction's name stands for.
  const detail = {
    ...(isProject && { event: isBroadcast ? given?.type : event }),
    ...given,
    ...placeOf(channel, given ?? {}),
    ...MEANT[event],
  };
  // The name is known only at run time, so the compiler cannot pair it with its detail. Nothing
  // here checks the payload's fields.
  (fire as (name: PusherEvent, detail: unknown) => void)(name, detail);
}
