/** The rows of messages that the server does not have yet. */
import { formatInZone, getActiveTimezone, nowIso } from '../../../core/time';
import type {
  ChatMessage,
  MediaParts,
  MessageAttachment,
  SendMessageOptions,
  UploadedAttachment,
} from './message';
import { formatDuration, formatTime, wholeSeconds } from './times';

export interface Author {
  id: number;
  name?: string;
  avatar?: string;
}

/**
 * The types that a row on its way keeps in its list; others, such as "audio", are listed as
 * "file".
 */
const LISTED = new Set(['image', 'video', 'pdf']);

const attachment = (file_url: string, file_name: string, type = 'file'): MessageAttachment => ({
  file_url,
  file_name,
  type: LISTED.has(type) ? type : 'file',
});

const picture = (src: string) => ({ src, alt: 'Attached image', width: 238, height: 232 });

/**
 * The first picture is also given as the single image, while the list still holds it.
 */
function severalFiles(files: readonly UploadedAttachment[]): MediaParts {
  const image = files.find(({ type }) => type === 'image');
  return {
    attachments: files.map(({ keyPath, fileName, type }) => attachment(keyPath, fileName, type)),
    ...(image && { imageAttachment: picture(image.keyPath) }),
  };
}

/** How the files of a message look while it is on its way. */
export function sentMedia(options: SendMessageOptions = {}): MediaParts {
  const { attachments, keyPath, fileName, type = 'file', previewUrl, durationSeconds } = options;
  // A list goes before a single key; with neither, the message is words alone and has no media.
  if (attachments?.length) return severalFiles(attachments);
  if (!keyPath) return {};
  if (type === 'image') {
    // The same source goes into both parts, because `filesOf` reads the list and leaves the single
    // image aside when there is one.
    const source = previewUrl || keyPath;
    return {
      imageAttachment: picture(source),
      attachments: [attachment(source, fileName || 'image.jpg', 'image')],
    };
  }
  if (type === 'video') {
    const name = fileName || 'video.mp4';
    return {
      videoAttachment: { src: keyPath, fileName: name },
      attachments: [attachment(keyPath, name, 'video')],
    };
  }
  if (type === 'voice' || type === 'audio') {
    // Only a voice message keeps its length and plays from its preview; other audio plays from its
    // key, with no length known.
    const seconds = type === 'voice' ? wholeSeconds(durationSeconds) : undefined;
    const audioUrl = (type === 'voice' && previewUrl) || keyPath;
    const voiceNote = { audioUrl, duration: formatDuration(seconds) };
    return { voiceNote: seconds === undefined ? voiceNote : { ...voiceNote, durationSeconds: seconds } };
  }
  const name = fileName || 'file';
  const fileDate = formatInZone(new Date(), getActiveTimezone(), {});
  return {
    fileAttachment: { fileName: name, fileSize: '0 KB', fileType: type, fileDate, type, fileUrl: keyPath },
    attachments: [attachment(keyPath, name)],
  };
}

/**
 * The id must not be a positive whole number as text, since that marks a row which the server
 * knows. One moment serves both time fields, so that they agree.
 */
function rowOf(id: string, { id: sender_id, name = '', avatar = '' }: Author, message: string): ChatMessage {
  const created_at = nowIso();
  return {
    id,
    sender_id,
    name: name || 'You',
    message,
    avatar,
    time: formatTime(created_at),
    created_at,
    // The employee need not watch a message on its way.
    status: 'sent',
    is_edited: false,
    is_deleted: false,
    reactions: [],
    isNew: true,
  };
}

/**
 * The text and options are kept as they were given, so that a refused message can be sent again
 * with the same files and mentions.
 */
export const pendingMessage = (
  id: string,
  author: Author,
  messageText: string,
  options: SendMessageOptions = {},
): ChatMessage => ({
  ...rowOf(id, author, messageText),
  ...(options.mentions?.length && {
    mentions_data: options.mentions.map(({ userId, userName }) => ({
      type: 'user',
      employee: { id: userId, name: userName },
      is_in_group: true,
    })),
  }),
  ...sentMedia(options),
  _resendArgs: { messageText, options },
});

/** What is shown of a file while it uploads. */
export interface Upload {
  kind: 'image' | 'video' | 'file' | 'audio';
  fileName?: string;
  text?: string;
  previewUrl?: string;
  files?: { previewUrl?: string; name: string; type: string }[];
  durationSeconds?: number;
}

/**
 * Several files are shown as a list whatever the kind is; with one file or none, the kind decides.
 */
function uploadingMedia({
  kind,
  fileName,
  previewUrl = '',
  files = [],
  durationSeconds,
}: Upload): MediaParts {
  if (files.length > 1)
    return {
      attachments: files.map((file) => ({
        file_url: file.previewUrl ?? '',
        file_name: file.name,
        type: file.type,
      })),
    };
  // The picture comes from the first file's preview, and is empty until there is one.
  if (kind === 'image')
    return {
      imageAttachment: { src: files[0]?.previewUrl ?? '', alt: 'Uploading...', width: 100, height: 100 },
    };
  if (kind === 'audio') {
    const seconds = wholeSeconds(durationSeconds);
    const voiceNote = { audioUrl: previewUrl, duration: formatDuration(seconds) };
    return { voiceNote: seconds === undefined ? voiceNote : { ...voiceNote, durationSeconds: seconds } };
  }
  // A video ends here too: until it is uploaded it is shown as a file with an empty address, so
  // there is nothing to play or open.
  const name = fileName || (kind === 'video' ? 'Uploading video...' : 'Uploading...');
  const shown = { fileSize: '0 KB', fileType: kind, fileDate: '', type: kind, fileUrl: '' };
  return { fileAttachment: { fileName: name, ...shown } };
}

/**
 * The status must follow the row's fields, as `rowOf` sets "sent" and the later value wins. No
 * `_resendArgs` are kept at this stage.
 */
export const uploadingMessage = (id: string, author: Author, upload: Upload): ChatMessage => ({
  ...rowOf(id, author, upload.text ?? ''),
  ...uploadingMedia(upload),
  status: 'sending',
  uploading: true,
});
