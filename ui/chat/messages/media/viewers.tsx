import { Suspense } from 'react';
import { onDemand } from '../../../core/on-demand';
import type { VideoGalleryModalProps } from './video/VideoGalleryModal';
import type { ImageGalleryProps } from './viewer/ImageGallery';

/** The viewers take the whole window. */
const LoadedImages = onDemand(async () => (await import('./viewer/ImageGallery')).ImageGallery, {
  ahead: true,
});
const LoadedVideos = onDemand(async () => (await import('./video/VideoGalleryModal')).VideoGalleryModal, {
  ahead: true,
});

interface OpenProps {
  isOpen: boolean;
}

export function ImageGallery({ isOpen, ...rest }: ImageGalleryProps & OpenProps) {
  return (
    <Suspense>
      {isOpen && rest.images.length > 0 && <LoadedImages key={rest.initialIndex} {...rest} />}
    </Suspense>
  );
}

export function VideoGalleryModal({ isOpen, ...rest }: VideoGalleryModalProps & OpenProps) {
  return (
    <Suspense>
      {isOpen && rest.videos.length > 0 && <LoadedVideos key={rest.initialIndex} {...rest} />}
    </Suspense>
  );
}

interface VideoLightboxProps extends OpenProps {
  /** Key or address. */
  videoUrl: string;
  fileName?: string;
  onClose(): void;
}

export function VideoLightbox({ videoUrl, fileName, ...rest }: VideoLightboxProps) {
  return <VideoGalleryModal videos={[{ src: videoUrl, fileName }]} {...rest} />;
}
