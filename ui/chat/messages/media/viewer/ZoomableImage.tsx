import { Copy, Download, ImageOff } from 'lucide-react';
import { type PointerEvent, useEffectEvent, useState } from 'react';
import { ContextMenu, cn, DotSpinner, MenuItem } from '../../../../core/controls';
import { useFitted } from './use-fitted';
import type { PictureView } from './zoom';
import { zoomTo } from './zoom';

const WHEEL_STEP = 0.2;

interface ZoomableImageProps {
  /** The address to load from; empty while there is none. */
  url: string;
  /** That of a smaller copy, which shows until the picture does. */
  smaller?: string;
  alt?: string;
  view: PictureView;
  onView(view: PictureView): void;
  onFailed(): void;
  onCopy(): void;
  onDownload(): void;
}

/** A picture that fills its place and can be enlarged and moved in it. */
export function ZoomableImage({
  url,
  smaller,
  alt,
  view,
  onView,
  onFailed,
  onCopy,
  onDownload,
}: ZoomableImageProps) {
  /** Where the pointer would be if the picture stood in its middle. */
  const [dragStart, setDragStart] = useState<{ x: number; y: number } | null>(null);
  const { zoom, rotation, x, y } = view;
  const isTurned = rotation % 180 !== 0;
  const fitted = useFitted(url, smaller);
  const shown = zoom > 1 ? url : fitted;

  const turnWheel = useEffectEvent((event: WheelEvent) => {
    event.preventDefault();
    onView(zoomTo(view, zoom + (event.deltaY < 0 ? WHEEL_STEP : -WHEEL_STEP)));
  });
  // React listens to the wheel in a way that cannot keep the window from zooming as well.
  const [followWheel] = useState(() => (stage: HTMLElement | null) => {
    const turn = (event: WheelEvent) => turnWheel(event);
    stage?.addEventListener('wheel', turn, { passive: false });
    return () => stage?.removeEventListener('wheel', turn);
  });

  function press(event: PointerEvent<HTMLElement>): void {
    if (event.button > 1 || zoom === 1) return;
    event.preventDefault();
    event.currentTarget.setPointerCapture(event.pointerId);
    setDragStart({ x: event.clientX - x, y: event.clientY - y });
  }
  function move(event: PointerEvent): void {
    if (dragStart) onView({ ...view, x: event.clientX - dragStart.x, y: event.clientY - dragStart.y });
  }

  return (
    <ContextMenu
      menu={
        <>
          <MenuItem icon={<Copy className="size-4" />} onSelect={onCopy}>
            Copy Image
          </MenuItem>
          <MenuItem icon={<Download className="size-4" />} onSelect={onDownload}>
            Download
          </MenuItem>
        </>
      }
    >
      <div
        ref={followWheel}
        className={cn(
          '@container-size relative flex-1 touch-none overflow-hidden',
          dragStart ? 'cursor-grabbing' : zoom > 1 && 'cursor-grab',
        )}
        onPointerDown={press}
        onPointerMove={move}
        onPointerUp={() => setDragStart(null)}
        onPointerCancel={() => setDragStart(null)}
      >
        {shown ? (
          <img
            src={shown}
            alt={alt || 'Gallery image'}
            draggable={false}
            onError={onFailed}
            className={cn(
              'absolute top-1/2 left-1/2 max-w-none -translate-1/2 object-contain',
              // On its side it has the place's height for its width.
              isTurned ? 'h-[100cqw] w-[100cqh]' : 'size-full',
              !dragStart && 'transition-all duration-slow ease-out',
            )}
            style={{ transform: `translate(${x}px, ${y}px) scale(${zoom}) rotate(${rotation}deg)` }}
          />
        ) : (
          <DotSpinner className="absolute inset-0 text-white" />
        )}
      </div>
    </ContextMenu>
  );
}

/** Stands in the place of a picture that cannot be shown. */
export function LostPicture({ onClose }: { onClose(): void }) {
  return (
    <div className="grid flex-1 place-content-center justify-items-center text-center">
      <ImageOff className="size-8 text-white/50" />
      <p className="mt-4 text-lg font-semibold">Failed to load image</p>
      <button
        type="button"
        className="mt-5 inline-flex h-8 items-center rounded-md bg-white px-3 text-sm font-medium text-ink transition-colors hover:bg-selected focus-visible:outline-white"
        onClick={onClose}
      >
        Close
      </button>
    </div>
  );
}
