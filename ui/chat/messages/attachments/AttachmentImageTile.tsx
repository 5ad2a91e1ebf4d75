/*
 * Shows one image attachment as a button whose content follows the phase that the media hook
 * reports: the stored picture, or a broken one in its place once the phase is 'broken'. The
 * overlay comes after either of them, inside the same button.
 */
import type { ReactNode } from 'react';
import { cn } from '../../../core/controls';
import { BrokenPicture, StoredPicture } from '../media/StoredPicture';
import { useMediaPicture } from '../media/use-media-picture';

/**
 * Made once outside the component, so the hook gets the same object on each render.
 */
const PATIENCE = { renewals: 1 };

interface AttachmentImageTileProps {
  /** Key or address. */
  src: string;
  alt?: string;
  onClick?(): void;
  /** Lies over the picture. */
  overlay?: ReactNode;
  className?: string;
}

/** A picture that fills its cell of the grid. */
export function AttachmentImageTile({ src, alt, onClick, overlay, className }: AttachmentImageTileProps) {
  const picture = useMediaPicture(src, PATIENCE);
  const isBroken = picture.phase === 'broken';
  return (
    <button
      type="button"
      aria-label={isBroken ? 'Image failed to load' : `Open ${alt || 'picture'}`}
      onClick={(event) => {
        // The click ends here even without an onClick, so React handlers further out do not run as
        // well.
        event.stopPropagation();
        onClick?.();
      }}
      className={cn(
        'group/tile relative grid place-items-center overflow-hidden rounded-md border border-line bg-ground text-faint',
        className,
      )}
    >
      {isBroken ? (
        <BrokenPicture name={alt} />
      ) : (
        <StoredPicture
          picture={picture}
          alt={alt || 'Attachment'}
          className="object-cover transition-transform duration-slow group-hover/tile:scale-103"
        />
      )}
      {overlay}
    </button>
  );
}
