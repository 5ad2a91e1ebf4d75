/*
 * Draws one search result as a card: sender, time, the words around the match, the files, and
 * where it was written. The raw search result supplies the sender, the origin and the match, while
 * a transformed record of the same message supplies the files and the line for a message without
 * matching words. The only action is onOpen.
 */
import { Clock } from 'lucide-react';
import { AvatarWithFallback } from '../../../core/images';
import { formatMessageTime } from '../../../core/time';
import { filesOf } from '../../data/records/files';
import { lineOf } from '../../data/records/line';
import { transformMessage } from '../../data/records/transform-message';
import { matchIn } from '../../data/requests/match-in';
import { type ChatSearchResult, originOf } from '../../data/requests/search-result';
import { AttachmentImageTile } from '../../messages/attachments/AttachmentImageTile';
import { FileAttachment } from '../../messages/attachments/FileAttachment';
import { fileTypeLabel } from '../../messages/attachments/file-kinds';
import { VideoThumbnail } from '../../messages/media/video/VideoThumbnail';

interface FoundMessageProps {
  message: ChatSearchResult;
  query: string;
  onOpen(): void;
}

/** A message that was found, with what matched. The whole card leads to it. */
export function FoundMessage({ message, query, onOpen }: FoundMessageProps) {
  // The first of the three that is there wins, and a message with none of them is shown as from
  // "Unknown".
  const sender = message.sender_info ?? message.employee_sender ?? message.company_sender;
  const name = sender?.name ?? 'Unknown';
  const origin = originOf(message);
  // For "weir" in "The weir stands." the parts are "The ", "weir" and " stands.", and the middle
  // one is marked. When both of the first two are empty, the line made from the record takes their
  // place.
  const [before, match, after] = matchIn(message, query);
  const record = transformMessage(message);
  // The button fills the card and the content lies over it without taking the pointer, so a click
  // on the text falls through to the button. The files are inert as well, which keeps their own
  // controls out of the tab order.
  return (
    <li className="relative py-3.5">
      <button
        type="button"
        aria-label={`Show the message of ${name} in the chat`}
        onClick={onOpen}
        className="ring-inside absolute -inset-x-2.5 inset-y-0 rounded-lg transition-colors hover:bg-hover"
      />
      <div className="pointer-events-none relative flex gap-3">
        <AvatarWithFallback src={sender?.profile_image} name={name} size={32} radius={16} />
        <div className="min-w-0 flex-1">
          <p className="flex items-baseline justify-between gap-3">
            <span className="truncate text-base font-semibold">{name}</span>
            <time className="flex shrink-0 items-center gap-1 text-xs text-faint">
              <Clock className="size-3" />
              {formatMessageTime(message.created_at)}
            </time>
          </p>
          <p className="mt-0.5 line-clamp-2 text-sm wrap-anywhere text-quiet">
            {before || match ? before : lineOf(record)}
            <mark className="bg-transparent font-semibold text-ink">{match}</mark>
            {after}
          </p>
          <div inert className="mt-2 flex flex-wrap gap-1.5 empty:hidden">
            {filesOf(record).map(({ file_url, file_name, type }) => {
              // Pictures and videos get a preview from their address. Anything else gets a tile
              // with a name and a type label, and "File" stands in for an empty name.
              if (type === 'image')
                return (
                  <AttachmentImageTile key={file_url} src={file_url} alt={file_name} className="size-25" />
                );
              if (type === 'video')
                return (
                  <VideoThumbnail key={file_url} src={file_url} fileName={file_name} className="h-25 w-44" />
                );
              return (
                <FileAttachment
                  key={file_url}
                  fileName={file_name || 'File'}
                  fileType={fileTypeLabel(file_name)}
                />
              );
            })}
          </div>
          {origin && (
            <p className="mt-1.5 truncate text-xs text-faint">
              in {origin.type === 'group' ? 'Channel:' : 'DM with:'} {origin.name}
            </p>
          )}
        </div>
      </div>
    </li>
  );
}
