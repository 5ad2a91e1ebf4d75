import { useEffect, useState } from 'react';
import { onReturn } from '../window/returns';

const TICK_MS = 30_000;

/** The time in milliseconds, kept true to half a minute, and at once when the employee comes back to the window. */
export function useNow(): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const tick = () => setNow(Date.now());
    const timer = setInterval(tick, TICK_MS);
    const endWatch = onReturn(tick);
    return () => {
      clearInterval(timer);
      endWatch();
    };
  }, []);
  return now;
}
