import type { Id } from '../../../../bridge';
import type { ServerAttachment, ServerMessage, ServerPerson } from './payloads';

/**
 * A message as the server sends it, in an answer or an event. It comes in many shapes: `transformMessage` accepts
 * them all. Ids come as numbers or text, and any field may be missing.
 */
export interface ServerChatMessage extends ServerMessage {
  /** "agent", "company", else an employee. */
  sender_type?: string;
  sender?: ServerPerson & { custom_icon_url?: string | null; icon?: string | null; slug?: string | null };
  employee_sender?: ServerPerson | null;
  sender_info?: ServerPerson | null;
  company_sender?: ServerPerson | null;
  user_name?: string;
  employee_name?: string;
  profile_image?: string | null;
  avatar?: string | null;
  /** Seconds. */
  duration?: number | null;
  is_read?: boolean;
  status?: string;
  is_edited?: boolean;
  deleted_at?: string | null;
  file_type?: string;
  file_size?: number | string;
  is_thread?: boolean;
  has_thread?: boolean;
  thread_info?: ServerThreadInfo | null;
  reactions_summary?: ServerReaction[];
  reactions?: ServerReaction[];
  mentions_data?: unknown;
  mentions?: unknown;
  is_forwarded?: boolean | 0 | 1;
  caption?: string | null;
  forwarded_from?: ServerForwardedFrom | null;
  forwarded_from_message_id?: Id | null;
  forwarded_from_sender?: ServerPerson | null;
  forwarded_from_sender_id?: Id | null;
  forwarded_from_group?: { id?: Id; name?: string } | null;
  forwarded_from_group_id?: Id | null;
}

/** A pinned message, with who pinned it. */
export interface ServerPin extends ServerChatMessage {
  message_id?: Id;
  pinned_by?: ServerPerson;
  pinned_at?: string;
}

/** What a message tells of the thread below it. */
export interface ServerThreadInfo {
  id?: Id;
  reply_count?: number;
  participant_count?: number;
  last_reply_at?: string | null;
  repliers?: ServerPerson[];
  participants?: ServerPerson[];
}

export interface ServerReaction {
  emoji: string;
  custom_emoji?: string | null;
  count?: number;
  reacted_by_me?: boolean;
  users?: ServerReactor[];
  employees?: ServerReactor[];
}

export interface ServerReactor extends ServerPerson {
  user_id?: Id;
  first_name?: string;
  custom_emoji?: string | null;
  employee?: ServerPerson;
  user?: ServerPerson;
  sender?: ServerPerson;
  reactor?: ServerPerson;
}

export interface ServerForwardedFrom {
  message_id?: Id;
  sender?: ServerPerson | null;
  group?: { id?: Id; name?: string } | null;
  original_message?: string | null;
}

/** A reply in a thread, as the server sends it. */
export interface ServerThreadReply extends Omit<ServerChatMessage, 'id' | 'duration'> {
  id: Id;
  employee_info?: ServerPerson | null;
  employee?: ServerPerson | null;
  user?: ServerPerson | null;
  name?: string;
  /** Seconds, or ready to be shown. */
  duration?: number | string | null;
}

/** A thread of a channel or a conversation, as the server sends it. */
export interface ThreadInfo {
  id: Id;
  parent_message_id: Id;
  parent_message?: ServerChatMessage | null;
  reply_count?: number;
  unread_count?: number;
  last_reply_at?: string | null;
  latest_reply?: { created_at?: string } | null;
  repliers?: ServerPerson[];
  participants?: ServerPerson[];
  latest_replies?: ServerThreadReply[];
  participant_employees?: ServerPerson[];
  created_at?: string;
}

/** A line about a channel itself, as it stands among the messages of a page. */
export interface ServerSystemMessage {
  id: Id;
  type?: string;
  message_type: string;
  message: string;
  created_at: string;
  actor: TimelinePerson | null;
  target_employee: TimelinePerson | null;
  metadata?: Record<string, unknown> | null;
}

export interface TimelinePerson {
  id: Id;
  name: string;
  profile_image: string | null;
}

export type { ServerAttachment, ServerPerson };
