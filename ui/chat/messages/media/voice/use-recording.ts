import { useEffect, useRef, useState } from 'react';
import { fire } from '../../../../core/events';
import { imageCache, useImageUrl } from '../../../../core/images';
import { dropRecording, loadRecording, type Recording } from './recordings';

/** Loads a voice note once somebody wants it, as soon as it has an address. */
export function useRecording(source: string, isWantedAtOnce: boolean) {
  const address = useImageUrl(source);
  const [isWanted, setWanted] = useState(isWantedAtOnce);
  const [recording, setRecording] = useState<Recording | null>(null);
  const hasRetried = useRef(false);

  useEffect(() => {
    if (!isWanted || !address || recording) return;
    let isOver = false;
    async function load(): Promise<void> {
      try {
        const loaded = await loadRecording(source, address);
        if (isOver) dropRecording(source, loaded);
        else setRecording(loaded);
      } catch (error) {
        if (isOver) return;
        console.error('[VoiceNote] ❌ Failed to load audio:', error);
        if (hasRetried.current) {
          setWanted(false);
          return;
        }
        console.log('[VoiceNote] 🔄 Retry once with a freshly-minted presigned URL');
        hasRetried.current = true;
        await imageCache.refreshUrl(source);
        fire('imageCache:url-invalidated', { url: source });
      }
    }
    void load();
    return () => {
      isOver = true;
    };
  }, [source, address, isWanted, recording]);

  useEffect(() => (recording ? () => dropRecording(source, recording) : undefined), [source, recording]);

  return {
    recording,
    isLoading: isWanted && !recording,
    load(): void {
      hasRetried.current = false;
      setWanted(true);
    },
  };
}
