import { useEffect } from 'react';
import { toast } from '../toast';

/** The field that has just had no room: of a sentence that goes on there, only the first letter is told of. */
let full: EventTarget | null = null;

function tellIfShortened({ target, data, defaultPrevented }: InputEvent): void {
  const isField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
  if (!isField || target.maxLength < 0 || !data || defaultPrevented) return;
  const { value, maxLength, selectionStart, selectionEnd } = target;
  const room = maxLength - value.length + (selectionEnd ?? 0) - (selectionStart ?? 0);
  const isShortened = data.length > room;
  if (isShortened && (full !== target || data.length > 1))
    toast.info('The end is missing', `There is room for ${maxLength.toLocaleString()} characters here.`);
  full = isShortened ? target : null;
}

/** A field with a limit drops the end of what is typed or pasted into it. Anyone who writes there hears of it. */
export function ShortenedTextNotice(): null {
  useEffect(() => {
    document.addEventListener('beforeinput', tellIfShortened);
    return () => document.removeEventListener('beforeinput', tellIfShortened);
  }, []);
  return null;
}
