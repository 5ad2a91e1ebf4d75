import type { Id } from '../../../../bridge';
import type { ServerPerson } from './server';

interface Conversation {
  name: string;
  /** An object key or an address, or empty. */
  avatar: string;
  lastMessage: string;
  /** As the server writes it, or empty. */
  lastMessageTime: string;
  /** Absent when everything is read. */
  unreadCount?: number;
  isPinned: boolean;
  isMuted: boolean;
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
