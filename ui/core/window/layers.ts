import {
  type FocusEvent,
  type RefObject,
  useEffectEvent,
  useInsertionEffect,
  useLayoutEffect,
  useRef,
} from 'react';
import { textOfEditor } from './caret';

/**
 * `isLed` says that somebody was led to a field below: what is written in the layer is not given up with it. Answering false
 * leaves the key to others, which was meant for another field.
 */
type Close = (isLed?: boolean) => unknown;

/**
 * What becomes of a layer for anyone who is led to a field below it: it `stays`, or `gives way` and closes. What lies `beside`
 * the rest, as a field that Escape leaves, keeps no key of the screen and covers nothing.
 */
type Way = 'stays' | 'gives way' | 'beside';

interface Layer {
  close: Close;
  way: Way;
  /** Where the focus was when it opened, and the layer that this may have belonged to. */
  opener: Element | null;
  /** What the opener stood in and can have the focus itself, such as the row of a list. */
  around?: Element | null;
  below: Layer | undefined;
}

/** All that lies on top of the page, the topmost last. */
const layers: Layer[] = [];

/** What goes on once nothing lies on top of the page. */
const waiting = new Set<() => void>();

/** The layer that closed last, until anything takes the focus: one that takes its place was opened from it. */
let closed: Layer | undefined;
window.addEventListener(
  'focusin',
  () => {
    closed = undefined;
  },
  { capture: true },
);

/** Whether words are selected where somebody writes. */
export function hasSelection(): boolean {
  const field = document.activeElement;
  return field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
    ? field.selectionStart !== field.selectionEnd
    : document.getSelection()?.isCollapsed === false;
}

/**
 * What was selected there, as to copy it or by Tab on its way, is not written over by a key that was aimed at no field, nor by one
 * that comes after a look at something else: nobody sees the selection any more, or thinks of it.
 */
