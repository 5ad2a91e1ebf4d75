/** Whether the employee sees the screens of this window: a call may lie over all of them. */
import { fire, listen } from '../events';

declare module '../events' {
  interface WindowEvents {
    /** Something has come to lie over the whole window, or has gone. */
    'window:covered': undefined;
  }
}

let covers = 0;

/** To be called by what lies over the whole window; returns the operation that ends it. */
export function coverWindow(): () => void {
  covers++;
  fire('window:covered');
  return () => {
    covers--;
    fire('window:covered');
  };
}

export const isLookedAt = (): boolean => covers === 0 && document.hasFocus();

/** Calls back when the answer may be another one. */
export function onLooking(changed: () => void): () => void {
  const ended = new AbortController();
  for (const event of ['focus', 'blur']) window.addEventListener(event, changed, { signal: ended.signal });
  const end = listen('window:covered', changed);
  return () => {
    ended.abort();
    end();
  };
}
