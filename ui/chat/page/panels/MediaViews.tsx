/*
 * Offers the layouts for media shared in a chat: a strip, a grid of pictures, video cards and rows
 * of files. They hold no state: each takes entries that are already chosen and ordered, and
 * reports back through callbacks. Pictures can be opened or followed to their message, and cards
 * and rows lead to the message too. In the strip a video is only a thumbnail, with neither
 * callback.
 */
import { Download, MessageSquareText } from 'lucide-react';
import { Button, FileTypeIcon, IconButton } from '../../../core/controls';
import { downloadWithSaveDialog } from '../../../core/uploads';
import { AttachmentImageTile } from '../../messages/attachments/AttachmentImageTile';
import { VideoThumbnail } from '../../messages/media/video/VideoThumbnail';
import { formatShortDate } from './dates';
import type { MediaEntry } from './media-entries';

interface ViewProps {
  entries: readonly MediaEntry[];
  onGoToMessage(id: string): void;
}

interface PicturesProps extends ViewProps {
  onOpen(picture: MediaEntry): void;
}

/**
 * Takes the callbacks of the list as they are, so both lists can spread them into each picture.
 */
interface PictureProps extends Omit<PicturesProps, 'entries'> {
  entry: MediaEntry;
}

/**
 * The tile and the button are siblings, so a press on "View in chat" does not open the picture as
 * well. The button is invisible until the pointer is over the picture or the keyboard reaches it,
 * yet it can be focused all along.
 */
const Picture = ({ entry, onOpen, onGoToMessage }: PictureProps) => (
  <li className="group relative size-37.5 shrink-0" title={entry.fileName}>
    <AttachmentImageTile
      src={entry.url}
      alt={entry.fileName}
      onClick={() => onOpen(entry)}
      className="size-full rounded-lg"
    />
    <button
      type="button"
      onClick={() => onGoToMessage(entry.messageId)}
      className="absolute inset-x-2 bottom-2 h-7 rounded-md bg-surface px-2 text-xs font-medium whitespace-nowrap opacity-0 shadow-sm transition-opacity group-hover:opacity-100 hover:bg-hover focus-visible:opacity-100"
    >
      View in chat
    </button>
  </li>
);

/** In one row that scrolls to the side. */
export const MediaStrip = ({ entries, ...actions }: PicturesProps) => (
  <ul className="flex gap-2 overflow-x-auto rounded-lg">
    {entries.map((entry) =>
      entry.kind === 'image' ? (
        <Picture key={entry.key} entry={entry} {...actions} />
      ) : (
        <li key={entry.key} className="shrink-0" title={entry.fileName}>
          <VideoThumbnail src={entry.url} fileName={entry.fileName} width={220} height={150} />
        </li>
      ),
    )}
  </ul>
);

/**
 * The kind of an entry is not looked at here, unlike in the strip: whatever is passed is drawn as
 * an image, so the caller must pass pictures only.
 */
export const PictureGrid = ({ entries, ...actions }: PicturesProps) => (
  <ul className="flex flex-wrap gap-2">
    {entries.map((entry) => (
      <Picture key={entry.key} entry={entry} {...actions} />
    ))}
  </ul>
);

/**
 * The line under the name joins sender and date, and drops an empty one together with its dot. The
 * full file name is in the title, since a long one is cut off.
 */
export const VideoCards = ({ entries, onGoToMessage }: ViewProps) => (
  <ul className="flex flex-wrap gap-x-4 gap-y-6">
    {entries.map(({ key, url, fileName, senderName, createdAt, messageId }) => (
      <li key={key} className="w-60">
        <VideoThumbnail src={url} fileName={fileName} width={240} height={150} />
        <p className="mt-2 truncate text-sm font-medium" title={fileName}>
          {fileName}
        </p>
        <p className="truncate text-xs text-faint">
          {[senderName, formatShortDate(createdAt)].filter(Boolean).join(' · ')}
        </p>
        <Button variant="outline" size="sm" className="mt-2" onClick={() => onGoToMessage(messageId)}>
          View in chat
        </Button>
      </li>
    ))}
  </ul>
);

/**
 * Empty parts leave no trace: "Ann" with no date, no size and the ending "pdf" gives "Shared by
 * Ann · PDF". With a date, " on " and the date follow the name.
 */
function aboutFile({ senderName, createdAt, size, ext }: MediaEntry): string {
  const date = formatShortDate(createdAt);
  const shared = `Shared by ${senderName}${date && ` on ${date}`}`;
  return [shared, size, ext.toUpperCase()].filter(Boolean).join(' · ');
}

/**
 * With no entries the list is hidden altogether, or its border would remain as a line. The actions
 * of a row can be seen at all times on narrow screens; from the lg width on they appear under the
 * pointer or when the focus is within the row.
 */
export const FileRows = ({ entries, onGoToMessage }: ViewProps) => (
  <ul className="divide-y divide-line overflow-hidden rounded-lg border border-line empty:hidden">
    {entries.map((entry) => (
      <li
        key={entry.key}
        className="group flex h-15 items-center gap-3 pr-3 pl-4 transition-colors hover:bg-sunken"
      >
        <FileTypeIcon type={entry.ext} width={36} height={36} />
        <div className="min-w-0 flex-1">
          <p className="truncate text-base font-medium" title={entry.fileName}>
            {entry.fileName}
          </p>
          <p className="truncate text-xs text-faint">{aboutFile(entry)}</p>
        </div>
        <span className="flex shrink-0 transition-opacity group-focus-within:opacity-100 group-hover:opacity-100 lg:opacity-0">
          <IconButton label="View in chat" onClick={() => onGoToMessage(entry.messageId)}>
            <MessageSquareText />
          </IconButton>
          <IconButton label="Download" onClick={() => void downloadWithSaveDialog(entry.url, entry.fileName)}>
            <Download />
          </IconButton>
        </span>
      </li>
    ))}
  </ul>
);
