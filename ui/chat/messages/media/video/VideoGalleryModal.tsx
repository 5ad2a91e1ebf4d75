/*
 * Lays a message's videos out in a full viewer with one player, turn buttons and a strip of
 * thumbnails. The position is the one state that all of them follow: turning or pressing a
 * thumbnail changes it, and the source, name and download follow from it. The player is keyed by
 * position, so a turn discards the old one together with its error state and any repaired address.
 */
import { Download, X } from 'lucide-react';
import { useImageUrl } from '../../../../core/images';
import { downloadWithSaveDialog } from '../../../../core/uploads';
import { displayFileName } from '../file-name';
import { usePosition } from '../viewer/use-position';
import { Thumbnail, TurnButtons, ViewerButton, ViewerFrame } from '../viewer/ViewerFrame';
import { PlayGlyph, VideoFrame } from './VideoFrame';
import { VideoPlayer } from './VideoPlayer';

export interface GalleryVideo {
  /** Key or address. */
  src: string;
  /**
   * Also reaches the player, where an ending of ".mov" decides how a refused video is repaired.
   * Without it, the last part of the address serves as the name.
   */
  fileName?: string;
}

export interface VideoGalleryModalProps {
  videos: readonly GalleryVideo[];
  /** The video to begin with. */
  initialIndex?: number;
  /**
   * Called by the close button and by a press on the bare area beside the player; a press on the
   * player or a turn button has another target and does not count. The frame gets it too.
   */
  onClose(): void;
}

/** The videos of a message, one at a time. Only the one that is shown is loaded. */
export function VideoGalleryModal({ videos, initialIndex = 0, onClose }: VideoGalleryModalProps) {
  const { position, setPosition, turn } = usePosition(videos.length, initialIndex);
  // With an empty list, or a position past its end, the source is empty and the name falls back to
  // "video.mp4".
  const { src = '', fileName } = videos[position] ?? {};
  const name = displayFileName(fileName, src) || 'video.mp4';
  const isOneOfMany = videos.length > 1;
  const download = () => void downloadWithSaveDialog(src, name);
  return (
    <ViewerFrame label="Videos" onClose={onClose} onTurn={turn} className="bg-black">
      <header className="z-sticky flex h-17 shrink-0 items-center justify-end gap-1 px-4">
        {isOneOfMany && (
          <span className="pointer-events-none absolute inset-x-0 text-center text-sm tabular-nums">
            {position + 1} / {videos.length}
          </span>
        )}
        <ViewerButton label="Download video" onClick={download}>
          <Download className="size-4.5" />
        </ViewerButton>
        <ViewerButton label="Close" title="Close (Esc)" onClick={onClose}>
          <X className="size-4.5" />
        </ViewerButton>
      </header>
      {/* biome-ignore lint/a11y: the same as the button above, for a pointer */}
      <div
        className="relative grid min-h-0 flex-1 place-items-center px-22"
        onClick={({ target, currentTarget }) => target === currentTarget && onClose()}
      >
        <div className="relative grid aspect-video max-h-full w-full max-w-256 place-items-center overflow-hidden rounded-lg bg-black">
          <VideoPlayer key={position} src={src} fileName={name} onDownload={download} />
        </div>
        {isOneOfMany && <TurnButtons what="video" onTurn={turn} />}
      </div>
      <div className="z-sticky mx-auto my-5 flex min-h-18 max-w-4/5 shrink-0 gap-2 overflow-x-auto p-1">
        {isOneOfMany &&
          videos.map((video, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a message may hold one video twice, and its videos stay in order
            <Thumbnail key={index} isActive={index === position} onClick={() => setPosition(index)}>
              <ThumbnailFrame src={video.src} />
              <span className="absolute grid size-6 place-items-center rounded-full bg-black/50">
                <PlayGlyph className="ml-px size-3" />
              </span>
            </Thumbnail>
          ))}
      </div>
    </ViewerFrame>
  );
}

/**
 * Draws nothing until there is an address. The address is also the key, so a new one starts with a
 * hidden frame instead of keeping the shown state of the last.
 */
function ThumbnailFrame({ src }: { src: string }) {
  const url = useImageUrl(src);
  return url && <VideoFrame key={url} url={url} />;
}
