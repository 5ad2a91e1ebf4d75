/*
 * Draws what is attached to a message. The list is first cleared of entries without an address,
 * then split into media, which become tiles, and files, which are listed below them. While the
 * message is on its way, only placeholders of the expected number are drawn. The tiles share one
 * state, which says whether the picture or the video viewer is open and at which place, so at most
 * one of the two is open.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { cn } from '../../../core/controls';
import { glide } from '../../../core/theme/motion';
import type { MessageAttachment } from '../../data/records';
import { ShimmerPlaceholder } from '../media/ShimmerPlaceholder';
import { VideoThumbnail } from '../media/video/VideoThumbnail';
import { ImageGallery, VideoGalleryModal } from '../media/viewers';
import { AttachmentImageTile } from './AttachmentImageTile';
import { FileAttachment } from './FileAttachment';
import { fileKindFromName, fileTypeLabel, isFileKind, isLegacyVideoFile, isTextFile } from './file-kinds';
import { scrollToMessageAndFlash } from './jump';
import { TextFilePreview } from './TextFilePreview';

/**
 * The rest is counted on the last tile: of six pictures four are drawn, and the fourth bears +2.
 */
const MOST_TILES = 4;
const GRID = 'mt-2 grid w-75 max-w-full grid-cols-2 gap-1 max-md:w-60';
/**
 * Used for a lone picture and for a lone placeholder, so the size stays when the one takes the
 * place of the other.
 */
const SINGLE = 'size-55 max-md:size-40';

/** Three tiles stand two above one. */
const cellShape = (index: number, count: number): string =>
  count === 3 && index === 2 ? 'col-span-2 aspect-2/1' : 'aspect-square';

export interface AttachmentGridProps {
  attachments: readonly MessageAttachment[];
  /** The message is still on its way. */
  loading?: boolean;
  /** For the head of a thread: at most two small tiles, and no text of files. */
  isSmall?: boolean;
  /** A picture or video was opened. */
  onMediaClick?(): void;
  senderName?: string;
  senderAvatar?: string;
  timeLabel?: string;
  /** With it the viewer leads back to the message. */
  messageId?: string | number;
}

/** What can be shown of a list of attachments. A video that the window cannot play counts as a file. */
function usable(attachments: readonly MessageAttachment[]): MessageAttachment[] {
  // The words "undefined" and "null" are dropped as addresses, since as texts they would pass for
  // one. Whether a video can be played is judged by its name, or by its address if the name is
  // empty. Such an attachment is copied with the type `file`, and the one passed in stays
  // unchanged.
  return attachments
    .filter(({ file_url }) => file_url?.trim() && !/^(undefined|null)$/.test(file_url))
    .map((attachment) =>
      attachment.type === 'video' && isLegacyVideoFile(attachment.file_name || attachment.file_url)
        ? { ...attachment, type: 'file' }
        : attachment,
    );
}

/** The attachments of a message: pictures and videos as tiles, files below them. */
export function AttachmentGrid({ attachments, loading = false, ...rest }: AttachmentGridProps) {
  const shown = usable(attachments);
  // Attachments on their way may have no address yet, and then `usable` leaves none. In that case
  // the full list gives the number: three without an address make three placeholders.
  if (loading)
    return <Placeholders count={Math.min((shown.length ? shown : attachments).length, MOST_TILES)} />;
  const ofType = (wanted: string) => shown.filter(({ type }) => type === wanted);
  // With room for two small tiles, pictures come first and videos take what is left. At full size
  // the order of the message is kept.
  const media = rest.isSmall
    ? [...ofType('image'), ...ofType('video')]
    : shown.filter(({ type }) => !isFileKind(type));
  const files = shown.filter(({ type }) => isFileKind(type));
  // `isAlone` counts files too: one picture beside a document is drawn at the size of a grid tile,
  // not at that of a lone picture.
  return (
    <>
      {media.length > 0 && <MediaTiles media={media} isAlone={shown.length === 1} {...rest} />}
      {files.length > 0 && <FileList files={files} isSmall={rest.isSmall} />}
    </>
  );
}

function Placeholders({ count }: { count: number }) {
  if (count === 0) return null;
  // One placeholder stands outside the grid, in the size of a lone picture.
  if (count === 1) return <ShimmerPlaceholder aria-busy className={`mt-2 max-w-full ${SINGLE}`} />;
  return (
    <div className={GRID} aria-busy>
      {Array.from({ length: count }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: placeholders are all alike
        <ShimmerPlaceholder key={index} className={cellShape(index, count)} />
      ))}
    </div>
  );
}

type MediaTilesProps = Omit<AttachmentGridProps, 'attachments' | 'loading'> & {
  media: readonly MessageAttachment[];
  isAlone: boolean;
};

