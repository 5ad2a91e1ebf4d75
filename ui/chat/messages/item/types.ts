import type { RefObject } from 'react';
import type { Id } from '../../../../bridge';
import type { ChatMessage } from '../../data/records';
import type { GroupMember, MentionTarget } from '../text/people';

export interface AgentTarget {
  name: string;
  slug: string;
  /** An object key or an address, or empty. */
  avatar: string;
}

/** What can be done with a message. What is left out is not offered. */
export interface MessageActions {
  onReplyInThread?(): void;
  onPin?(): void;
  onUnpin?(): void;
  /** The editor stays open when it fails or returns false. */
  onEdit?(text: string): unknown;
  onDelete?(): unknown;
  onForward?(): void;
  onReact?(emoji: string, customEmoji?: string): unknown;
  onRemoveReaction?(emoji: string): unknown;
  onResend?(): void;
}

/**
 * One message: its record, with what its list knows of it. A row is drawn again only when one of these is another
 * one, so a list keeps its callbacks: fresh ones at each pass would draw every row anew.
 */
export interface MessageItemProps extends MessageActions, Partial<Omit<ChatMessage, 'id'>> {
  id: Id;
  opacity?: number;
  /** Where it stands, as drafts name it. */
  chat?: string;
  hasThreadDraft?: boolean;
  isPinned?: boolean;
  isPinnedByMe?: boolean;
  isOwnMessage?: boolean;
  /** The session's employee, when left out. */
  currentUserId?: Id;
  currentUserName?: string;
  /** The employee may not act on messages here. */
  hideActions?: boolean;
  isThreadMessage?: boolean;
  hideThreads?: boolean;
  groupMembers?: readonly GroupMember[];
  /** It continues what its sender has written just before. */
  isGrouped?: boolean;
  isNextGrouped?: boolean;
  imageViewerOpen?: boolean;
  /** Its ground reaches to both edges of the list. */
  hoverFullBleed?: boolean;
  /** It is where a jump has led. */
  highlighted?: boolean;
  /** Whose right edge the menu keeps to, and by how many pixels. */
  messageOptionsBoundaryRef?: RefObject<HTMLElement | null>;
  messageOptionsBoundaryInset?: number;
  onImageClick?(): void;
  onAvatarClick?(person: MentionTarget): void;
  onMentionClick?(person: MentionTarget): void;
  onAgentClick?(agent: AgentTarget): void;
}
