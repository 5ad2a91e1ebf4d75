import type { Id } from '../../../../bridge';
import type { ServerAttachment } from './server';

/** A message that somebody pinned; one message can be pinned by several people. */
export interface PinnedMessage {
  id: string;
  messageId: string;
  message: string;
  senderName: string;
  senderAvatar: string;
  timestamp: string;
  /** The name of who pinned it. */
  pinnedBy: string;
  pinnedById?: Id;
  pinnedAt: string;
  isDeleted: boolean;
  isEdited?: boolean;
  type?: string;
  fileUrl?: string;
  attachments?: ServerAttachment[];
}
