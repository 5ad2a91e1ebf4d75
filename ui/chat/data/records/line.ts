import { withMentionNames } from '../../../core/text/mentions';
import { contentsOf } from './files';
import type { ChatMessage, MentionData } from './message';

const KINDS: Record<string, string> = {
  image: 'photo',
  video: 'video',
  voice: 'voice message',
  audio: 'voice message',
};

/** A text with the names of those whom its message lists as mentioned, or a word for the others. */
export function withNames(text: string, mentions: readonly MentionData[] = [], unknown?: string): string {
  const names = new Map(mentions.map(({ employee }) => [String(employee?.id), employee?.name]));
  return withMentionNames(text, (id) => names.get(id) || unknown);
}

/** One line that stands for a whole message: what was written, else what was sent, by the kind of the file. */
export function lineOf(
  message: Pick<ChatMessage, 'message' | 'mentions_data'> & Partial<ChatMessage>,
): string {
  const text = withNames(message.message, message.mentions_data).trim();
  if (text) return text;
  const files = contentsOf(message);
  return files.length > 1 ? `Sent ${files.length} files` : `Sent a ${KINDS[files[0]?.type ?? ''] ?? 'file'}`;
}
