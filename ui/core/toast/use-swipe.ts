import { type PointerEvent, useRef, useState } from 'react';

/** Pixels before a press counts as a drag, so that a click on a control of the card stays a click. */
const DRAG_START = 6;
/** Pixels after which letting go dismisses. */
const DRAG_END = 60;

/** Lets an element follow the pointer to the right and calls `onSwiped` when it is let go far enough out. */
export function useSwipe(onSwiped: () => void) {
  const pressedAt = useRef<number | null>(null);
  /** Null while nobody drags. */
  const [distance, setDistance] = useState<number | null>(null);

  const end = () => {
    pressedAt.current = null;
    setDistance(null);
  };
  return {
    distance,
    handlers: {
      onPointerDown: (event: PointerEvent) => {
        if (event.button === 0) pressedAt.current = event.clientX;
      },
      onPointerMove: (event: PointerEvent) => {
        if (pressedAt.current === null) return;
        const moved = event.clientX - pressedAt.current;
        if (distance === null && moved < DRAG_START) return;
        // The captured pointer also keeps the click that follows away from what lies under it.
        event.currentTarget.setPointerCapture(event.pointerId);
        setDistance(Math.max(0, moved));
      },
      onPointerUp: () => {
        if (distance !== null && distance >= DRAG_END) onSwiped();
        end();
      },
      onPointerCancel: end,
    },
  };
}
