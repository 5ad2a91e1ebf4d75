/*
 * Plays a video from its resolved address and, when the element reports an error, asks
 * `repairVideo` once for another address. The phase moves from loading to playing or failed, and a
 * repair can lead back to loading. A failed phase swaps the element for a notice with a download
 * button. Addresses made in memory belong to the player, which has to revoke them.
 */
import { Download, VideoOff } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Dots } from '../../../../core/controls';
import { useImageUrl } from '../../../../core/images';
import { releaseVideo } from './release-video';
import { repairVideo } from './repair-video';

/**
 * Milliseconds. The count runs through a repair that begins while the video is still loading,
 * because the phase does not change then. After an error during playing it starts anew.
 */
const START_LIMIT = 30_000;

/** Some pages may start a video only without its sound. */
function start(video: HTMLVideoElement): void {
  // `autoPlay` may have started it already.
  if (!video.paused) return;
  video.play().catch(() => {
    video.muted = true;
    // If even the muted start is refused, the video stays paused and its controls remain for the
    // viewer.
    video.play().catch(() => {});
  });
}

interface VideoPlayerProps {
  /** Key or address. */
  src: string;
  /** As it tells whether this is a QuickTime file. */
  fileName: string;
  onDownload(): void;
}

/** Plays one video, by other ways if the first fails, and offers the file where none leads to a picture. */
export function VideoPlayer({ src, fileName, onDownload }: VideoPlayerProps) {
  const address = useImageUrl(src) || src;
  // The key makes a changed address begin anew, with its own time limit and its own chance of a
  // repair.
  return <Player key={address} address={address} src={src} fileName={fileName} onDownload={onDownload} />;
}

function Player({ address, src, fileName, onDownload }: VideoPlayerProps & { address: string }) {
  const [phase, setPhase] = useState<'loading' | 'playing' | 'failed'>('loading');
  /** A second address for a video that did not play from its own; it gets no third. */
  const [repaired, setRepaired] = useState('');
  // Tells `recover`, which waits on the network, whether the player is still there.
  const isShown = useRef(true);

  useEffect(() => {
    // Set here as well as above, since React's strict mode runs the cleanup and then the effect
    // again on the same ref.
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  useEffect(() => {
    if (phase !== 'loading') return;
    const timer = setTimeout(() => {
      console.warn('[VideoGallery] The video did not start within the time limit');
      setPhase('failed');
    }, START_LIMIT);
    return () => clearTimeout(timer);
  }, [phase]);

  // Runs when the address is replaced and when the player goes, so a converted video does not stay
  // in memory. For an address in the store the call has no effect.
  useEffect(() => () => URL.revokeObjectURL(repaired), [repaired]);

  async function recover(error: MediaError | null): Promise<void> {
    console.warn('[VideoGallery] The player refused the video:', error?.code, error?.message);
    const url = repaired
      ? null
      : await repairVideo({ src, played: address, fileName, errorCode: error?.code });
    // This address never became state, so the effect above cannot revoke it.
    if (!isShown.current) {
      if (url) URL.revokeObjectURL(url);
      return;
    }
    if (url) setRepaired(url);
    // A repair that ends after the time limit still brings the player back, as this leaves
    // `failed` again.
    setPhase(url ? 'loading' : 'failed');
  }

  // Must stay below all hooks, whose order may not change between renders.
  if (phase === 'failed') return <BrokenVideo onDownload={onDownload} />;
  return (
    <>
      {/* biome-ignore lint/a11y/useMediaCaption: colleagues send their videos without any */}
      <video
        key={repaired}
        ref={releaseVideo}
        src={repaired || address}
        controls
        controlsList="nodownload noplaybackrate"
        disablePictureInPicture
        playsInline
        autoPlay
        preload="auto"
        onLoadedData={() => setPhase('playing')}
        onCanPlay={({ currentTarget }) => {
          setPhase('playing');
          start(currentTarget);
        }}
        onError={({ currentTarget }) => recover(currentTarget.error)}
        className="size-full"
      />
      {phase === 'loading' && (
        <div className="absolute inset-0 grid place-content-center justify-items-center gap-4 text-sm text-white/80">
          <Dots className="size-8 text-white" />
          Loading video...
        </div>
      )}
    </>
  );
}

function BrokenVideo({ onDownload }: { onDownload(): void }) {
  return (
    <div className="grid h-full place-content-center justify-items-center p-6 text-center">
      <VideoOff className="size-8 text-white/50" />
      <p className="mt-4 text-lg font-semibold">Cannot Play Video</p>
      <p className="mt-1.5 max-w-100 text-sm text-white/70">
        This video file may be corrupted or use an unsupported format. You can download it and play with VLC
        or another media player.
      </p>
      <button
        type="button"
        className="mt-5 inline-flex h-8 items-center gap-1.5 rounded-md bg-white px-3 text-sm font-medium text-ink transition-colors hover:bg-selected focus-visible:outline-white"
        onClick={(event) => {
          event.stopPropagation();
          onDownload();
        }}
      >
        <Download className="size-4" />
        Download
      </button>
    </div>
  );
}
