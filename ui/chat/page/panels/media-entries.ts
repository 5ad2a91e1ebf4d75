/** What was shared in a chat: each picture, video and file by itself, whichever message it came with. */

import { plainLetters } from '../../../core/text';
import { formatFileSize } from '../../../core/toast';
import type { MediaMessage } from '../../data/media-lists';
import { extensionOf } from '../../data/records/file-names';
import { filesIn } from '../../data/records/media';
import { senderOf } from '../../data/records/sender';
import { instantOf } from '../../data/records/times';

export interface MediaEntry {
  key: string;
  messageId: string;
  kind: 'image' | 'video' | 'file';
  /** Key or address. */
  url: string;
  fileName: string;
  /** In small letters; "file" for a name without one. */
  ext: string;
  /** Ready to be shown, where the server tells. */
  size?: string;
  senderName: string;
  senderAvatar: string;
  createdAt: string;
}

const sizeOf = (bytes: number): string | undefined => (bytes ? formatFileSize(bytes, 1) : undefined);

export function messageToMediaEntries(message: MediaMessage): MediaEntry[] {
  const { name, avatar } = senderOf(message);
  return filesIn(message).map(
    ({ file_url, file_name: fileName, type, file_size = message.file_size }, index) => {
      return {
        key: `${message.id} ${index}`,
        messageId: String(message.id),
        kind: type === 'image' || type === 'video' ? type : 'file',
        url: file_url,
        fileName,
        ext: extensionOf(fileName) || 'file',
        size: sizeOf(Number(file_size)),
        senderName: name,
        senderAvatar: avatar,
        createdAt: message.created_at ?? '',
      };
    },
  );
}

export type MediaOrder = 'Newest' | 'Oldest';

/** The entries of several lists, each once, whose file or sender has these words in the name. */
export function arrangedMedia(
  messages: readonly MediaMessage[],
  search: string,
  order: MediaOrder,
): MediaEntry[] {
  const words = plainLetters(search.trim());
  const entries = new Map(messages.flatMap(messageToMediaEntries).map((entry) => [entry.key, entry]));
  const direction = order === 'Newest' ? -1 : 1;
  return [...entries.values()]
    .filter(({ fileName, senderName }) =>
      [fileName, senderName].some((name) => plainLetters(name).includes(words)),
    )
    .sort((one, other) => direction * (instantOf(one.createdAt) - instantOf(other.createdAt)));
}
