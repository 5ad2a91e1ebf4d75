import { Copy, Download, MessageSquare, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { Skeleton } from '../../../../core/controls';
import {
  dropMediaBlob,
  getCachedMediaBlob,
  getCachedSmallPicture,
  resolveSmallPicture,
  useImageUrl,
} from '../../../../core/images';
import { toast } from '../../../../core/toast';
import { downloadWithSaveDialog } from '../../../../core/uploads';
import { copyImageToClipboard } from '../copy-image';
import { displayFileName } from '../file-name';
import { ImageViewerHeader } from './ImageViewerHeader';
import { ImageViewerToolbar, ZoomButtons } from './ImageViewerToolbar';
import { usePosition } from './use-position';
import { Thumbnail, TurnButtons, ViewerButton, ViewerFrame } from './ViewerFrame';
import { LostPicture, ZoomableImage } from './ZoomableImage';
import { type PictureView, rotate, WHOLE, zoomTo } from './zoom';

interface Sender {
  senderName?: string;
  senderAvatar?: string;
  timeLabel?: string;
}

export interface GalleryImage {
  /** Key or address. */
  src: string;
  /** The file's name, where it is known. */
  alt?: string;
  /** Where the pictures come from many messages. They are not shown small below, and end at both sides. */
  sender?: Sender;
}

export interface ImageGalleryProps extends Sender {
  images: readonly GalleryImage[];
  /** The picture to begin with. */
  initialIndex?: number;
  onClose(): void;
  /** Names the sender above and has all tools below. */
  chatViewerLayout?: boolean;
  onViewInChat?(position: number): void;
}

/** The address of a picture: where memory holds it, else its own. */
function usePictureUrl(src: string): string {
  const signed = useImageUrl(src);
  return getCachedMediaBlob(src) || signed;
}

/** The pictures of a message, one at a time. */
export function ImageGallery({
  images,
  initialIndex = 0,
  onClose,
  chatViewerLayout = false,
  onViewInChat,
  ...sender
}: ImageGalleryProps) {
  const isOfMany = images.some((image) => image.sender);
  const { position, setPosition, turn } = usePosition(images.length, initialIndex, !isOfMany);
  /** By position: each picture keeps how it was looked at. */
  const [views, setViews] = useState<Record<number, PictureView>>({});
  const [lost, setLost] = useState<string[]>([]);
  const image = images[position] ?? { src: '' };
  const url = usePictureUrl(image.src);
  const view = views[position] ?? WHOLE;
  const setView = (next: PictureView) => setViews({ ...views, [position]: next });
  const zoom = (next: number) => setView(zoomTo(view, next));

  const isOneOfMany = images.length > 1;
  const counter = isOneOfMany && `${position + 1} / ${images.length}`;
  const fileName = displayFileName(image.alt, image.src);
  const copy = () =>
    void copyImageToClipboard(url, ({ type, title, description }) => toast[type](title, description));
  const lose = () => {
    // What memory holds may have been let go; the store may still have it.
    dropMediaBlob(image.src);
    setLost([...lost, url]);
  };
  const download = () => void downloadWithSaveDialog(image.src, fileName || 'image');
  const round = 'rounded-full bg-white/10';

  return (
    <ViewerFrame
      label="Pictures"
      onClose={onClose}
      onTurn={turn}
      // Blurring what lies behind would cost a tenth of a second at every picture where there is no graphics card.
      className={chatViewerLayout ? 'bg-late/95' : 'bg-black/95'}
    >
      {chatViewerLayout ? (
        <ImageViewerHeader {...(image.sender ?? sender)} fileName={fileName} onClose={onClose} />
      ) : (
        <header className="z-sticky flex h-17 shrink-0 items-center justify-end gap-3 px-4">
          {counter && (
            <span className="absolute left-1/2 flex h-8 -translate-x-1/2 items-center rounded-full bg-white/12 px-3.5 text-sm tabular-nums">
              {counter}
            </span>
          )}
          <ZoomButtons zoom={view.zoom} onZoomChange={zoom} className={round} />
          <ViewerButton label="Download image" className={round} onClick={download}>
            <Download className="size-4.5" />
          </ViewerButton>
          <ViewerButton label="Close" className={round} onClick={onClose}>
            <X className="size-4.5" />
          </ViewerButton>
        </header>
      )}
      <div className="relative flex min-h-0 flex-1">
        {url && lost.includes(url) ? (
          <LostPicture onClose={onClose} />
        ) : (
          <ZoomableImage
            key={position}
            url={url}
            smaller={getCachedSmallPicture(image.src) ?? undefined}
            alt={image.alt}
            view={view}
            onView={setView}
            onFailed={lose}
            onCopy={copy}
            onDownload={download}
          />
        )}
        {isOneOfMany && (
          <TurnButtons
            what="image"
            isFirst={isOfMany && position === 0}
            isLast={isOfMany && position === images.length - 1}
            onTurn={turn}
          />
        )}
      </div>
      {isOneOfMany && !isOfMany && (
        <div
          className={`z-sticky mx-auto mt-3 flex max-w-4/5 shrink-0 gap-2 overflow-x-auto p-1 ${chatViewerLayout ? '' : 'mb-5'}`}
        >
          {images.map(({ src }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a message may hold one picture twice, and its pictures stay in order
            <Thumbnail key={index} isActive={index === position} onClick={() => setPosition(index)}>
              <ThumbnailPicture src={src} />
            </Thumbnail>
          ))}
        </div>
      )}
      {chatViewerLayout && (
        <ImageViewerToolbar
          zoom={view.zoom}
          onZoomChange={zoom}
          onRotate={() => setView(rotate(view))}
          onDownload={download}
          center={counter}
          menuItems={[
            { label: 'Copy image', icon: <Copy className="size-4" />, onSelect: copy },
            ...(onViewInChat
              ? [
                  {
                    label: 'View in chat',
                    icon: <MessageSquare className="size-4" />,
                    onSelect: () => onViewInChat(position),
                  },
                ]
              : []),
            { label: 'Download', icon: <Download className="size-4" />, onSelect: download },
          ]}
        />
      )}
    </ViewerFrame>
  );
}

function ThumbnailPicture({ src }: { src: string }) {
  const [url, setUrl] = useState(() => getCachedSmallPicture(src));
  useEffect(() => void resolveSmallPicture(src).then(setUrl), [src]);
  return url ? (
    <img src={url} alt="Thumbnail" className="size-full object-cover" />
  ) : (
    <Skeleton className="size-full rounded-none" />
  );
}
