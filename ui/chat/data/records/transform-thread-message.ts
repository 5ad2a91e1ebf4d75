import { isBodyFile, mediaOf } from './media';
import { pictureOf } from './sender';
import type { ServerChatMessage, ServerThreadReply } from './server';
import type { ThreadReply } from './thread';
import { formatTime } from './times';
import { DELETED_TEXT } from './transform-message';

/** The record that the threads keep of a reply. */
export function transformThreadMessage(reply: ServerThreadReply): ThreadReply {
  const { sender_info, employee_info, employee, user, created_at } = reply;
  const sender = sender_info ?? reply.sender ?? employee_info ?? employee ?? user;
  const written = {
    id: String(reply.id),
    sender_id: reply.sender_id,
    name:
      sender?.name || reply.sender_name || reply.employee_name || reply.user_name || reply.name || 'Unknown',
    time: formatTime(created_at),
    created_at,
    avatar: pictureOf(sender) || reply.profile_image || reply.avatar || '',
    online: true,
  };
  if (reply.is_deleted || reply.deleted_at) {
    const deleted = { status: 'read', is_edited: false, is_deleted: true, mentions_data: [] };
    return { ...written, ...deleted, message: DELETED_TEXT };
  }
  const message = reply as ServerChatMessage;
  const media = mediaOf(message);
  // The length of a recording may come ready to be shown.
  if (media.voiceNote && typeof reply.duration === 'string') media.voiceNote.duration = reply.duration;
  return {
    ...written,
    message: isBodyFile(message) ? '' : (reply.message ?? ''),
    status: 'sent',
    is_edited: reply.is_edited ?? false,
    is_deleted: false,
    mentions_data: Array.isArray(reply.mentions_data) ? reply.mentions_data : [],
    reactions_summary: reply.reactions_summary ?? [],
    ...media,
  };
}
