import type { Id } from '../../../../bridge';
import type { ServerPerson } from './server';

interface Conversation {
  name: string;
  /** An object key or an address, or empty. */
  avatar: string;
  /** As the server writes it, or empty. */
  lastMessageTime: string;
  /** Absent when everything is read. */
  unreadCount?: number;
  isPinned: boolean;
  isMuted: boolean;
  /** Time and text of the last message that the server's count knew of. Later ones are counted here, each once. */
  countedUntil?: string;
  countedText?: string;
  /** The later messages. */
  counted?: readonly CountedMessage[];
}

export interface CountedMessage {
  id: string;
  /** In milliseconds, by the server's clock; NaN where it told none. */
  moment: number;
}

/** A conversation with one colleague. */
export interface DmConversation extends Conversation {
  type: 'dm';
  id: string;
  /** The colleague. */
  employeeId: number;
  online: boolean;
}

/** A channel. */
export interface GroupConversation extends Conversation {
  type: 'group';
  id: number;
  groupId: number;
  created_by: Id | null | undefined;
  admin_id?: Id | null;
  membership_status: 'active' | 'removed' | 'left' | 'deleted' | (string & {});
  status_changed_at: string | null;
  can_send_message: boolean;
  is_deleted: boolean;
  /** The channel of the whole company. */
  is_general: boolean;
  members?: ServerPerson[];
  is_task?: boolean;
  is_task_chat?: boolean;
  task_id?: Id | null;
  tracker_id?: Id | null;
  tracker_chat_group_id?: Id | null;
  conversation_type?: string;
}

/** A row of the server's list of contacts: a colleague, or a channel. */
export interface ContactRow extends ServerPerson {
  image?: string | null;
  last_message?: string | null;
  last_message_time?: string | null;
  last_message_at?: string | null;
  unread_count?: number;
  online?: boolean;
  is_pinned?: boolean;
  is_muted?: boolean;
}

export interface GroupRow extends Partial<Omit<GroupConversation, 'type' | 'id'>> {
  id: number;
  image?: string | null;
  member_count?: number;
  last_message?: { message?: string | null; created_at?: string | null } | null;
  last_message_at?: string | null;
  unread_count?: number;
  creator_id?: Id | null;
  createdBy?: Id | null;
  is_pinned?: boolean;
  is_muted?: boolean;
  type?: string;
}

const unread = (count: number | undefined) => ({ unreadCount: count && count > 0 ? count : undefined });

export function dmConversationOf(row: ContactRow): DmConversation {
  const time = row.last_message_time || row.last_message_at || '';
  return {
    type: 'dm',
    id: row.id === undefined ? `contact_${row.employee_id}` : String(row.id),
    employeeId: Number(row.id),
    name: row.name || 'Unknown',
    avatar: row.profile_image || row.profile_img_url || row.image || '',
    lastMessageTime: time,
    countedUntil: time,
    countedText: row.last_message || '',
    ...unread(row.unread_count),
    online: row.online ?? false,
    isPinned: row.is_pinned ?? false,
    isMuted: row.is_muted ?? false,
  };
}

export function groupConversationOf(row: GroupRow): GroupConversation {
  const time = row.last_message_at || row.last_message?.created_at || '';
  const { is_task, is_task_chat, task_id, tracker_id, tracker_chat_group_id, conversation_type } = row;
  const is_deleted = row.is_deleted ?? false;
  return {
    type: 'group',
    id: row.id,
    groupId: row.id,
    name: row.name || 'Channel',
    avatar: row.image || '',
    lastMessageTime: time,
    countedUntil: time,
    countedText: row.last_message?.message || '',
    ...unread(row.unread_count),
    created_by: row.created_by || row.creator_id || row.createdBy,
    ...(row.admin_id && { admin_id: row.admin_id }),
    isPinned: row.is_pinned ?? false,
    isMuted: row.is_muted ?? false,
    membership_status: is_deleted ? 'deleted' : (row.membership_status ?? 'active'),
    status_changed_at: row.status_changed_at ?? null,
    can_send_message: !is_deleted && (row.can_send_message ?? true),
    is_deleted,
    is_general: row.is_general === true,
    is_task: is_task || ['task', 'task_chat'].includes(row.type ?? ''),
    is_task_chat,
    task_id,
    tracker_id,
    tracker_chat_group_id,
    conversation_type,
  };
}

/** The chat of a task is listed among the channels and counted with the tasks. */
export const isTaskChatGroup = (group: GroupConversation): boolean =>
  Boolean(
    group.is_task ||
      group.is_task_chat ||
      group.task_id ||
      group.tracker_id ||
      group.tracker_chat_group_id ||
      group.conversation_type === 'task_chat' ||
      group.name.startsWith('Task: '),
  );

const FORMER = new Set(['removed', 'left', 'deleted']);

/** The employee has left the channel or was removed, or it has ended. */
export const isFormer = ({ membership_status, is_deleted }: GroupConversation): boolean =>
  is_deleted || FORMER.has(membership_status);
