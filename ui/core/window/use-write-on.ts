import { useEffect, useEffectEvent } from 'react';
import { isAnythingOpen, isTypingIn } from './layers';

/** A letter, digit or sign. A blank is none: it presses buttons and turns pages. */
const isWriting = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  [...key].length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey;

/** Anyone who has read, edited or pressed something writes on without a click: the key finds the field of the screen. */
export function useWriteOn(focus: () => void, isOn = true): void {
  const focusNow = useEffectEvent(focus);
  useEffect(() => {
    if (!isOn) return;
    const write = (event: KeyboardEvent) => {
      if (isWriting(event) && !isTypingIn(event.target) && !isAnythingOpen()) focusNow();
    };
    window.addEventListener('keydown', write);
    return () => window.removeEventListener('keydown', write);
  }, [isOn]);
}
