/** Whoever comes back to a text goes on where they were: the caret is there again. */
import { useEffect } from 'react';
import { isAnythingOpen, textIn } from './layers';
import { isLedToField, typeOnScreen } from './typed-ahead';
import {
  CALLED_AWAY_MS,
  fieldOf,
  halfWrittenField,
  halfWrittenHere,
  isIn,
  isPage,
  refresh,
  SEARCHES,
  SENTENCE_MS,
  screenNow,
} from './written';

/** Where the caret stood in a text when its field went with its screen. */
export const caretLeft = (field: Element): number | undefined =>
  halfWrittenHere(field).find(isIn(field))?.caret;

const entered = new WeakSet<Element>();
// Whoever comes to a text by other means than a click writes on where they left it, or at its end. The browser would begin in
// front of it. What selects its text by itself does so after this.
window.addEventListener(
  'focusin',
  ({ target }) => {
    const isText = target instanceof HTMLTextAreaElement;
    if (!(isText || target instanceof HTMLInputElement) || entered.has(target)) return;
    entered.add(target);
    const caret =
      caretLeft(target) ?? (isText && target.selectionEnd === 0 ? target.value.length : undefined);
    if (caret !== undefined) target.setSelectionRange(caret, caret);
  },
  { capture: true },
);

window.addEventListener('focusout', ({ target, relatedTarget }) => {
  const left = refresh(target);
  if (!left || isLedToField() || (relatedTarget instanceof Element && !isPage(relatedTarget))) return;
  // Neither another window nor the end of the screen is the end of the text.
  setTimeout(() => {
    left.isDone = (target as Element).isConnected && document.activeElement !== target;
  });
});

/** For a field that opens by itself: whether somebody was writing in it last, and is not led to another one. */
export const isWrittenLast = (field: Element | null): boolean =>
  !isLedToField() && halfWrittenField() === field;

/** What somebody was in the middle of when they left this screen. A text that was saved meanwhile may be finished. */
function leftUnfinished() {
  const last = halfWrittenHere().find(({ screen }) => screen === screenNow());
  const isLong = last && Date.now() - last.at > (last.isUnsent ? CALLED_AWAY_MS : SENTENCE_MS);
  return isLong || last?.isDone ? undefined : last;
}

/** For what has just led to a screen: what is typed before its half-written text shows is written there. */
export function typeOnWhereLeft(): void {
  if (leftUnfinished()) typeOnScreen();
}

/** A screen that does not show the field after so long has put it away. */
const PATIENCE = 10_000;

/** Gives the caret back as soon as its field shows. To be called with the route of the open screen, with its query. */
export function useGoOn(route: string): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another screen has opened
  useEffect(() => {
    const left = leftUnfinished();
    if (!left) return;
    const isOver = new AbortController();
    const { signal } = isOver;
    const end = () => isOver.abort();
    // What was pressed to come here, or a search that is over. Arrows go on to the next tab.
    const led = document.activeElement;
    const hasLedHere = (element: Element): boolean =>
      element === led &&
      (element.matches('a, [role=tab]:not(:focus-visible)') ||
        (element.matches(SEARCHES) && textIn(element) === ''));
    const look = (): void => {
      const { activeElement } = document;
      // Anyone who has turned to something else meanwhile, as to a search, stays there.
      const isFree = !activeElement || isPage(activeElement) || hasLedHere(activeElement);
      const field = isFree && !isAnythingOpen() ? fieldOf(left) : undefined;
      if (!field) return;
      end();
      field.focus();
      // A number is selected for anyone who comes to it, but not for those who were in the middle of it.
      const { caret } = left;
      if (field instanceof HTMLInputElement && caret !== undefined) field.setSelectionRange(caret, caret);
    };
    const fields = new MutationObserver(look);
    fields.observe(document.body, { childList: true, subtree: true });
    const timer = setTimeout(end, PATIENCE);
    signal.addEventListener('abort', () => {
      fields.disconnect();
      clearTimeout(timer);
    });
    // Anyone who presses something, or writes elsewhere, means that.
    for (const act of ['pointerdown', 'input']) window.addEventListener(act, end, { capture: true, signal });
    look();
    return end;
  }, [route]);
}
