import { Download, Ellipsis, RotateCw, ZoomIn, ZoomOut } from 'lucide-react';
import type { ReactNode } from 'react';
import { Menu, MenuItem } from '../../../../core/controls';
import { ViewerButton } from './ViewerFrame';
import { ZOOM_MAX, ZOOM_MIN } from './zoom';

const STEP = 0.5;

interface ViewerMenuItem {
  label: string;
  icon: ReactNode;
  onSelect(): void;
}

interface ImageViewerToolbarProps {
  zoom: number;
  onZoomChange(zoom: number): void;
  onRotate(): void;
  onDownload(): void;
  menuItems: readonly ViewerMenuItem[];
  center?: ReactNode;
}

const Rule = () => <span className="mx-1 h-5 w-px bg-white/15" />;

/** What can be done with the picture above it. */
export function ImageViewerToolbar({
  zoom,
  onZoomChange,
  onRotate,
  onDownload,
  menuItems,
  center,
}: ImageViewerToolbarProps) {
  return (
    <div
      role="toolbar"
      aria-label="Picture"
      className="z-sticky mx-auto mt-2 mb-5 flex h-12 shrink-0 items-center gap-1 rounded-xl bg-black/40 px-1.5"
    >
      <ViewerButton label="Rotate image" title="Rotate" onClick={onRotate}>
        <RotateCw className="size-4.5" />
      </ViewerButton>
      <Rule />
      <ZoomButtons zoom={zoom} onZoomChange={onZoomChange}>
        <ZoomSlider zoom={zoom} onZoomChange={onZoomChange} />
      </ZoomButtons>
      <Rule />
      {center && (
        <>
          <span className="min-w-14 text-center text-sm tabular-nums">{center}</span>
          <Rule />
        </>
      )}
      <ViewerButton label="Download image" title="Download" onClick={onDownload}>
        <Download className="size-4.5" />
      </ViewerButton>
      {menuItems.length > 0 && (
        <Menu
          side="top"
          align="end"
          trigger={
            <ViewerButton label="More options">
              <Ellipsis className="size-4.5" />
            </ViewerButton>
          }
        >
          {menuItems.map(({ label, icon, onSelect }) => (
            <MenuItem key={label} icon={icon} onSelect={onSelect}>
              {label}
            </MenuItem>
          ))}
        </Menu>
      )}
    </div>
  );
}

interface ZoomProps {
  zoom: number;
  onZoomChange(zoom: number): void;
}

export function ZoomButtons({
  zoom,
  onZoomChange,
  className,
  children,
}: ZoomProps & { className?: string; children?: ReactNode }) {
  return (
    <>
      <ViewerButton
        label="Zoom out"
        disabled={zoom <= ZOOM_MIN}
        onClick={() => onZoomChange(zoom - STEP)}
        className={className}
      >
        <ZoomOut className="size-4.5" />
      </ViewerButton>
      {children}
      <ViewerButton
        label="Zoom in"
        disabled={zoom >= ZOOM_MAX}
        onClick={() => onZoomChange(zoom + STEP)}
        className={className}
      >
        <ZoomIn className="size-4.5" />
      </ViewerButton>
    </>
  );
}

function ZoomSlider({ zoom, onZoomChange }: ZoomProps) {
  const share = ((zoom - ZOOM_MIN) / (ZOOM_MAX - ZOOM_MIN)) * 100;
  return (
    <input
      type="range"
      aria-label="Zoom"
      min={ZOOM_MIN}
      max={ZOOM_MAX}
      step={0.1}
      value={zoom}
      onChange={({ target }) => onZoomChange(target.valueAsNumber)}
      className="h-4 w-28 cursor-pointer appearance-none bg-size-[100%_3px] bg-center bg-no-repeat focus-visible:outline-white [&::-webkit-slider-thumb]:size-3.5 [&::-webkit-slider-thumb]:appearance-none [&::-webkit-slider-thumb]:rounded-full [&::-webkit-slider-thumb]:bg-white"
      style={{ backgroundImage: `linear-gradient(to right, #fff ${share}%, rgb(255 255 255 / 0.25) 0)` }}
    />
  );
}
