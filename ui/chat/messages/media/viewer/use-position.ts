import { useState } from 'react';

/** Which of several things a viewer shows. It starts at `initial` and goes round at both ends, or stops there. */
export function usePosition(count: number, initial: number, goesRound = true) {
  const [position, setPosition] = useState(initial);
  return {
    position: position < count ? position : 0,
    setPosition,
    turn: (step: number) =>
      setPosition((now) =>
        goesRound ? (now + step + count) % count : Math.min(Math.max(now + step, 0), count - 1),
      ),
  };
}
