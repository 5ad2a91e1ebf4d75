/**
 * What the realtime events of the chats carry, as the server sends it: any field may be missing, and ids come as numbers
 * or text. The names are the server's.
 */
import type { Id } from '../../../../bridge';
import { buildDmConversationId } from '../../../core/realtime';
import { getSessionEmployee } from '../../../core/session';

declare module '../../../core/events' {
  interface WindowEvents {
    'pusher:incoming_message': IncomingMessageEvent;
    'pusher:new_message': NewMessageEvent;
    'pusher:message_edited': MessageEditedEvent;
    'pusher:message_deleted': MessageDeletedEvent;
    'pusher:message_pinned': PinEvent;
    'pusher:message_unpinned': PinEvent;
    'pusher:message_read': MessageReadEvent;
    'pusher:message_unread': MessageUnreadEvent;
    'pusher:unread_sync': UnreadSyncEvent;
    'pusher:message_event': ReactionEvent;
    'pusher:thread_created': ThreadEvent;
    'pusher:thread_reply': ThreadEvent;
    'pusher:thread_notification': ThreadEvent;
    'pusher:mention_notification': IncomingMessageEvent;
    'pusher:reaction_notification': ReactionNotificationEvent;
    'pusher:group_notification': GroupEvent;
    'pusher:member_removed': Record<string, unknown>;
    'pusher:task_chat_cleared': TaskChatClearedEvent;
  }
}

export interface ServerPerson {
  id?: Id;
  employee_id?: Id;
  name?: string;
  user_name?: string;
  employee_name?: string;
  full_name?: string;
  profile_image?: string | null;
  profile_image_url?: string | null;
  profile_img_url?: string | null;
  avatar?: string | null;
  /** No member of the channel any longer. */
  is_removed?: boolean;
}

/** The chat that an event is about: a channel's group, else a conversation ("dm_3_7", "group_12"). */
export interface InChat {
  group_id?: Id | null;
  conversation_id?: Id | null;
  conversation_type?: string;
}

export interface ServerAttachment {
  file_url?: string;
  url?: string;
  file_path?: string;
  key_path?: string;
  file_name?: string;
  name?: string;
  type?: string;
  file_type?: string;
  file_size?: number | string;
  duration?: number;
}

/** The fields by which an event's message finds its chat. The chat declares the rest of the record. */
export interface ServerMessage {
  id?: number;
  type?: string;
  message?: string;
  sender_id?: Id;
  employee_id?: Id;
  receiver_id?: Id | null;
  group_id?: Id | null;
  thread_id?: Id | null;
  parent_message_id?: Id | null;
  sender?: ServerPerson;
  sender_name?: string;
  sender_avatar?: string | null;
  from_name?: string;
  file_url?: string;
  file_path?: string;
  file_name?: string;
  attachments?: ServerAttachment[] | string;
  created_at?: string;
  is_deleted?: boolean;
}

export interface NewMessageEvent extends InChat {
  message?: ServerMessage;
  message_id?: Id;
  /** Of a reply in a thread. */
  thread_id?: Id | null;
  parent_message_id?: Id | null;
  sender_id?: Id;
  sender?: ServerPerson;
  sender_name?: string;
  content?: string;
  message_preview?: string;
  timestamp?: string;
}

/** A message in any chat of the employee, or one that mentions them; with `is_task` in a task's chat. */
export interface IncomingMessageEvent extends NewMessageEvent {
  id?: Id;
  receiver_id?: Id | null;
  sender_avatar?: string | null;
  sender_profile_img_url?: string | null;
  is_task?: boolean;
  task_id?: Id;
  taskId?: Id;
  task?: { id?: Id };
}

export interface MessageEditedEvent extends InChat {
  id?: Id;
  message_id?: Id;
  new_content?: string;
  new_message?: string;
  message?: string;
  sender_id?: Id;
  user_id?: Id;
  created_at?: string;
  edited_at?: string;
  updated_at?: string;
}

export interface MessageDeletedEvent extends InChat {
  id?: Id;
  message_id?: Id;
  sender_id?: Id;
  deleted_by?: Id;
  user_id?: Id;
  created_at?: string;
  file_url?: string;
  attachments?: ServerAttachment[];
}

/** The chat of a task was emptied, for the employee or for everybody. */
export interface TaskChatClearedEvent {
  group_id?: Id;
  task_id?: Id;
  /** Every message up to this one is gone. */
  cleared_before_id?: Id;
}

