/*
 * Turns a chat record into one line: mentioned ids become names, and the kind and number of files
 * go along to `messageText`.
 */
import type { ChatMessage } from './message';
import { messageText } from './message-text';

function kindOf({
  voiceNote,
  videoAttachment,
  imageAttachment,
  attachments,
}: ChatMessage): string | undefined {
  if (voiceNote) return 'voice';
  if (videoAttachment) return 'video';
  return imageAttachment ? 'image' : attachments?.[0]?.type;
}

/** One line of a message, as the server writes it for the list of conversations. */
export function previewOf(message: ChatMessage): string {
  const { mentions_data, attachments } = message;
  const names = new Map(mentions_data?.map(({ employee }) => [String(employee?.id), employee?.name]));
  const text = message.message.replace(/@(\d+)\b/g, (token, id) =>
    names.get(id) ? `@${names.get(id)}` : token,
  );
  return messageText(text, kindOf(message), attachments?.length);
}
