import { useCallback, useEffect, useState } from 'react';
import type { AttendanceSummary } from './records';
import {
  anchorAfter,
  formatWorkTime,
  heldSeconds,
  keepAnchor,
  readAnchor,
  type WorkTimeAnchor,
} from './work-time';

/** From where today's work time is counted; it changes with the day, not with the seconds. */
export function useWorkTimeAnchor(currentSummary: AttendanceSummary | undefined) {
  const [anchor, setAnchor] = useState(() => readAnchor(Date.now()));

  useEffect(() => {
    if (currentSummary) setAnchor((held) => anchorAfter(held, currentSummary, Date.now()));
  }, [currentSummary]);

  useEffect(() => {
    keepAnchor(anchor);
    if (anchor) console.log('[TIMER] Counting from', anchor.baseSeconds, 'with', anchor.activeTimeKey);
  }, [anchor]);

  /** To be called before a check-in, so that the count begins with the server's figure. */
  const resetTimer = useCallback(() => setAnchor(null), []);

  return { anchor, resetTimer };
}

/** Calls back at once and then every second while the employee works. */
export function countWorkTime(anchor: WorkTimeAnchor | null, show: (seconds: number) => void): () => void {
  const tick = () => show(heldSeconds(anchor, Date.now()));
  tick();
  if (anchor?.status !== 'Working') return () => {};
  const timer = setInterval(tick, 1000);
  return () => clearInterval(timer);
}

/** Today's work time, counted by the second while the employee works. */
export function useWorkTimeTimer(currentSummary: AttendanceSummary | undefined) {
  const { anchor, resetTimer } = useWorkTimeAnchor(currentSummary);
  const [activeTime, setActiveTime] = useState(() => heldSeconds(anchor, Date.now()));
  useEffect(() => countWorkTime(anchor, setActiveTime), [anchor]);
  return { activeTime, formatTime: formatWorkTime, resetTimer };
}
