import { useEffect, useState } from 'react';
import { cn, Dots, getInitials, initialsGround } from '../controls';
import { usePicture } from './use-picture';

interface AvatarWithFallbackProps {
  /** Key or address of the picture. */
  src?: string | null;
  name?: string | null;
  /** Pixels, as the radius of the corners. */
  size?: number;
  radius?: number;
  className?: string;
}

/** The height of the initials as a part of the avatar's. */
const INITIALS = 0.38;

/**
 * A person's stored picture, or the initials while there is none to show. Their name stands beside it, or names what is
 * pressed: a screen reader leaves out the picture.
 */
export function AvatarWithFallback({ size = 40, radius = 8, ...person }: AvatarWithFallbackProps) {
  return (
    <span
      aria-hidden
      className="relative inline-block shrink-0 overflow-hidden align-middle"
      style={{ width: size, height: size, borderRadius: radius, fontSize: size * INITIALS }}
    >
      {person.src ? (
        <Picture key={person.src} spinnerSize={Math.max(size * 0.35, 10)} {...person} />
      ) : (
        <Initials {...person} />
      )}
    </span>
  );
}

const Initials = ({ name, className }: AvatarWithFallbackProps) => (
  <span
    // They stand for a picture: nobody who copies or names what is around them means them.
    data-initials={getInitials(name)}
    className={cn(
      'grid size-full place-items-center leading-none font-medium tracking-normal before:content-[attr(data-initials)]',
      initialsGround(name ?? ''),
      className,
    )}
  />
);

/** Milliseconds without a picture after which the dots appear. */
const PATIENCE = 500;

/**
 * The ground on which a picture is awaited. Every moving dot is a layer of its own: a list that first shows its people would
 * begin with hundreds of them, for pictures that are there a moment later.
 */
function Awaited({ spinnerSize }: { spinnerSize: number }) {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setLate, PATIENCE, true);
    return () => clearTimeout(timer);
  }, []);
  return (
    <span className="absolute inset-0 grid place-items-center bg-track text-faint">
      {isLate && (
        <span className="grid" style={{ width: spinnerSize, height: spinnerSize }}>
          <Dots />
        </span>
      )}
    </span>
  );
}

interface PictureProps extends Omit<AvatarWithFallbackProps, 'size' | 'radius'> {
  spinnerSize: number;
}

function Picture({ src, name, className, spinnerSize }: PictureProps) {
  const { url, isLoaded, isWaiting, attempt, loaded, failed } = usePicture(src);

  function reportFailure({ naturalWidth, naturalHeight }: HTMLImageElement): void {
    const shown = url.slice(0, 100);
    console.error('[AvatarWithFallback] Image failed to load:', shown, name, naturalWidth, naturalHeight);
    void failed();
  }

  return (
    <>
      {isWaiting && <Awaited spinnerSize={spinnerSize} />}
      {!isLoaded && !isWaiting && <Initials name={name} className={className} />}
      {url && (
        <img
          key={attempt}
          // What the browser still holds is there before it is painted, and nothing flickers.
          ref={(image) => {
            if (image?.complete && image.naturalHeight > 0) loaded();
          }}
          src={url}
          alt={name || 'User'}
          decoding="async"
          onLoad={loaded}
          onError={(event) => reportFailure(event.currentTarget)}
          className={cn(
            'absolute inset-0 size-full object-cover object-top',
            className,
            !isLoaded && 'invisible',
          )}
        />
      )}
    </>
  );
}
