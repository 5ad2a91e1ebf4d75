import { useEffect, useReducer } from 'react';
import { listen } from '../../../core/events';
import { dropMediaBlob, getCachedSmallPicture, imageCache, resolveSmallPicture } from '../../../core/images';
import { networkManager } from '../../../core/network';
import { reducePicture, startPicture } from './picture-load';

const RETRIES = 3;
const RETRY_PAUSE = 1500;

interface Patience {
  /** How often a picture that does not load is asked for anew. */
  renewals: number;
  /** Milliseconds after which a picture without an address counts as failed, unless it comes later. */
  limit?: number;
}

/** Brings a stored picture onto the screen: from memory if it is there, else by as many ways as there are. */
export function useMediaPicture(src: string, { renewals, limit }: Patience) {
  const [load, dispatch] = useReducer(reducePicture, src, () =>
    startPicture(src, getCachedSmallPicture(src) ?? ''),
  );
  if (load.src !== src) dispatch({ type: 'sourced', src, url: getCachedSmallPicture(src) ?? '' });
  const { url, phase, attempt, failures } = load;

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt asks again.
  useEffect(() => {
    if (!src) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    async function resolveUrl(retry: number): Promise<void> {
      const held = getCachedSmallPicture(src);
      const found = held || (await resolveSmallPicture(src));
      if (isOver) return;
      // An address that is answered with itself leads nowhere.
      if (held || (found && found !== src)) dispatch({ type: 'addressed', url: found });
      else if (retry <= RETRIES) timer = setTimeout(resolveUrl, retry * RETRY_PAUSE, retry + 1);
    }
    if (!url) void resolveUrl(1);
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [src, attempt]);

  useEffect(() => listen('imageCache:storage-settings-ready', () => dispatch({ type: 'asked' })), []);
  useEffect(() => networkManager.subscribe((isOnline) => isOnline && dispatch({ type: 'revived' })), []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: every renewal has its own time.
  useEffect(() => {
    if (!limit || !src || url || phase !== 'loading') return;
    const timer = setTimeout(() => {
      console.warn('[ImageAttachment] No address within the time limit:', src.slice(0, 80));
      dispatch({ type: 'late' });
    }, limit);
    return () => clearTimeout(timer);
  }, [limit, src, url, phase, failures]);

  async function failed(): Promise<void> {
    const canRetry = failures < renewals;
    console.warn('[ImageAttachment] The picture failed to load:', failures + 1, url.slice(0, 100));
    dispatch({ type: 'failed', canRetry });
    if (!canRetry) return;
    dropMediaBlob(src);
    await imageCache.refreshUrl(src);
    dispatch({ type: 'asked' });
  }

  return { ...load, loaded: () => dispatch({ type: 'loaded' }), failed };
}
