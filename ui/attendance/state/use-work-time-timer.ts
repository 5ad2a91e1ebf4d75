import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { steadyNow } from '../../core/time';
import { attendance } from './attendance';
import { formatWorkTime, heldSeconds, type WorkTimeAnchor } from './work-time';

/** Calls back at once and then every second while the employee works. */
export function countWorkTime(anchor: WorkTimeAnchor | null, show: (seconds: number) => void): () => void {
  const tick = () => show(heldSeconds(anchor, steadyNow()));
  tick();
  if (anchor?.status !== 'Working') return () => {};
  const timer = setInterval(tick, 1000);
  return () => clearInterval(timer);
}

/** Today's work time in steps of so many seconds: anyone who shows minutes is drawn anew every minute. */
function useCount(step: number): number {
  const anchor = useStore(attendance, (state) => state.anchor);
  const [steps, setSteps] = useState(() => Math.floor(heldSeconds(anchor, steadyNow()) / step));
  useEffect(() => countWorkTime(anchor, (seconds) => setSteps(Math.floor(seconds / step))), [anchor, step]);
  return steps;
}

/** Today's work time, counted by the second while the employee works. */
export const useWorkTimeTimer = () => ({ activeTime: useCount(1), formatTime: formatWorkTime });

/** The same to the minute, for the figures that have no seconds. */
export const useWorkedMinutes = (): number => useCount(60);
