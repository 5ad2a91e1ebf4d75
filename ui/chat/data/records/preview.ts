import type { ChatMessage } from './message';

/** One line of a message, as the server writes it for the list of conversations. */
export function previewOf(message: ChatMessage): string {
  const { mentions_data, voiceNote, imageAttachment, videoAttachment, attachments } = message;
  if (message.message.trim()) {
    const names = new Map(mentions_data?.map(({ employee }) => [String(employee?.id), employee?.name]));
    return message.message.replace(/@(\d+)\b/g, (token, id) => (names.get(id) ? `@${names.get(id)}` : token));
  }
  if (attachments && attachments.length > 1) return `Sent ${attachments.length} files`;
  if (voiceNote) return 'Sent a voice message';
  if (videoAttachment) return 'Sent a video';
  return imageAttachment || attachments?.[0]?.type === 'image' ? 'Sent a photo' : 'Sent a file';
}
