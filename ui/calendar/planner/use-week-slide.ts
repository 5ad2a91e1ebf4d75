import { useEffect, useRef, useState, type WheelEvent } from 'react';
import { CalendarDay } from '../../core/time';

const SLIDE_MS = 250;
/** A swipe goes on by itself for a while. */
const LOCK_MS = 500;
const THRESHOLD = 30;

/** A sideways swipe over the week leads to the next or the former one. */
export function useWeekSlide(shown: CalendarDay, onShow: (day: CalendarDay) => void) {
  /** 1 while the week leaves towards the left for the next one, -1 for the other way. */
  const [leaving, setLeaving] = useState(0);
  const [came, setCame] = useState({ weeks: 0, from: 0 });
  const lockedUntil = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  function onWheel({ deltaX, deltaY }: Pick<WheelEvent, 'deltaX' | 'deltaY'>): void {
    if (Math.abs(deltaX) <= Math.max(THRESHOLD, Math.abs(deltaY)) || Date.now() < lockedUntil.current) return;
    lockedUntil.current = Date.now() + LOCK_MS;
    const way = Math.sign(deltaX);
    setLeaving(way);
    timer.current = setTimeout(() => {
      setLeaving(0);
      setCame(({ weeks }) => ({ weeks: weeks + 1, from: way }));
      onShow(CalendarDay.addDays(shown, 7 * way));
    }, SLIDE_MS);
  }
  return { onWheel, leaving, came };
}
