import type { MediaParts, MessageAttachment } from '../../data/records/message';
import { AttachmentGrid } from '../../messages/attachments/AttachmentGrid';
import { VoiceNotePlayer } from '../../messages/media/voice/VoiceNotePlayer';

/** The files of a message, in whichever part it has them. The recording has a player of its own. */
export function filesOf(media: MediaParts): MessageAttachment[] {
  const { attachments, imageAttachment, videoAttachment, fileAttachment } = media;
  if (attachments?.length) return attachments;
  if (imageAttachment) return [{ file_url: imageAttachment.src, file_name: '', type: 'image' }];
  if (videoAttachment)
    return [{ file_url: videoAttachment.src, file_name: videoAttachment.fileName, type: 'video' }];
  if (fileAttachment)
    return [{ file_url: fileAttachment.fileUrl, file_name: fileAttachment.fileName, type: 'file' }];
  return [];
}

interface ListedMediaProps {
  media: MediaParts;
  senderName?: string;
  senderAvatar?: string;
  timeLabel?: string;
}

/** What a message holds beside its words. It answers to the pointer where what is around it leads elsewhere. */
export function ListedMedia({ media, ...sender }: ListedMediaProps) {
  const { voiceNote } = media;
  const files = filesOf(media);
  if (!voiceNote && files.length === 0) return null;
  return (
    <div className="pointer-events-auto w-fit max-w-130">
      {voiceNote && (
        <VoiceNotePlayer audioUrl={voiceNote.audioUrl} durationSeconds={voiceNote.durationSeconds} />
      )}
      {files.length > 0 && <AttachmentGrid attachments={files} {...sender} />}
    </div>
  );
}
