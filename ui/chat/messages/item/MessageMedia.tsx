/*
 * Draws what a message carries besides its text: link cards, a voice note with its transcript, and
 * files, pictures or videos. A list of attachments goes to the grid; without one, and without a
 * voice note, the message's single file, image and video fields are used instead. Opening a
 * picture or video reports through `onOpen`, by which the row puts its floating tools away.
 */
import { PartErrorBoundary } from '../../../core/boundaries';
import { Dots } from '../../../core/controls';
import { nameInAddress } from '../../data/records/file-names';
import { AttachmentGrid, FileEntry } from '../attachments/AttachmentGrid';
import { FileAttachment } from '../attachments/FileAttachment';
import { isLegacyVideoFile, isTextFile } from '../attachments/file-kinds';
import { LinkPreview } from '../attachments/LinkPreview';
import { TextFilePreview } from '../attachments/TextFilePreview';
import { ImageAttachment } from '../media/ImageAttachment';
import { VideoThumbnail } from '../media/video/VideoThumbnail';
import { VoiceNotePlayer } from '../media/voice/VoiceNotePlayer';
import type { MessageContent } from './content';
import { linksIn } from './links';
import type { MessageItemProps } from './types';

/**
 * Upper limit of link cards for one message; further links stay in the text without a card.
 */
const MOST_CARDS = 2;

interface MessageMediaProps {
  message: MessageItemProps;
  content: MessageContent;
  /** The words of the voice note; nothing while they are being written down. */
  transcript?: string | null;
  /** A picture or video was opened. */
  onOpen(): void;
}

/** What a message holds beside its text. */
export function MessageMedia({ message, content, transcript, onOpen }: MessageMediaProps) {
  const { voiceNote, uploading = false } = message;
  // With five links found, the first two become cards. `linksIn` does not run at all where links
  // are not shown. Each address is also the React key of its card, so the list has to be free of
  // duplicates.
  const links = content.showsLinks ? linksIn(message.message ?? '').slice(0, MOST_CARDS) : [];
  // Every card has its own boundary, so one that fails leaves the others standing. A voice note
  // rules out the single fields but not the grid, so a note and a list of attachments can appear
  // together.
  return (
    <>
      {links.map((link) => (
        <PartErrorBoundary key={link} what="preview" of={link}>
          <LinkPreview url={link} isUnasked={!content.opensLinks} />
        </PartErrorBoundary>
      ))}
      {voiceNote && (
        <VoiceNotePlayer
          audioUrl={voiceNote.audioUrl}
          autoLoad={message.isNew || message.uploading}
          durationSeconds={voiceNote.durationSeconds}
        />
      )}
      {transcript !== undefined && <Transcript text={transcript} />}
      {content.attachments.length > 0 ? (
        <AttachmentGrid
          attachments={content.attachments}
          loading={uploading}
          onMediaClick={onOpen}
          senderName={message.name}
          senderAvatar={message.avatar}
          timeLabel={message.time}
          messageId={message.id}
        />
      ) : (
        !voiceNote && <SingleMedia message={message} onOpen={onOpen} />
      )}
    </>
  );
}

/**
 * Mounted once a transcript was asked for, so the undefined case does not arrive here. The test is
 * for null and not for falsiness: an empty string is a finished result and must not bring back the
 * dots.
 */
function Transcript({ text }: { text: string | null }) {
  return (
    <p className="mt-1.5 flex max-w-115 items-center gap-2.5 border-l-2 border-line pl-3 text-sm text-quiet wrap-anywhere">
      {text === null ? (
        <>
          <Dots className="size-4 text-brand" />
          Transcribing...
        </>
      ) : (
        <em>{text}</em>
      )}
    </p>
  );
}

/** The one file of a message that has no list of them. */
function SingleMedia({ message, onOpen }: Pick<MessageMediaProps, 'message' | 'onOpen'>) {
  const {
    fileAttachment: file,
    imageAttachment: image,
    videoAttachment: video,
    uploading,
    onImageClick,
  } = message;
  // An empty file name falls through to the address, so the kind can still be told from `src`. The
  // value is undefined when there is no video, which is why both uses below test `video` first.
  const isPlayable = video && !isLegacyVideoFile(video.fileName || video.src);
  // The blocks are independent, not alternatives: a message with both a file and an image set
  // shows both. A video takes exactly one of two forms, a plain file entry for legacy kinds or a
  // thumbnail that opens large.
  return (
    <>
      {file &&
        (isTextFile(file.fileName) ? (
          <TextFilePreview fileUrl={file.fileUrl} fileName={file.fileName} fileType={file.fileType} />
        ) : (
          <FileAttachment {...file} />
        ))}
      {video && !isPlayable && (
        <FileEntry url={video.src} name={video.fileName || nameInAddress(video.src)} />
      )}
      {image && (
        <div className="mt-2">
          <ImageAttachment
            src={image.src}
            alt={image.alt}
            width={image.width}
            height={image.height}
            loading={uploading}
            onClick={() => {
              // The tools are put away before the click handler runs, so that neither bar nor menu
              // is left over the picture. `onImageClick` may be missing; the tools close all the
              // same.
              onOpen();
              onImageClick?.();
            }}
          />
        </div>
      )}
      {video && isPlayable && (
        <div className="mt-2">
          <VideoThumbnail
            src={video.src}
            fileName={video.fileName}
            loading={uploading}
            width={260}
            height={146}
            onLightboxOpen={onOpen}
          />
        </div>
      )}
    </>
  );
}
