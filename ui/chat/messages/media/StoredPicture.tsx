import { ImageOff } from 'lucide-react';
import { cn } from '../../../core/controls';
import { ShimmerPlaceholder } from './ShimmerPlaceholder';
import type { useMediaPicture } from './use-media-picture';

interface StoredPictureProps {
  picture: ReturnType<typeof useMediaPicture>;
  alt: string;
  className?: string;
}

/** A picture that fills its box once it has come; until then the one before it, or the sign of loading. */
export function StoredPicture({ picture, alt, className }: StoredPictureProps) {
  const { url, phase, former, loaded, failed } = picture;
  const isLoaded = phase === 'loaded';
  return (
    <>
      {!isLoaded &&
        (former ? (
          <img src={former} alt="" className="absolute inset-0 size-full object-cover" />
        ) : (
          <ShimmerPlaceholder className="absolute inset-0 rounded-none" />
        ))}
      {url && (
        <img
          // What the browser still holds is there before it is painted, and nothing flickers.
          ref={(image) => {
            if (image?.complete && image.naturalWidth > 0) loaded();
          }}
          src={url}
          alt={alt}
          onLoad={loaded}
          onError={failed}
          className={cn('relative size-full', className, !isLoaded && 'opacity-0')}
        />
      )}
    </>
  );
}

/** Stands in the place of a picture that does not load. */
export function BrokenPicture({ name }: { name?: string }) {
  return (
    <span title={name} className="max-w-full px-1.5 text-center text-2xs">
      <ImageOff className="mx-auto mb-1 size-5" />
      Failed to load
      {name && <span className="block truncate">{name}</span>}
    </span>
  );
}
