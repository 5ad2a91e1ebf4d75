/*
 * Shows a still from a video by loading its metadata and moving to an early moment. The element is
 * in the page from the start, but invisible until its first data has come, and an error hides it
 * again in favour of `children`.
 */
import { type ReactNode, useState } from 'react';
import { cn } from '../../../../core/controls';
import { releaseVideo } from './release-video';

/** Seconds. The first picture is black in many videos. */
const FRAME_AT = 0.5;

/** One picture of a video, and `children` until it is there. */
export function VideoFrame({ url, children }: { url: string; children?: ReactNode }) {
  const [isShown, setShown] = useState(false);
  return (
    <>
      {!isShown && children}
      <video
        ref={releaseVideo}
        src={url}
        muted
        playsInline
        preload="metadata"
        onLoadedData={({ currentTarget }) => {
          // A video of 0.3 seconds stays at its beginning, since there is no picture at 0.5 to go
          // to.
          if (currentTarget.duration > FRAME_AT) currentTarget.currentTime = FRAME_AT;
          setShown(true);
        }}
        onError={() => setShown(false)}
        className={cn('absolute inset-0 size-full object-cover', !isShown && 'invisible')}
      />
    </>
  );
}

export function PlayGlyph({ className }: { className?: string }) {
  return (
    <svg viewBox="0 0 24 24" fill="currentColor" aria-hidden="true" className={className}>
      <path d="M6 4.8v14.4c0 .8.9 1.3 1.6.8l11.2-7.2a1 1 0 0 0 0-1.6L7.6 4c-.7-.5-1.6 0-1.6.8z" />
    </svg>
  );
}