function MediaTiles({ media, isAlone, isSmall, onMediaClick, messageId, ...sender }: MediaTilesProps) {
  const tiles = useRef<HTMLDivElement>(null);
  // `index` counts within the pictures or within the videos, not within all tiles, because each
  // viewer gets only its own kind.
  const [open, setOpen] = useState<{ type: string; index: number } | null>(null);
  const pictures = media.filter(({ type }) => type === 'image');
  const videos = media.filter(({ type }) => type === 'video');
  const close = () => setOpen(null);
  // For picture, video, picture, the last tile opens the picture viewer at 1, not at 2. The search
  // goes by object, which works because filtering keeps the same objects.
  const openerOf = (attachment: MessageAttachment) => () => {
    const { type } = attachment;
    setOpen({ type, index: (type === 'image' ? pictures : videos).indexOf(attachment) });
    onMediaClick?.();
  };
  // False without a message id. Spreading false adds nothing, so the viewer then gets no
  // `onViewInChat`.
  const viewInChat = messageId !== undefined && {
    onViewInChat() {
      // Looked up from the tiles, which gives the row in which this grid stands.
      const row = tiles.current?.closest('[data-message-id]');
      close();
      // Closing only asks for a new render, so the viewer is still there when `close` returns. The
      // jump waits for the next frame.
      requestAnimationFrame(() => scrollToMessageAndFlash(messageId, row));
    },
  };

  const shown = media.slice(0, isSmall ? 2 : MOST_TILES);
  // What has no tile of its own. Five media make 1 at full size and 3 in the small form.
  const more = media.length - shown.length;
  return (
    <div ref={tiles} className={isSmall ? 'mt-2 flex gap-1' : isAlone ? 'mt-2' : GRID}>
      {shown.map((attachment, index) => {
        const { type, file_url, file_name } = attachment;
        const standsForMore = more > 0 && index === shown.length - 1;
        const overlay = standsForMore && <MoreOverlay count={more} />;
        const isVideo = type === 'video';
        const alone = isVideo ? 'h-36.5 w-65' : SINGLE;
        // A lone tile has a fixed size; otherwise the number of tiles drawn decides, not the
        // number of media. With five, four squares are drawn. The small form overrides both.
        const normal = isAlone ? `max-w-full ${alone}` : cellShape(index, shown.length);
        const shape = isSmall ? 'size-20' : normal;
        // The place serves as key, so the same address may occur twice in a message.
        const tile = { key: index, src: file_url, onClick: openerOf(attachment) };
        return isVideo ? (
          <VideoThumbnail
            {...tile}
            key={tile.key}
            fileName={file_name}
            className={cn(shape, (isSmall || !isAlone) && 'rounded-md')}
          >
            {overlay}
          </VideoThumbnail>
        ) : (
          <AttachmentImageTile
            {...tile}
            key={tile.key}
            alt={standsForMore ? `${file_name} +${more}` : file_name}
            overlay={overlay}
            className={shape}
          />
        );
      })}
      <ImageGallery
        chatViewerLayout
        images={pictures.map(({ file_url, file_name }) => ({ src: file_url, alt: file_name }))}
        isOpen={open?.type === 'image'}
        initialIndex={open?.index}
        onClose={close}
        {...sender}
        {...viewInChat}
      />
      <VideoGalleryModal
        videos={videos.map(({ file_url, file_name }) => ({ src: file_url, fileName: file_name }))}
        isOpen={open?.type === 'video'}
        initialIndex={open?.index}
        onClose={close}
      />
    </div>
  );
}

/**
 * Lets clicks through to the tile beneath, which opens the viewer at its own attachment.
 */
const MoreOverlay = ({ count }: { count: number }): ReactNode => (
  <span className="pointer-events-none absolute inset-0 grid place-items-center bg-black/60 text-xl font-medium text-white">
    +{count}
  </span>
);

/** One file, and the others at the reader's wish. */
function FileList({ files, isSmall }: { files: readonly MessageAttachment[]; isSmall?: boolean }) {
  const [isExpanded, setExpanded] = useState(false);
  const end = useRef<HTMLButtonElement>(null);

  // Once opened, the list pushes its button down, so the button is brought back into sight, and
  // only if it has left it. Closing the list or leaving within the 50 ms cancels that.
  useEffect(() => {
    if (!isExpanded) return;
    const timer = setTimeout(() => end.current?.scrollIntoView({ behavior: glide(), block: 'nearest' }), 50);
    return () => clearTimeout(timer);
  }, [isExpanded]);

  return (
    <>
      {(isExpanded ? files : files.slice(0, 1)).map(({ file_url, file_name }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a message may hold one file twice, and its files stay in order
        <FileEntry key={index} url={file_url} name={file_name} isSmall={isSmall} />
      ))}
      {files.length > 1 && (
        <button
          ref={end}
          type="button"
          className="mt-1.5 block rounded-sm text-sm font-medium text-brand hover:underline"
          onClick={(event) => {
            // Keeps the click from the elements around the list, which may have a use for clicks
            // of their own.
            event.stopPropagation();
            setExpanded(!isExpanded);
          }}
        >
          {isExpanded ? 'Show less' : `+${files.length - 1} more files`}
        </button>
      )}
    </>
  );
}

/** A file of a message, with its text where it is one. */
export function FileEntry({ url, name, isSmall }: { url: string; name?: string; isSmall?: boolean }) {
  // The kind is told from the name alone, which may be missing. A text is shown with its content
  // except in the small form, where it is listed like any other file.
  const type = fileTypeLabel(name);
  return isTextFile(name) && !isSmall ? (
    <TextFilePreview fileUrl={url} fileName={name ?? ''} fileType={type} />
  ) : (
    <FileAttachment fileUrl={url} fileName={name || 'File'} fileType={type} type={fileKindFromName(name)} />
  );
}
