import { useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { isAnythingOpen, isTypingIn } from './layers';
import { typeOn } from './typed-ahead';

/** A letter, digit or sign. A blank is none: it presses buttons and turns pages. */
const isWriting = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  [...key].length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey;

/**
 * Anyone who has read, edited or pressed something writes on without a click: the key finds the field of the screen. Where there
 * are several, `isMeant` tells by what was pressed last, or the body of the page, whether it is this one.
 */
export function useWriteOn(focus: () => void, isMeant: (pressed: Element) => boolean = () => true): void {
  const write = useEffectEvent((event: KeyboardEvent) => {
    const { target } = event;
    if (!isWriting(event) || isTypingIn(target) || isAnythingOpen()) return;
    if (target instanceof Element && isMeant(target)) focus();
  });
  useEffect(() => {
    const press = (event: KeyboardEvent) => write(event);
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, []);
}

/** The same while something is being saved that closes then. Where it stays open, its own field has what was typed. */
export function useTypeOn(isSaving: boolean): void {
  useLayoutEffect(() => {
    if (!isSaving) return;
    const end = typeOn();
    return () => void end();
  }, [isSaving]);
}
