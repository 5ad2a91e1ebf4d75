/*
 * Decides how large a file may be and under which content type it is stored. The size check goes
 * by the declared type alone, whereas the content type also draws on the file name, so a nameless
 * kind of video can fall under the general limit and still be stored as video.
 */
import { DEFAULT_FILE_SIZE_LIMITS } from '../config';

const MIB = 1_048_576;

const { MAX_IMAGE, MAX_VIDEO, MAX_VOICE, MAX_FILE } = DEFAULT_FILE_SIZE_LIMITS;

const SIZE_RULES = {
  image: { label: 'Image', limit: MAX_IMAGE },
  video: { label: 'Video', limit: MAX_VIDEO },
  audio: { label: 'Audio', limit: MAX_VOICE },
  file: { label: 'File', limit: MAX_FILE },
};

/**
 * Takes the part before the slash: `image/png` gives `image`, while an empty type or
 * `application/pdf` gives `file`.
 */
export function getFileType({ type }: File): keyof typeof SIZE_RULES {
  const [kind] = type.toLowerCase().split('/');
  return kind === 'image' || kind === 'video' || kind === 'audio' ? kind : 'file';
}

/**
 * Returns silently up to and including the limit and throws a readable message above it.
 */
export function validateFileSize(file: File): void {
  const { label, limit } = SIZE_RULES[getFileType(file)];
  if (file.size <= limit) return;
  const size = (file.size / MIB).toFixed(2);
  throw new Error(`${label} size (${size}MB) exceeds maximum allowed size of ${Math.round(limit / MIB)}MB`);
}

const CONTENT_TYPES = new Map([
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['gif', 'image/gif'],
  ['webp', 'image/webp'],
  ['pdf', 'application/pdf'],
  ['doc', 'application/msword'],
  ['docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['mp3', 'audio/mpeg'],
  ['m4a', 'audio/mp4'],
  ['mp4', 'video/mp4'],
]);

/**
 * The order matters: MOV overrides even a declared type, a declared type beats the extension, and
 * the extension is the last resort.
 */
export function getContentType({ name, type }: File): string {
  const lowerName = name.toLowerCase();
  // Without a dot `lastIndexOf` gives -1, so the slice starts at 0 and the whole name is looked
  // up.
  const extension = lowerName.slice(lowerName.lastIndexOf('.') + 1);
  // Players refuse the type of a MOV file, yet play what is in it.
  if (extension === 'mov' || type === 'video/quicktime') return 'video/mp4';
  if (type) return type;
  // WebM holds sound or video under one extension, so the start of the name decides:
  // `voice-123.webm` is audio.
  if (extension === 'webm') return /^voice[_-]/.test(lowerName) ? 'audio/webm' : 'video/webm';
  return CONTENT_TYPES.get(extension) ?? 'application/octet-stream';
}
