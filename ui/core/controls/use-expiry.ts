import { useEffect, useRef } from 'react';

/** Calls `close` once something has been shown for so many milliseconds. The time stands still while it is `paused`. */
export function useExpiry(duration: number, paused: boolean, close: () => void): void {
  const left = useRef(duration);
  useEffect(() => {
    // A timer without an end would run out at once.
    if (paused || left.current === Number.POSITIVE_INFINITY) return;
    const since = Date.now();
    const timer = setTimeout(close, left.current);
    return () => {
      clearTimeout(timer);
      left.current -= Date.now() - since;
    };
  }, [paused, close]);
}
