/**
 * A double click is meant for what its first press has met. Where that has closed, opened or moved something, the second press
 * would meet what lies there now, as the next entry of a list or a text below it, or close again what has just opened.
 */
import { FIELDS, isTypingIn } from './layers';

const CONTROLS =
  'a, button, summary, label, input, [role=button], [role=option], [role^=menuitem], [role=tab]';
/** The longest that a browser takes for a double click. */
const DOUBLE_MS = 500;

interface Press {
  on: Element;
  isOpen: string | null;
  fields: readonly Element[];
  at: number;
}
let last: Press | undefined;
let isAstray = false;

const isIn = (fields: readonly Element[], target: Element | null): boolean =>
  target !== null && fields.includes(target);

/** A field that the first press has opened is meant, as the title that was pressed to change it. */
function goesAstray(first: Press, { on, isOpen }: Press): boolean {
  if (on !== first.on) return !on.matches(FIELDS) || isIn(first.fields, on);
  return isOpen !== first.isOpen && !on.matches(FIELDS);
}

function stop(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}

/** A dialog closes at a press beside it before the browser has counted the presses. */
function beforePress(event: PointerEvent): void {
  if (last && !last.on.isConnected && event.timeStamp - last.at < DOUBLE_MS) event.stopPropagation();
}

function onPress(event: MouseEvent): void {
  const target = event.target as Element;
  const on = target.closest(FIELDS) ?? target.closest(CONTROLS) ?? document.body;
  const press = {
    on,
    isOpen: on.getAttribute('aria-expanded'),
    fields: [...document.querySelectorAll(FIELDS)],
    at: event.timeStamp,
  };
  const first = event.detail > 1 ? last : undefined;
  last = press;
  isAstray = first !== undefined && goesAstray(first, press);
  if (isAstray) stop(event);
  // The caret stays in the field that the first has opened, as that of a thread.
  else if (first && !isTypingIn(target) && isTypingIn(document.activeElement)) {
    if (!isIn(first.fields, document.activeElement)) event.preventDefault();
  }
}

function afterPress(event: MouseEvent): void {
  if (isAstray && event.detail > 1) stop(event);
}

/** For the whole window. Returns how to end it. */
export function keepDoubleClicksTogether(): () => void {
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  window.addEventListener('pointerdown', beforePress, options);
  window.addEventListener('mousedown', onPress, options);
  window.addEventListener('click', afterPress, options);
  window.addEventListener('dblclick', afterPress, options);
  return () => listening.abort();
}
