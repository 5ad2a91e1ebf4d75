import { useState } from 'react';

/** Which of several things a viewer shows. It starts at `initial` and goes round at both ends. */
export function usePosition(count: number, initial: number) {
  const [position, setPosition] = useState(initial);
  return {
    position: position < count ? position : 0,
    setPosition,
    turn: (step: number) => setPosition((now) => (now + step + count) % count),
  };
}
