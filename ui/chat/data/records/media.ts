/*
 * Works out which files a server's message holds and as what each is shown. A file may stand in
 * the list, in the message's own address or in its body, and any of these addresses may need
 * unwrapping first. `mediaOf` tries a recording, a video, the list, a picture and a plain file in
 * that order, and the first that fits ends the search. `filesIn` uses the same readers but gives
 * one flat list without recordings.
 */
import {
  cleanFileName,
  extensionOf,
  fileIconKind,
  isStoredFile,
  isUnshownPicture,
  isVoiceName,
  nameInAddress,
  uploadedName,
} from './file-names';
import type { MediaParts, MessageAttachment } from './message';
import type { ServerAttachment, ServerChatMessage } from './server';
import { formatDuration, formatLongDate, wholeSeconds } from './times';

const MEDIA_TYPES = new Set('image photo video file pdf voice audio attachment'.split(' '));
const PICTURE = /^(jpg|jpeg|png|gif|webp|svg|bmp|ico|avif)$/;
/**
 * "webm" is not here, as it may be a film: it counts as speech only by its type or a name such as
 * "voice_1.webm".
 */
const SPEECH = /^(m4a|ogg|opus)$/;

/** What an attachment of no particular type is by its name. */
const TYPE_BY_NAME: readonly [type: string, extension: RegExp][] = [
  ['image', /^(jpg|jpeg|png|gif|webp|svg|bmp)$/],
  ['video', /^(mp4|mov|avi|mkv|webm)$/],
  ['audio', /^(mp3|wav|ogg|m4a|aac|flac)$/],
  ['pdf', /^pdf$/],
];

/** The attachments of a server's record, which come as a list or as its JSON text. */
export function readAttachments(given: unknown): ServerAttachment[] {
  if (Array.isArray(given)) return given;
  if (typeof given !== 'string') return [];
  try {
    const read: unknown = JSON.parse(given);
    // A single object becomes a list of one and a list stays as it is; JSON that is a number, a
    // text or null gives no attachments.
    return typeof read === 'object' && read !== null ? [read].flat() : [];
  } catch {
    return [];
  }
}

