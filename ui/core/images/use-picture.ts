import { useEffect, useReducer, useState } from 'react';
import { fire } from '../events';
import { imageCache } from './image-cache';
import { dropMediaBlob, getCachedMediaBlob, resolveMediaBlobUrl } from './media-blobs';
import { useImageUrl } from './use-image-url';

const LOAD_TIMEOUT = 30_000;
const RETRY_PAUSE = 1000;
const MAX_RETRIES = 2;

/** How far a picture has come onto the screen. */
interface PictureLoad {
  /** The address that its source has now. */
  address: string;
  /** The address it loads from: a newer one where the other has failed. */
  url: string;
  phase: 'loading' | 'stalled' | 'loaded' | 'failed';
  retries: number;
}

type PictureEvent =
  | { type: 'addressed'; address: string }
  | { type: 'loaded' | 'stalled' | 'failed' }
  | { type: 'retried'; url?: string };

const startLoad = (address: string): PictureLoad => ({
  address,
  url: address,
  phase: 'loading',
  retries: 0,
});

function reduceLoad(load: PictureLoad, event: PictureEvent): PictureLoad {
  switch (event.type) {
    case 'addressed': {
      const { address } = event;
      if (!address) return startLoad('');
      // A picture that is there stays there while it loads from its next address.
      return { ...load, address, url: address, phase: load.phase === 'loaded' ? 'loaded' : 'loading' };
    }
    case 'retried':
      return { ...load, url: event.url || load.url, phase: 'loading', retries: load.retries + 1 };
    default:
      return load.phase === event.type ? load : { ...load, phase: event.type };
  }
}

/** The picture as memory holds it: null while it is being fetched, the empty text when it cannot be had so. */
function useObjectUrl(src: string | null | undefined, signed: string): string | null {
  const [objectUrl, setObjectUrl] = useState(() => getCachedMediaBlob(src));
  useEffect(() => {
    if (!signed) return;
    let isShown = true;
    void resolveMediaBlobUrl(src).then((url) => isShown && setObjectUrl(url));
    return () => {
      isShown = false;
    };
  }, [src, signed]);
  return objectUrl;
}

/** Brings one stored picture onto the screen. Another source needs another component. */
export function usePicture(src: string | null | undefined) {
  const signed = useImageUrl(src);
  const objectUrl = useObjectUrl(src, signed);
  const address = objectUrl || signed;
  const [load, dispatch] = useReducer(reduceLoad, address, startLoad);
  if (load.address !== address) dispatch({ type: 'addressed', address });
  const { url, phase, retries } = load;
  const canRetry = retries < MAX_RETRIES;

  // biome-ignore lint/correctness/useExhaustiveDependencies: every retry has its own time.
  useEffect(() => {
    if (!url || phase !== 'loading') return;
    const timer = setTimeout(() => {
      console.warn('[AvatarWithFallback] Image loading timeout, will retry:', url.slice(0, 50));
      dispatch({ type: 'stalled' });
    }, LOAD_TIMEOUT);
    return () => clearTimeout(timer);
  }, [url, phase, retries]);

  useEffect(() => {
    if (phase !== 'stalled' || !canRetry) return;
    const timer = setTimeout(() => dispatch({ type: 'retried' }), RETRY_PAUSE);
    return () => clearTimeout(timer);
  }, [phase, canRetry]);

  // One request brings the picture into memory and onto the screen, unless it takes too long.
  const isFetched = objectUrl !== null || retries > 0;
  return {
    /** The empty text while there is nothing to load. */
    url: isFetched && phase !== 'failed' ? url : '',
    isLoaded: phase === 'loaded',
    isWaiting: phase === 'loading' && signed.startsWith('http'),
    /** A retry needs a fresh image element. */
    attempt: retries,
    loaded: () => dispatch({ type: 'loaded' }),
    async failed(): Promise<void> {
      if (!canRetry) return dispatch({ type: 'failed' });
      dropMediaBlob(src);
      const url = await imageCache.refreshUrl(src);
      // Nothing can be renewed before the store is known; everyone who shows the picture begins anew with it.
      if (url) dispatch({ type: 'retried', url });
      else fire('imageCache:url-invalidated', { url: src ?? '' });
    },
  };
}
