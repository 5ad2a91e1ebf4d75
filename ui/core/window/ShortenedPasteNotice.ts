import { useEffect } from 'react';
import { toast } from '../toast';

function tellIfShortened({ target, clipboardData, defaultPrevented }: ClipboardEvent): void {
  const isField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
  if (!isField || target.maxLength < 0 || defaultPrevented) return;
  const { value, maxLength, selectionStart, selectionEnd } = target;
  const room = maxLength - value.length + (selectionEnd ?? 0) - (selectionStart ?? 0);
  const pasted = clipboardData?.getData('text/plain') ?? '';
  if (pasted.length > room)
    toast.info('The end is missing', `There is room for ${maxLength.toLocaleString()} characters here.`);
}

/** A field with a limit drops the end of what is pasted into it. Anyone who pastes hears of it. */
export function ShortenedPasteNotice(): null {
  useEffect(() => {
    document.addEventListener('paste', tellIfShortened);
    return () => document.removeEventListener('paste', tellIfShortened);
  }, []);
  return null;
}
