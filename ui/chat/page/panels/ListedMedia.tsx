import { filesOf } from '../../data/records/files';
import type { MediaParts } from '../../data/records/message';
import { AttachmentGrid } from '../../messages/attachments/AttachmentGrid';
import { VoiceNotePlayer } from '../../messages/media/voice/VoiceNotePlayer';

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