export function keepSelected(): void {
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

/**
 * The focus goes back to the opener, or to the row whose tools have been put away with it. When that closed with its own
 * layer, it goes to what had opened that. When nothing of it is left, as after the deletion of what the menu belonged
 * to, the keyboard goes on in the work.
 */
function giveFocusBack(layer: Layer | undefined): void {
  const left = [layer?.opener, layer?.around].find((element) => element?.isConnected);
  if (!layer) document.querySelector('main')?.focus();
  else if (left instanceof HTMLElement) {
    left.focus();
    if (isTypingIn(left)) keepSelected();
  } else giveFocusBack(layer.below);
}

/**
 * Enters something that opens on top of the page: a dialog, drawer or menu, a panel that covers the content, and also
 * a field that Escape should leave. Returns the operation that takes it out again.
 */
export function openLayer(close: Close, opener = document.activeElement, way: Way = 'stays'): () => void {
  const around = opener?.parentElement?.closest('[tabindex]');
  // Where a layer takes the place of another nothing has the focus until it is there: then the one before knows where it was.
  const layer = {
    close,
    way,
    opener: opener === document.body ? null : opener,
    around,
    below: closed ?? layers.at(-1),
  };
  layers.push(layer);
  return () => {
    layers.splice(layers.indexOf(layer), 1);
    closed = layer;
    setTimeout(() => {
      if (document.activeElement === document.body) giveFocusBack(layer);
      if (isAnythingOpen()) return;
      for (const goOn of waiting) goOn();
      waiting.clear();
    });
  };
}

/** `openLayer` for a component: entered for as long as `open` is true. */
export function useLayer(
  open: boolean,
  close: Close,
  opener?: RefObject<HTMLElement | null>,
  way: Way = 'stays',
): void {
  const closeNow = useEffectEvent(close);
  const before = useRef<Element>(null);
  // Before a field of the layer takes the focus by itself, which comes before all other effects.
  useInsertionEffect(() => {
    if (open) before.current = document.activeElement;
  }, [open]);
  useLayoutEffect(
    () => (open ? openLayer((isLed) => closeNow(isLed), opener?.current ?? before.current, way) : undefined),
    [open, opener, way],
  );
}

/** Closes what would keep the keys from a field to which somebody is led, as by a press on a notice: a menu, a picture. */
export function clearWay(): void {
  for (const layer of layers.toReversed()) if (layer.way === 'gives way') layer.close(true);
}

/** Where somebody writes. */
export const FIELDS =
  'textarea, select, input:not([type=checkbox], [type=radio], [type=range]), [contenteditable=true]';

/**
 * Whether a key is aimed at a text, where letters and arrows have a meaning of their own. The buttons of code in a description are
 * none.
 */
export const isTypingIn = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest(`${FIELDS}, [contenteditable=false]`)?.matches(FIELDS) === true;

/** What stands in a field, whatever kind it is. */
export function textIn(field: Element): string {
  const isOfForm = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement;
  return isOfForm ? field.value : (textOfEditor(field) ?? field.textContent ?? '');
}

/** Whether the employee is in the middle of a text, in this window or called away from it. */
export function isMidText(): boolean {
  const field = document.activeElement;
  return field !== null && isTypingIn(field) && textIn(field).trim() !== '';
}

/** The last one last. */
let left: readonly HTMLElement[] = [];
window.addEventListener('focusout', ({ target }) => {
  if (target instanceof HTMLElement && isTypingIn(target))
    left = [...left.filter((field) => field.isConnected && field !== target), target];
});

/**
 * The field that was left last: anyone who was called away from it writes on in it. Those of a dialog or menu that has closed
 * meanwhile count no more. `except` names fields that lie on the way.
 */
export const leftField = (except = ':not(*)'): HTMLElement | undefined =>
  left.findLast((field) => field.isConnected && !field.matches(except));

/** Whoever has finished a text is called away from none. */
export const forgetLeft = (): void => {
  left = [];
};

export const DIALOGS = '[role=dialog], [role=alertdialog]';

/** Another window, a question, or a dialog that nobody in the field has asked for, as of a call: whoever was writing goes on after it. */
export function isCalledAway({ currentTarget, relatedTarget }: FocusEvent<HTMLElement>): boolean {
  const dialog = relatedTarget?.closest(DIALOGS);
  return document.activeElement === currentTarget || (dialog ? !dialog.contains(currentTarget) : false);
}

/** The keys of a screen act only while this is false. */
export function isAnythingOpen(): boolean {
  return layers.some(({ way }) => way !== 'beside');
}

/** Until nothing lies on top of the page any more, such as a call that has just ended. */
export const untilClear = async (): Promise<void> => {
  if (isAnythingOpen()) await new Promise<void>((goOn) => waiting.add(goOn));
};

/** A field in which somebody looks something up. */
export const isSearch = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.matches('[inputmode=search], [type=search]');
/** When Escape has put away what was looked up beside a text. */
let putAwayAt = Number.NEGATIVE_INFINITY;
/** Whoever presses it twice to be sure does not mean the text to which the first one has led back. */
const TWICE_MS = 1000;

// Escape belongs to the topmost layer alone: neither a layer below nor a key of the screen may see it as well. While a word is
// composed, as in Japanese, all keys choose among its forms: nothing else may act on them. Safari tells of the one that ended the
// word only after its end, with the code of a key that an input method has taken.
window.addEventListener(
  'keydown',
  (event) => {
    const hasEndedWord = event.keyCode === 229 && /^(Enter|Escape)$/.test(event.key);
    if (event.isComposing || hasEndedWord) return event.stopImmediatePropagation();
    const { key, target, timeStamp } = event;
    if (key !== 'Escape') return;
    const isAgain = !isSearch(target) && timeStamp - putAwayAt < TWICE_MS;
    if (isSearch(target) && target.value && !target.closest(DIALOGS)) putAwayAt = timeStamp;
    const top = layers.at(-1);
    if (!top && !isAgain) return;
    // An open list of choices is the browser's own and closes by itself.
    const isForList = target instanceof HTMLOptionElement;
    if (!isForList && !isAgain && !event.repeat && top?.close() === false) return;
    event.stopImmediatePropagation();
    if (!isForList) event.preventDefault();
  },
  { capture: true },
);

// Once nothing is left to undo in a field, the browser takes back what was written last in another one, also under a dialog.
window.addEventListener(
  'beforeinput',
  (event) => {
    const { activeElement } = document;
    const written = event.target as Element;
    if (!event.inputType.startsWith('history') || !activeElement || written === activeElement) return;
    const dialog = activeElement.closest(DIALOGS);
    if (!isTypingIn(activeElement) && (!dialog || dialog.contains(written))) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  },
  { capture: true },
);
