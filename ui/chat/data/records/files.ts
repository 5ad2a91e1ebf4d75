import { isOfDevice, uploadedName } from './file-names';
import type { MediaParts, MessageAttachment } from './message';

const pictureName = (source: string): string => (isOfDevice(source) ? 'image.png' : uploadedName(source));

/** The files of a message as one list, whichever way it has them. Its recording is none of them: that has a player. */
export function filesOf({
  attachments,
  imageAttachment,
  videoAttachment,
  fileAttachment,
}: MediaParts): MessageAttachment[] {
  if (attachments?.length) return attachments;
  const files: MessageAttachment[] = [];
  const add = (type: string, file_url: string, file_name: string) =>
    files.push({ type, file_url, file_name });
  if (imageAttachment) add('image', imageAttachment.src, pictureName(imageAttachment.src));
  if (videoAttachment) add('video', videoAttachment.src, videoAttachment.fileName || 'video.mp4');
  if (fileAttachment) add('file', fileAttachment.fileUrl, fileAttachment.fileName || 'file');
  return files;
}

/** Everything that a message holds beside its words: its recording, and its files. */
export function contentsOf(media: MediaParts): MessageAttachment[] {
  const { audioUrl } = media.voiceNote ?? {};
  if (audioUrl === undefined) return filesOf(media);
  const extension = audioUrl.includes('.m4a') ? 'm4a' : 'webm';
  return [
    { type: 'voice', file_url: audioUrl, file_name: `voice_message.${extension}` },
    ...filesOf(media).filter(({ file_url }) => file_url !== audioUrl),
  ];
}
