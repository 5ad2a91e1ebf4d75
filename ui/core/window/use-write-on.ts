/** Anyone who has read, edited or pressed something writes on without a click: a key that is aimed at no field finds it. */
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { TYPING_MS } from './after-typing';
import { isSign } from './command-key';
import { isAnythingOpen, isTypingIn, leftField, textIn } from './layers';
import { typeOn } from './typed-ahead';

interface Field {
  readonly value: string;
  focus(): void;
}

/** The field of a screen that takes what is typed beside it. */
interface OwnField {
  field: RefObject<Field | null>;
  isMeant(pressed: Element): boolean;
}

const ownFields = new Set<OwnField>();

/** Letters choose there. */
const LISTS = '[role=menu], [role=listbox], [role=combobox]';

/** Whether the keyboard has led to what has the focus: a button that was chosen so is meant by the next key. */
let isLedByKeys = false;
/** When a letter came since a pointer was used that no field has taken. */
let missedAt = Number.NEGATIVE_INFINITY;
window.addEventListener(
  'pointerdown',
  () => {
    isLedByKeys = false;
    missedAt = Number.NEGATIVE_INFINITY;
  },
  { capture: true },
);
window.addEventListener(
  'keyup',
  ({ key, target }) => {
    // The arrows of a menu lead to its entries. What opened it has the focus again after it.
    const isInList = target instanceof Element && target.closest(LISTS) !== null;
    if (/^(Tab|Arrow)/.test(key) && !isInList) isLedByKeys = !isTypingIn(target);
  },
  { capture: true },
);

/** Whoever has written so shortly before goes on with the sentence: a press or a look at something parts no words. */
const SENTENCE_MS = 60_000;
const writtenAt = new WeakMap<EventTarget, number>();
window.addEventListener(
  'input',
  ({ target }) => {
    if (target) writtenAt.set(target, Date.now());
  },
  { capture: true },
);
const isInSentence = (field: HTMLElement): boolean => Date.now() - (writtenAt.get(field) ?? 0) < SENTENCE_MS;

/** Whoever has looked something up there writes on where they were writing before. */
const SEARCHES = '[inputmode=search], [type=search], [role=combobox]';
/** Nobody writes sentences there. */
const NO_TEXT =
  'select, [inputmode=decimal], [inputmode=numeric], [type=number], [type=date], [inert] *, [aria-hidden=true] *';

interface Place {
  field: Pick<Field, 'focus'>;
  /** What stands half-written there. */
  begun: string;
}

/**
 * Where somebody writes on who has pressed something since. When that has gone, as a menu has, it is the body of the page.
 * A message that was begun goes before the field beside what was pressed, and that before any other text.
 */
function placeBeside(pressed: Element): Place | undefined {
  const last = leftField(SEARCHES);
  const kind = last?.dataset.chatInput;
  // A letter on a button that somebody has chosen with Tab may go on in a message, but changes no other text.
  const isMeant = kind || !isLedByKeys || pressed === document.body;
  const left = last && isMeant && !last.matches(NO_TEXT) ? { field: last, begun: textIn(last) } : undefined;
  const panel = pressed.closest<HTMLElement>('[role=dialog]');
  if (left && panel?.contains(left.field)) return left;
  // One that only shows something closes for anyone who writes on.
  if (isAnythingOpen() && panel?.dataset.onlyRead === undefined) return undefined;
  if (left && (pressed === document.body || (kind && left.begun))) return left;

  const fields = [...ownFields].flatMap(({ field: { current }, isMeant }) =>
    current ? { field: current, begun: current.value, isMeant } : [],
  );
  const own = fields.find(({ isMeant }) => isMeant(pressed));
  // A text that was finished long ago is not in the middle of a word when its page is turned.
  const isBegun = left && (pressed.closest('button') || isInSentence(left.field));
  const other = left && { ...left, begun: isBegun ? left.begun : '' };
  // At last what was begun before the employee looked something up on another screen.
  return own ?? other ?? fields.find(({ begun }) => begun);
}

/** Keys of the screen, which stand in its `data-keys`, and of what was pressed. */
const isKeyFor = (pressed: Element, key: string): boolean =>
  pressed.closest(LISTS) !== null ||
  [...document.querySelectorAll<HTMLElement>('[data-keys]:not([inert])')].some(({ dataset }) =>
    dataset.keys?.includes(key),
  );

/** A letter, digit or sign, or what was copied. */
function isWriting(event: KeyboardEvent): boolean {
  const { key, ctrlKey, metaKey, altKey } = event;
  if ((altKey && !isSign(event)) || [...key].length !== 1) return false;
  return ctrlKey || metaKey ? key.toLowerCase() === 'v' : true;
}

/**
 * What was selected there, as to copy it or by Tab on its way, is not written over by a key that was aimed at no field: nobody
 * sees the selection any more.
 */
function keepSelected(): void {
  const field = document.activeElement;
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) {
    const { selectionEnd: end } = field;
    if (end !== null) field.setSelectionRange(end, end);
    return;
  }
  const selection = document.getSelection();
  if (!selection || selection.isCollapsed) return;
  selection.collapseToEnd();
  // An editor would hear of it only after the key.
  document.dispatchEvent(new Event('selectionchange'));
}

/** Between two words, or at the end of them, a key presses no button: it may be the one that deletes. */
const isAfterMissed = ({ key, timeStamp }: KeyboardEvent): boolean =>
  /^( |Enter)$/.test(key) && timeStamp - missedAt < TYPING_MS;

function writeOn(event: KeyboardEvent): void {
  const { target, key } = event;
  if (!(target instanceof Element) || isTypingIn(target)) return;
  if (isAfterMissed(event)) {
    event.preventDefault();
    event.stopPropagation();
    return;
  }
  if (!isWriting(event) || isKeyFor(target, key)) return;
  const place = placeBeside(target);
  const isBlank = key === ' ';
  // A blank turns pages, and presses the button to which the keyboard has led; elsewhere it parts the words of what was begun.
  if (isBlank && (!place?.begun.trim() || (isLedByKeys && target.closest('button')))) return;
  if (!place) missedAt = event.timeStamp;
  place?.field.focus();
  if (place) keepSelected();
  // It would open the menu again whose entry was chosen last.
  if (isBlank) event.stopPropagation();
}

/** Has every key find its field in this window. */
export function WriteOn(): null {
  useEffect(() => {
    document.addEventListener('keydown', writeOn, { capture: true });
    return () => document.removeEventListener('keydown', writeOn, { capture: true });
  }, []);
  return null;
}

/** Names the field of a screen. Where there are several, `isMeant` tells by what was pressed last whether it is this one. */
export function useWriteOn(
  field: RefObject<Field | null>,
  isMeant: (pressed: Element) => boolean = () => true,
): void {
  const isMeantNow = useEffectEvent(isMeant);
  useEffect(() => {
    const own = { field, isMeant: (pressed: Element) => isMeantNow(pressed) };
    ownFields.add(own);
    return () => void ownFields.delete(own);
  }, [field]);
}

/** The same while something is being saved that closes then. Where it stays open, its own field has what was typed. */
export function useTypeOn(isSaving: boolean): void {
  useLayoutEffect(() => {
    if (!isSaving) return;
    const end = typeOn();
    return () => void end();
  }, [isSaving]);
}
