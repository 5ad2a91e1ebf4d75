import { useEffect, useRef, useState } from 'react';

/** From the last move of a pointer to its press, also of somebody who takes their time. */
const AIM_MS = 1000;

/**
 * A list as it was when somebody began to aim at something in it, with what has to hear of the pointer. What joins or changes
 * places meanwhile would put something else under the press, and the next words would go to somebody else.
 */
export function useStill<List extends object>(list: List) {
  const [still, setStill] = useState<List>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const release = () => setStill(undefined);
  const hold = () => {
    clearTimeout(timer.current);
    timer.current = setTimeout(release, AIM_MS);
    if (!still) setStill(list);
  };
  const aim = { onPointerMove: hold, onPointerLeave: release, onClick: release, onKeyDown: release };
  return [still ?? list, aim] as const;
}
