/** How far a stored picture has come onto the screen. */
export interface PictureLoad {
  src: string;
  /** Empty while there is nothing to load from. */
  url: string;
  /** `late` may still come; `broken` did not load from any of its addresses. */
  phase: 'loading' | 'loaded' | 'late' | 'broken';
  /** How often it has failed to load. */
  failures: number;
  /** Rises when its address is to be asked for anew. */
  attempt: number;
  /** The picture that stood here before; it stays until the next one is there. */
  former?: string;
}

export type PictureEvent =
  | { type: 'sourced'; src: string; url: string }
  | { type: 'addressed'; url: string }
  | { type: 'loaded' | 'late' | 'asked' | 'revived' }
  | { type: 'failed'; canRetry: boolean };

export const startPicture = (src: string, url: string): PictureLoad => ({
  src,
  url,
  phase: 'loading',
  failures: 0,
  attempt: 0,
});

export function reducePicture(load: PictureLoad, event: PictureEvent): PictureLoad {
  switch (event.type) {
    case 'sourced': {
      const former = load.phase === 'loaded' ? load.url : load.former;
      return { ...startPicture(event.src, event.url), former };
    }
    case 'addressed':
      return { ...load, url: event.url, phase: 'loading' };
    case 'loaded':
      return load.phase === 'loaded' ? load : { ...load, phase: 'loaded', former: undefined };
    case 'late':
      return load.url ? load : { ...load, phase: 'late' };
    case 'asked':
      return load.url ? load : { ...load, attempt: load.attempt + 1 };
    case 'revived':
      // There is a network again. What loads from an address goes on by itself.
      if (load.url && load.phase !== 'broken') return load;
      return { ...load, url: '', phase: 'loading', failures: 0, attempt: load.attempt + 1 };
    case 'failed':
      return event.canRetry
        ? { ...load, url: '', phase: 'loading', failures: load.failures + 1 }
        : { ...load, phase: 'broken' };
  }
}
