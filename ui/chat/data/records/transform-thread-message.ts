/*
 * Turns a reply as the server sends it into the chat's own message record. The sender is settled
 * first, then the fields that deleted and living replies share, and only a living reply goes on to
 * its text, media, mentions and reactions.
 */
import { filled } from './filled';
import { mediaOf } from './media';
import { normalizeMentions } from './mentions';
import type { ChatMessage } from './message';
import { reactionsOf } from './reactions';
import { pictureOf } from './sender';
import type { ServerChatMessage, ServerThreadReply } from './server';
import { formatTime } from './times';
import { DELETED_TEXT, visibleMessageText } from './transform-message';

/** The record that the threads keep of a reply. */
export function transformThreadMessage(reply: ServerThreadReply): ChatMessage {
  const { sender_info, employee_info, employee, user, created_at = '' } = reply;
  const sender = sender_info ?? reply.sender ?? employee_info ?? employee ?? user;
  // An empty name is passed over like a missing one, whereas the sender above is the first that is
  // not null, even if it carries no name.
  const name =
    sender?.name || reply.sender_name || reply.employee_name || reply.user_name || reply.name || 'Unknown';
  const avatar = pictureOf(sender) || reply.profile_image || reply.avatar || '';
  const sender_id = reply.sender_id ?? sender?.id;
  const written = {
    id: String(reply.id),
    sender_id,
    name,
    time: formatTime(created_at),
    created_at,
    avatar,
    is_edited: false,
    reactions: [],
  };
  // Returns before the content is read, so that nothing of a deleted reply's text, files or
  // reactions gets into the record.
  if (reply.is_deleted || reply.deleted_at)
    return { ...written, status: 'read', is_deleted: true, message: DELETED_TEXT };
  const message = reply as ServerChatMessage;
  const media = mediaOf(message);
  // The length of a recording may come ready to be shown.
  if (media.voiceNote && typeof reply.duration === 'string') media.voiceNote.duration = reply.duration;
  return {
    ...written,
    message: visibleMessageText(message),
    status: 'sent',
    is_edited: reply.is_edited ?? false,
    is_deleted: false,
    mentions_data: normalizeMentions(reply.mentions_data),
    reactions: reactionsOf(filled(reply.reactions_summary, reply.reactions)),
    ...media,
  };
}
