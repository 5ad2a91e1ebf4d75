/*
 * Listens for presses on the whole document and calls back when none of the given elements
 * contains the target; an element that is not mounted contains nothing.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react';

/** Hears of a press beside all of these elements. */
export function useOutsidePress(inside: readonly RefObject<Element | null>[], onPress: () => void): void {
  const press = useEffectEvent(({ target }: Event) => {
    if (!inside.some(({ current }) => current?.contains(target as Node))) onPress();
  });
  useEffect(() => {
    // Capturing hears the press even when something further down stops it from bubbling.
    document.addEventListener('pointerdown', press, { capture: true });
    return () => document.removeEventListener('pointerdown', press, { capture: true });
  }, []);
}
