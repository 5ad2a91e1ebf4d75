import { useCallback, useEffect, useState } from 'react';
import type { AttendanceSummary } from './records';
import { anchorAfter, formatWorkTime, heldSeconds, keepAnchor, readAnchor } from './work-time';

/** Today's work time, counted by the second while the employee works. */
export function useWorkTimeTimer(currentSummary: AttendanceSummary | undefined) {
  const [now, setNow] = useState(Date.now);
  const [anchor, setAnchor] = useState(() => readAnchor(now));
  const isWorking = anchor?.status === 'Working';

  useEffect(() => {
    if (!currentSummary) return;
    const at = Date.now();
    setNow(at);
    setAnchor((held) => anchorAfter(held, currentSummary, at));
  }, [currentSummary]);

  useEffect(() => {
    keepAnchor(anchor);
    if (anchor) console.log('[TIMER] Counting from', anchor.baseSeconds, 'with', anchor.activeTimeKey);
  }, [anchor]);

  useEffect(() => {
    if (!isWorking) return;
    const tick = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(tick);
  }, [isWorking]);

  /** To be called before a check-in, so that the count begins with the server's figure. */
  const resetTimer = useCallback(() => setAnchor(null), []);

  return { activeTime: heldSeconds(anchor, now), formatTime: formatWorkTime, resetTimer };
}
