import {
  type KeyboardEvent as KeyPress,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
} from 'react';
import { isAnythingOpen, isTypingIn, leftField } from './layers';
import { typeOn } from './typed-ahead';

/** A field of the page, or what stands for one. */
interface Field {
  readonly value: string;
  focus(): void;
}

/** Whether the keyboard has led on since a pointer was used last. */
let isLedByKeys = false;
window.addEventListener(
  'pointerdown',
  () => {
    isLedByKeys = false;
  },
  { capture: true },
);
window.addEventListener(
  'keyup',
  ({ key }) => {
    isLedByKeys ||= /^(Tab|Arrow)/.test(key);
  },
  { capture: true },
);

/**
 * A letter, digit or sign, or what was copied. A blank turns pages, and presses the button to which the keyboard has led;
 * elsewhere it parts the words of a text that stands half-written.
 */
function isWriting({ key, ctrlKey, metaKey, altKey }: KeyboardEvent, pressed: Element, text = ''): boolean {
  if (altKey || [...key].length !== 1) return false;
  if (ctrlKey || metaKey) return key.toLowerCase() === 'v';
  return key !== ' ' || (text.trim() !== '' && !(isLedByKeys && pressed.closest('button')));
}

function writeIn(field: Pick<Field, 'focus'> | null, event: KeyboardEvent | KeyPress): void {
  field?.focus();
  // A blank would open the menu again whose entry was chosen last.
  if (event.key === ' ') event.stopPropagation();
}

/**
 * Anyone who has read, edited or pressed something writes on without a click: the key finds the field of the screen. Where there
 * are several, `isMeant` tells by what was pressed last, or the body of the page, whether it is this one.
 */
export function useWriteOn(
  field: RefObject<Field | null>,
  isMeant: (pressed: Element) => boolean = () => true,
): void {
  const write = useEffectEvent((event: KeyboardEvent) => {
    const { target } = event;
    if (!(target instanceof Element) || isTypingIn(target) || isAnythingOpen()) return;
    if (!isWriting(event, target, field.current?.value) || !isMeant(target)) return;
    writeIn(field.current, event);
  });
  useEffect(() => {
    const press = (event: KeyboardEvent) => write(event);
    document.addEventListener('keydown', press, { capture: true });
    return () => document.removeEventListener('keydown', press, { capture: true });
  }, []);
}

/** The same in a form of several fields, as its `onKeyDownCapture`: the key finds the one that was left for a value beside it. */
export function writeOnInForm(event: KeyPress<HTMLElement>): void {
  const { currentTarget: form, nativeEvent } = event;
  const target = event.target as Element;
  const field = leftField();
  // What stands on top of the form, such as a picker, has keys of its own.
  if (!form.contains(target) || isTypingIn(target) || !field || !form.contains(field)) return;
  const text = field instanceof HTMLInputElement ? field.value : (field.textContent ?? '');
  if (!isWriting(nativeEvent, target, text)) return;
  writeIn(field, event);
}

/** The same while something is being saved that closes then. Where it stays open, its own field has what was typed. */
export function useTypeOn(isSaving: boolean): void {
  useLayoutEffect(() => {
    if (!isSaving) return;
    const end = typeOn();
    return () => void end();
  }, [isSaving]);
}