export interface PinEvent extends InChat {
  pinned_message_id?: Id;
  message_id?: Id;
  message?: ServerMessage;
  pinned_at?: string;
  pinned_by?: ServerPerson;
  unpinned_by?: ServerPerson;
  user_id?: Id;
  employee_id?: Id;
}

export interface MessageReadEvent extends InChat {
  message_id?: Id;
}

export interface MessageUnreadEvent extends InChat {
  chat_type?: 'dm' | 'group';
}

/** Something was read in another window or on another device. */
export interface UnreadSyncEvent {
  scope?: 'group' | 'dm' | 'thread' | 'all';
  employee_id?: Id;
  group_id?: Id;
  partner_id?: Id;
}

export interface ReactionEvent extends InChat {
  type?: string;
  message_id?: Id;
  user_id?: Id;
  user_name?: string;
  user_avatar?: string | null;
  user_profile_image?: string | null;
  emoji?: string;
  custom_emoji?: string | null;
  action?: 'add' | 'update' | 'remove';
  timestamp?: string;
}

/** The same as an entry of the employee's activity. */
export interface ReactionActivity extends ReactionEvent {
  reactor_id?: Id;
  reactor_name?: string;
  reactor_avatar?: string | null;
  reactor_profile_image?: string | null;
}

/** Somebody reacted to a message of the employee. */
export interface ReactionNotificationEvent extends ReactionEvent {
  message_preview?: string;
  task_id?: Id;
  /** Of a reply, which is read in its thread. */
  thread_id?: Id;
}

export interface ThreadEvent extends InChat {
  type?: string;
  thread_id?: Id;
  thread?: { group_id?: Id };
  parent_message_id?: Id;
  parentMessageId?: Id;
  parent_message_sender_id?: Id;
  parent_sender_id?: Id;
  parent_message?: ServerMessage;
  reply_id?: Id;
  reply?: ServerMessage;
  message?: ServerMessage;
  message_preview?: string;
  reply_count?: number;
  started_by?: ServerPerson;
  creator?: ServerPerson;
  created_by_user?: ServerPerson;
  sender?: ServerPerson;
  sender_id?: Id;
  sender_name?: string;
  user?: ServerPerson;
  user_id?: Id;
  created_by?: Id;
  created_by_name?: string;
  last_reply_at?: string;
  timestamp?: string;
  created_at?: string;
}

/** A reply in an open thread was edited, taken back or reacted to. */
export interface ThreadReactionEvent {
  reply_id?: Id;
  message_id?: Id;
  id?: Id;
  message?: string;
  new_content?: string;
  reply_count?: number;
  action?: 'added' | 'updated' | 'removed';
  reaction?: { emoji?: string; custom_emoji?: string | null };
  emoji?: string;
  custom_emoji?: string | null;
  reactor?: ServerPerson;
  user?: ServerPerson;
}

/** A change of a channel: its members, name or picture, its creation or end. */
export interface GroupEvent {
  type: string;
  group_id: Id;
  group_name?: string;
  new_name?: string;
  old_name?: string;
  profile_img_url?: string | null;
  updated_fields?: string[];
  added_members?: (ServerPerson & { member_name?: string })[];
  member_id?: Id;
  member_name?: string;
  left_member_id?: Id;
  left_member_name?: string;
  removed_member_id?: Id;
  removed_member_name?: string;
  added_by?: Id;
  added_by_name?: string;
  removed_by?: Id;
  removed_by_name?: string;
  updated_by?: Id;
  updated_by_name?: string;
  deleted_by?: Id;
  deleted_by_name?: string;
  created_by_name?: string;
  actor_id?: Id;
  actor_name?: string;
  actor?: ServerPerson;
  timestamp?: string;
  created_at?: string;
  updated_at?: string;
  message?: string;
  metadata?: Record<string, unknown>;
}

/**
 * The chat that an event is about: a channel by its group's id, else a conversation by its key, "dm_3_7". Some events name
 * a chat by a number alone: that of the channel, or of the colleague.
 */
export function chatOf({ group_id, conversation_id, conversation_type }: InChat): {
  groupId?: number;
  conversationId?: string;
} {
  const named = String(conversation_id ?? '');
  const [, kind, id] = /^(group_)?(\d+)$/.exec(named) ?? [];
  const groupId = Number(group_id) || (kind || conversation_type === 'group' ? Number(id) : 0);
  if (groupId) return { groupId };
  if (id) return { conversationId: buildDmConversationId(getSessionEmployee()?.id ?? 0, Number(id)) };
  return named ? { conversationId: named } : {};
}
