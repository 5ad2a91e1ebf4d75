import { getChatbotAgent, loadChatbotAgents } from '../requests/chatbot';
import { filled } from './filled';
import { extractForwardedInfo } from './forwarded';
import { hasFile, isBodyFile, mediaOf } from './media';
import { normalizeMentions } from './mentions';
import type { ChatMessage, ThreadSummary } from './message';
import { reactionsOf } from './reactions';
import { nameOf, pictureOf, senderOf } from './sender';
import type { ServerChatMessage, ServerPerson } from './server';
import { formatTime } from './times';

export const DELETED_TEXT = 'This message was deleted';

/** What the server writes in place of a text when only files were sent. */
const PLACEHOLDER =
  /^sent (an?|\d+)\s+(voice( messages?)?|images?|photos?|videos?|files?|attachments?|gifs?|stickers?)\.?$/i;

/** The words of a message; the empty text where the server put a file's key or a placeholder. */
export function visibleMessageText(message: ServerChatMessage): string {
  if (message.is_deleted) return DELETED_TEXT;
  const text = message.message ?? '';
  const isFileOnly = hasFile(message) && (isBodyFile(message) || PLACEHOLDER.test(text.trim()));
  return isFileOnly ? '' : text;
}

function threadOf({ thread_info, thread_id }: ServerChatMessage): ThreadSummary {
  const people = filled(thread_info?.repliers, thread_info?.participants);
  return {
    thread_count: thread_info?.reply_count ?? 0,
    thread_participants: people.map((person) => ({
      id: person.id ?? null,
      name: person.name ?? '',
      avatar: person.profile_image ?? '',
    })),
    thread_last_reply_at: thread_info?.last_reply_at ?? null,
    threadId: thread_id ?? thread_info?.id,
  };
}

/** Name and picture of a chat agent: the message may leave them to the list of agents, which is then loaded. */
function agentOf({ sender, sender_name, sender_id }: ServerChatMessage) {
  const agent = sender?.name || !sender_id ? undefined : getChatbotAgent(Number(sender_id));
  if (!agent && !sender?.name && sender_id) void loadChatbotAgents();
  return {
    name: sender?.name || sender_name || agent?.name || 'Agent',
    avatar:
      sender?.custom_icon_url ||
      sender?.profile_img_url ||
      sender?.profile_image ||
      sender?.icon ||
      agent?.custom_icon_url ||
      agent?.icon ||
      '',
  };
}

const companyOf = ({ sender, company_sender, sender_name, sender_avatar }: ServerChatMessage) => ({
  name: nameOf(sender) || sender_name || company_sender?.name || 'Company',
  avatar: pictureOf(sender) || sender_avatar || company_sender?.profile_img_url || '',
});

function writerOf(message: ServerChatMessage, members?: readonly ServerPerson[]) {
  if (message.sender_type === 'agent') return agentOf(message);
  return message.sender_type === 'company' ? companyOf(message) : senderOf(message, members);
}

/**
 * The record that every list keeps, from any shape in which the server sends a message. The event that carried it may
 * say where it was forwarded from.
 */
export function transformMessage(
  message: ServerChatMessage,
  members?: readonly ServerPerson[],
  event?: Parameters<typeof extractForwardedInfo>[1],
): ChatMessage {
  const { name, avatar } = writerOf(message, members);
  const sender_id = message.sender_id ?? message.sender?.id;
  const mentions_data = normalizeMentions(message.mentions_data) ?? normalizeMentions(message.mentions);
  const text = visibleMessageText(message);
  const media = mediaOf(message);
  const isEmpty = !text.trim() && !hasFile(message);
  return {
    id: String(message.id ?? Date.now()),
    sender_id,
    name,
    avatar,
    time: formatTime(message.created_at),
    created_at: message.created_at ?? new Date().toISOString(),
    ...(mentions_data && { mentions_data }),
    message: text,
    status: message.is_read ? 'read' : message.status || (message.id ? 'delivered' : 'sent'),
    is_edited: message.is_edited ?? false,
    is_deleted: message.is_deleted ?? false,
    ...extractForwardedInfo(message, event),
    reactions: reactionsOf(filled(message.reactions_summary, message.reactions), members),
    ...threadOf(message),
    ...media,
    ...(isEmpty && { __ghost: true }),
  };
}
