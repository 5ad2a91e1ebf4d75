import type { Id } from '../../../../bridge';
import type { TimelinePerson } from './server';

/**
 * `queued` waits for the network, `sending` is on its way or still uploads, `error` was refused and can be sent
 * again. The others are the server's.
 */
export type MessageStatus =
  'queued' | 'sending' | 'retrying' | 'error' | 'sent' | 'delivered' | 'read' | (string & {});

/** A message as every list keeps and every view draws it. */
export interface ChatMessage extends ThreadSummary, Partial<ForwardedInfo>, MediaParts {
  /** The server's, a positive whole number as text; anything else marks a row that the server does not know yet. */
  id: string;
  /**
   * The id under which the row was first shown, where that was another one. `rowKeyOf` reads it: a row keeps its
   * place and what is open in it while its message gets the server's id.
   */
  rowKey?: string;
  /** Tells it from a `SystemMessage`. */
  type?: undefined;
  sender_id?: Id;
  name: string;
  /** An object key or an address, or empty. */
  avatar: string;
  /** The time of day, as it is shown. */
  time: string;
  created_at: string;
  mentions_data?: MentionData[];
  message: string;
  status: MessageStatus;
  is_edited: boolean;
  is_deleted: boolean;
  reactions: MessageReaction[];
  /** There is nothing to show: the list leaves the row out. */
  __ghost?: boolean;
  /** Sent or received while the chat was open. */
  isNew?: boolean;
  /** Its file is still uploading. */
  uploading?: boolean;
  /** What was asked to be sent, so that it can be sent again. */
  _resendArgs?: { messageText: string; options?: SendMessageOptions };
}

/** A reply in a thread is a message as those of a chat are. */
export type ThreadReply = ChatMessage;

/** What a message shows of the thread below it. */
export interface ThreadSummary {
  thread_count?: number;
  thread_participants?: ThreadParticipant[];
  thread_last_reply_at?: string | null;
  threadId?: Id;
}

export interface ThreadParticipant {
  id: Id | null;
  name: string;
  avatar: string;
}

/** At most one of the single parts, or the list. */
export interface MediaParts {
  fileAttachment?: FileAttachment;
  voiceNote?: VoiceNote;
  videoAttachment?: VideoAttachment;
  imageAttachment?: ImageAttachment;
  attachments?: MessageAttachment[];
}

export interface FileAttachment {
  fileName: string;
  fileSize: string;
  fileType: string;
  fileDate: string;
  /** The kind of its icon. */
  type: string;
  fileUrl: string;
}

export interface VoiceNote {
  audioUrl: string;
  /** Minutes and seconds, "1:05". */
  duration: string;
  /** Whole seconds, where the length is known. */
  durationSeconds?: number;
}

export interface VideoAttachment {
  src: string;
  fileName: string;
}

export interface ImageAttachment {
  src: string;
  alt: string;
  width: number;
  height: number;
}

export interface MessageAttachment {
  file_url: string;
  file_name: string;
  /** "image", "video", "audio", "pdf", "file", or what the server calls it. */
  type: string;
  /** Bytes, where the server tells. */
  file_size?: number | string;
}

export interface MessageReaction {
  emoji: string;
  count: number;
  reacted_by_me?: boolean;
  custom_emoji?: string | null;
  users: ReactionUser[];
}

export interface ReactionUser {
  id?: Id;
  name: string;
  avatar: string;
}

export interface MentionData {
  /** "all" mentions everybody in the channel. */
  type?: 'all' | 'user' | (string & {});
  /** What stands in place of "@all". */
  display_text?: string;
  employee?: { id?: Id; name?: string; email?: string; profile_image?: string | null };
  position_start?: number;
  position_end?: number;
  is_in_group?: boolean;
}

export interface ForwardedInfo {
  isForwarded: true;
  forwardedCaption: string | null;
  forwardedFrom: ForwardedFrom;
}

export interface ForwardedFrom {
  messageId: Id | null;
  senderName: string | null;
  senderId: Id | null;
  senderAvatar: string | null;
  groupName: string | null;
  groupId: Id | null;
  originalMessage: string | null;
}

/** What the composer gives along with the text. */
export interface SendMessageOptions {
  mentions?: { userName: string; userId: Id }[];
  /** The object key of the one uploaded file. */
  keyPath?: string;
  fileName?: string;
  /** Its kind; "attachment" with several files, nothing for a plain text. */
  type?: 'image' | 'video' | 'audio' | 'voice' | 'file' | 'pdf' | 'attachment' | 'mixed';
  /** Bytes. */
  fileSize?: number;
  /** Shows the file while it is only on this computer. */
  previewUrl?: string;
  durationSeconds?: number;
  /** The uploaded files, if there are several. */
  attachments?: UploadedAttachment[];
}

export interface UploadedAttachment {
  keyPath: string;
  fileName: string;
  type: string;
  fileSize?: number;
}

/** A line about the channel itself, between its messages. */
export interface SystemMessage {
  id: string;
  type: 'system';
  /** "member_added", "group_name_updated" … */
  message_type: string;
  message: string;
  created_at: string;
  time: string;
  actor: TimelinePerson | null;
  target_employee: TimelinePerson | null;
  metadata?: Record<string, unknown> | null;
  target_member_id?: Id;
}

/** What stands in a chat, in the order of `created_at`. */
export type TimelineItem = ChatMessage | SystemMessage;

export const isSystemMessage = (item: TimelineItem): item is SystemMessage => item.type === 'system';

/** Stays the same while a message that was sent here gets the server's id. */
export const rowKeyOf = (item: TimelineItem): string =>
  (isSystemMessage(item) ? undefined : item.rowKey) ?? item.id;