/** Some servers put the JSON text of a file, or of a list of them, where the address of one belongs. */
const unwrapped = (address: string): string =>
  (/^\s*[[{]/.test(address) && readAttachments(address)[0]?.file_url) || address;

const sourceOf = ({ file_url, url, file_path }: ServerAttachment): string =>
  file_url || url || file_path || '';

/** Whether the server says that there is a file, readable or not. */
export function hasFile({ file_url, file_path, file_name, attachments, type }: ServerChatMessage): boolean {
  // A list counts from its first entry. As text it must be longer than two characters, so that
  // "[]" counts as none.
  const hasAttachments = (attachments?.length ?? 0) > (typeof attachments === 'string' ? 2 : 0);
  return Boolean(file_url || file_path || file_name || hasAttachments || MEDIA_TYPES.has(type ?? ''));
}

/** The body of a message with a file, where it is that file's key or address. */
function fileInBody({
  message = '',
  type = '',
  file_url,
  file_path,
  attachments,
}: ServerChatMessage): string {
  const body = message.trim();
  const isOnly = !file_url && !file_path && readAttachments(attachments).length === 0;
  // Where the server names no other file, one word with a slash can be nothing else.
  const isFile = isStoredFile(body) || (isOnly && /^\S+\/\S+$/.test(body));
  return MEDIA_TYPES.has(type) && isFile ? body : '';
}

/**
 * Tells that the body is a file's address and not words to be read.
 */
export const isBodyFile = (message: ServerChatMessage): boolean => fileInBody(message) !== '';

const isVoiceType = (type: string | undefined): boolean => type === 'voice' || type === 'audio';

const isSpeech = (entry: ServerAttachment): boolean =>
  isVoiceType(entry.type) || isVoiceName(entry.file_name) || SPEECH.test(extensionOf(sourceOf(entry)));

function voiceNoteOf(message: ServerChatMessage, own: string, spoken?: ServerAttachment) {
  const { type, file_name } = message;
  if (!spoken && !isVoiceType(type) && !isVoiceName(file_name) && !SPEECH.test(extensionOf(own)))
    return undefined;
  // The listed recording goes first, then the message's own address, then its body.
  const audioUrl = unwrapped(spoken ? sourceOf(spoken) : '') || own || fileInBody(message);
  // Without an address there is nothing to play, so `mediaOf` goes on to the other parts.
  if (!audioUrl) {
    console.error('[VOICE HANDLER] No recording in message', message.id, type, file_name);
    return undefined;
  }
  // The recording's own length goes before the message's. Where neither is known,
  // `durationSeconds` is left out.
  const seconds = wholeSeconds(spoken?.duration) ?? wholeSeconds(message.duration);
  const duration = formatDuration(seconds);
  return { audioUrl, duration, ...(seconds !== undefined && { durationSeconds: seconds }) };
}

function videoOf({ type, file_name }: ServerChatMessage, own: string, entries: ServerAttachment[]) {
  const entry = entries.find((one) => one.type === 'video');
  const src = own || unwrapped(entry ? sourceOf(entry) : '');
  // The type is enough, else the name decides: "clip.MOV" has the extension "mov", whose icon is
  // that of a video.
  const isVideo = type === 'video' || fileIconKind(file_name || src) === 'video';
  if (!src || !isVideo) return undefined;
  // The name is tested as it came, since cleaning would turn "[null]" into "null" and show that as
  // a name.
  const isNamed = file_name && file_name !== 'null' && file_name !== '[null]';
  return { src, fileName: isNamed ? cleanFileName(file_name) : nameInAddress(src) };
}

function fileOf({ file_name, created_at }: ServerChatMessage, fileUrl: string) {
  // A missing name is taken from the address without its leading digits: "docs/1700_plan.pdf"
  // gives "plan.pdf", and the type reads "PDF".
  const fileName = cleanFileName(file_name) || uploadedName(fileUrl);
  return {
    fileName,
    fileSize: '0 KB',
    fileType: extensionOf(fileUrl).toUpperCase() || 'FILE',
    fileDate: formatLongDate(created_at),
    type: fileIconKind(fileName),
    fileUrl,
  };
}

function attachmentOf(entry: ServerAttachment): MessageAttachment {
  const file_url = unwrapped(sourceOf(entry));
  const given = cleanFileName(entry.file_name || entry.name);
  const file_name = given || uploadedName(file_url);
  // "scan.heic" becomes a file even when the server calls it an image. No pattern in
  // `TYPE_BY_NAME` matches it, so it stays one.
  const type = isUnshownPicture(file_name) ? 'file' : entry.type || entry.file_type || 'file';
  const isVague = type === 'file' || type === 'attachment';
  const extension = extensionOf(file_name);
  // Only a vague type is replaced by what the name tells: "a.PNG" sent as "file" becomes "image",
  // while a type such as "video" is kept.
  const byName = isVague && TYPE_BY_NAME.find(([, extensions]) => extensions.test(extension));
  const { file_size } = entry;
  return { file_url, file_name, type: byName ? byName[0] : type, ...(file_size && { file_size }) };
}

/** Every file that came with a message, as a list of what was shared has them: there a song is a file like others. */
export function filesIn(message: ServerChatMessage): MessageAttachment[] {
  const { type, file_type, file_name, deleted_at, is_deleted } = message;
  const listed = readAttachments(message.attachments);
  const only = { type: file_type ?? type, file_name, file_url: message.file_url || message.file_path };
  // A message without any file still makes one entry here, with an empty address, which the filter
  // below drops.
  const files = listed.length > 0 ? listed : [{ ...only, file_url: only.file_url || fileInBody(message) }];
  return is_deleted || deleted_at || type === 'voice'
    ? []
    : files
        .map(attachmentOf)
        .filter((file) => file.file_url && file.type !== 'voice' && !isVoiceName(file.file_name));
}

/** Decides as which part of a message its files are shown. */
export function mediaOf(message: ServerChatMessage): MediaParts {
  if (message.is_deleted || !hasFile(message)) return {};
  const { type } = message;
  const entries = readAttachments(message.attachments);
  const own = unwrapped(message.file_url || message.file_path || '');

  // The recording must be looked for before the video and the list, or it would be shown as a file
  // among the others.
  const spoken = entries.find(isSpeech);
  const voiceNote = voiceNoteOf(message, own, spoken);
  if (voiceNote) {
    // Compared by identity, which works because both come from the same reading of the list;
    // reading the JSON again would make new objects.
    const others = entries.filter((entry) => entry !== spoken);
    return { voiceNote, ...(others.length > 0 && { attachments: others.map(attachmentOf) }) };
  }

  const attachments = entries.length > 0 ? { attachments: entries.map(attachmentOf) } : {};
  const videoAttachment = videoOf(message, own, entries);
  if (videoAttachment) return { videoAttachment, ...attachments };
  // With a list, the message's own address is used only for a recording or a video.
  if (entries.length > 0) return attachments;

  const source = own || fileInBody(message);
  if (!source) return {};
  const isPicture = type === 'image' || type === 'photo' || PICTURE.test(extensionOf(source));
  // A picture that cannot be shown goes on to the plain file below, where it can be saved.
  if (isPicture && !isUnshownPicture(message.file_name || source))
    return { imageAttachment: { src: source, alt: 'Attached image', width: 100, height: 100 } };
  return { fileAttachment: fileOf(message, source) };
}
