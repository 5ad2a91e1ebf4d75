/** Which text somebody is in the middle of, also while something else has the focus. */
import { forgetLeft, isMidText, isTypingIn, leftField, textIn } from './layers';
import {
  forgetSaved,
  halfWrittenField,
  halfWrittenHere,
  isInSentence,
  isLongSaved,
  SEARCHES,
} from './written';

/** Nobody writes on in a search, nor in what is being saved. */
const PASSED = `${SEARCHES}, [readonly]`;

/** Where somebody is writing, or was before they pressed something. */
export const fieldInUse = (): Element | undefined =>
  isTypingIn(document.activeElement) ? (document.activeElement ?? undefined) : leftField(PASSED);

/** Whether the next words belong to a text that was begun here: whoever has looked into a menu meanwhile goes on with it. */
export function isMidSentence(): boolean {
  const left = leftField(PASSED);
  return isMidText() || (left !== undefined && textIn(left).trim() !== '' && isInSentence(left));
}

/** Whether this text was being written when the screen was left, for whoever has its field on a page of its own. */
export const isHalfWritten = (text: string): boolean =>
  text.trim() !== '' && halfWrittenHere()[0]?.words === text;

/** Where somebody was writing before they pressed something, or left this screen. */
export function lastField(): HTMLElement | undefined {
  const left = leftField(PASSED);
  const isOver = left && !left.dataset.chatInput && isLongSaved(left);
  return left && !isOver ? left : halfWrittenField();
}

/**
 * Leaves a text that is saved in its place, for whoever has ended it by a key, as Escape. The next letter is meant for the keys
 * of the screen, and goes on neither there nor in what was saved before.
 */
export function finishText(field: HTMLElement): void {
  field.blur();
  forgetLeft();
  forgetSaved();
}
