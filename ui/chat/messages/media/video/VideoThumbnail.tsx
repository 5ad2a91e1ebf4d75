/*
 * Shows a video as a tile that opens a lightbox when pressed. A frame of the video is mounted only
 * while the tile is near the screen and an address is known; otherwise a camera icon stands in.
 * Scrolling away therefore removes the video element, whose ref lets go of its download, so a long
 * chat does not hold one for every tile.
 */
import { Video } from 'lucide-react';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { cn, Dots } from '../../../../core/controls';
import { useImageUrl } from '../../../../core/images';
import { VideoLightbox } from '../viewers';
import { PlayGlyph, VideoFrame } from './VideoFrame';

interface VideoThumbnailProps {
  /** Key or address. */
  src: string;
  fileName?: string;
  /** The message is still on its way. */
  loading?: boolean;
  /** Pixels; left out, the classes tell. */
  width?: number;
  height?: number;
  /** Takes the press in place of the tile's own player. */
  onClick?(): void;
  onLightboxOpen?(): void;
  className?: string;
  /** Lies over the tile. */
  children?: ReactNode;
}

/** Whether the element is on the screen or close to it. */
function useOnScreen() {
  const element = useRef<HTMLButtonElement>(null);
  const [isOnScreen, setOnScreen] = useState(false);
  // Observes once, which suffices because the button lives as long as the tile. While the message
  // is loading there is no tile, so the effect does not run before there is a button to observe.
  useEffect(() => {
    if (!element.current) return;
    // The margin of 100 pixels lets a frame begin to load shortly before the tile scrolls into
    // view.
    const observer = new IntersectionObserver(([entry]) => setOnScreen(entry?.isIntersecting ?? false), {
      rootMargin: '100px',
      threshold: 0.1,
    });
    observer.observe(element.current);
    return () => observer.disconnect();
  }, []);
  return { element, isOnScreen };
}

/** A video by its first picture, which is loaded only while it can be seen. */
export function VideoThumbnail({ loading = false, width, height, ...tile }: VideoThumbnailProps) {
  const size = { width, height };
  return loading ? (
    <span
      className="grid max-w-full animate-skeleton place-items-center rounded-lg bg-track text-faint"
      style={size}
    >
      <Dots className="size-6" />
    </span>
  ) : (
    <Tile size={size} {...tile} />
  );
}

function Tile({
  src,
  fileName = 'Video',
  size,
  onClick,
  onLightboxOpen,
  className,
  children,
}: VideoThumbnailProps & { size: { width?: number; height?: number } }) {
  const url = useImageUrl(src);
  const { element, isOnScreen } = useOnScreen();
  const [isOpen, setOpen] = useState(false);
  // Runs only without an `onClick`; with one, the lightbox stays closed and `onLightboxOpen` is
  // not called.
  const open = () => {
    setOpen(true);
    onLightboxOpen?.();
  };
  // Used in two places: in the tile while no frame is mounted, and as the frame's `children` until
  // its picture has loaded, so the icon stays through the change.
  const camera = <Video className="absolute bottom-2 left-2.5 size-4.5 text-white/80" />;
  return (
    <>
      <button
        ref={element}
        type="button"
        aria-label={`Play ${fileName}`}
        onClick={(event) => {
          // The press stays with the tile and does not reach handlers of the message around it.
          event.stopPropagation();
          (onClick ?? open)();
        }}
        className={cn(
          'group/tile relative grid max-w-full place-items-center overflow-hidden rounded-lg bg-linear-to-br from-quiet to-late',
          className,
        )}
        style={size}
      >
        {isOnScreen && url ? (
          <VideoFrame key={url} url={url}>
            {camera}
          </VideoFrame>
        ) : (
          camera
        )}
        <span className="absolute inset-0 bg-black/20" />
        <span className="relative grid size-11 place-items-center rounded-full bg-brand text-white transition-transform group-hover/tile:scale-106">
          <PlayGlyph className="ml-0.5 size-5" />
        </span>
        {children}
      </button>
      <VideoLightbox videoUrl={src} fileName={fileName} isOpen={isOpen} onClose={() => setOpen(false)} />
    </>
  );
}
