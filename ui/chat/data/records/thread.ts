import type { Id } from '../../../../bridge';
import type { MediaParts, MentionData, MessageReaction, MessageStatus, SendMessageOptions } from './message';

/** A reply in a thread, as its panel draws it. */
export interface ThreadReply extends MediaParts {
  id: string;
  /** The id under which the row was first shown, where that was another one. */
  rowKey?: string;
  sender_id?: Id;
  name: string;
  time: string;
  created_at?: string;
  message: string;
  avatar: string;
  online: boolean;
  status: MessageStatus;
  is_edited: boolean;
  is_deleted?: boolean;
  mentions_data?: MentionData[];
  reactions?: MessageReaction[];
  isNew?: boolean;
  uploading?: boolean;
  /** What was asked to be sent, so that it can be sent again. */
  _resendArgs?: { messageText: string; options?: SendMessageOptions };
}
