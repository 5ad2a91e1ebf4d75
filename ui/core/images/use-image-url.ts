import { useMemo, useSyncExternalStore } from 'react';
import { listen } from '../events';
import { imageCache, isSamePicture } from './image-cache';

const RECHECK_INTERVAL = 300_000;

/** The address of one picture, kept fresh for as long as somebody listens. */
function openAddress(source: string) {
  let url = imageCache.getCachedUrl(source) ?? '';

  function subscribe(changed: () => void): () => void {
    let isOver = false;
    function show(next: string): void {
      if (isOver || next === url) return;
      url = next;
      changed();
    }
    const look = async () => show((await imageCache.getImageUrl(source)) || url);
    const lookIfNone = () => {
      if (!url) void look();
    };
    lookIfNone();
    const recheck = setInterval(() => {
      if (!imageCache.getCachedUrl(source)) void look();
    }, RECHECK_INTERVAL);
    const ends = [
      listen('imageCache:storage-settings-ready', lookIfNone),
      listen('imageCache:cache-cleared', lookIfNone),
      listen('imageCache:url-invalidated', ({ url: gone }) => {
        if (!isSamePicture(gone, source)) return;
        show('');
        void look();
      }),
    ];
    return () => {
      isOver = true;
      clearInterval(recheck);
      for (const end of ends) end();
    };
  }

  return { getUrl: () => url, subscribe };
}

/** The address to show a stored picture by, given its key or any of its addresses; the empty text while there is none. */
export function useImageUrl(source: string | null | undefined): string {
  const { subscribe, getUrl } = useMemo(() => openAddress(source ?? ''), [source]);
  return useSyncExternalStore(subscribe, getUrl);
}
