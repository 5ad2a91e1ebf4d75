/**
 * A double click is meant for what its first press has met. Where that has closed, opened or moved something, the second press
 * would meet what lies there now, as the next entry of a list or a text below it, or undo the first.
 */
import { FIELDS, isTypingIn, textIn } from './layers';

const CONTROLS =
  'a, button, summary, label, input, [role=button], [role=option], [role^=menuitem], [role=tab]';
/** The longest that a browser takes for a double click. */
const DOUBLE_MS = 500;
const DOUBLE_PX = 5;

interface Press {
  on: Element;
  /** Whether it had opened something or was chosen, before the press. */
  isOn: boolean;
  fields: readonly Element[];
  event: PointerEvent;
}
/** The press before, and the one that has just come. */
let first: Press | undefined;
let press: Press | undefined;
let isAstray = false;

const isOn = (on: Element): boolean =>
  on.matches('[aria-expanded=true], [aria-selected=true], [aria-checked=true]');

const isIn = (fields: readonly Element[], target: Element | null): boolean =>
  target !== null && fields.includes(target);

/**
 * Whether the first press has made a field of what it met, as of a title. Others only come to lie there, as that of a task
 * below its entry in a list.
 */
function isFieldOf(before: Press, now: Press): boolean {
  if (!now.on.matches(FIELDS) || isIn(before.fields, now.on)) return false;
  const pressed = (before.event.target as Element).textContent.trim();
  return pressed !== '' && textIn(now.on).includes(pressed);
}

function goesAstray(before: Press, now: Press): boolean {
  if (now.on !== before.on) return !isFieldOf(before, now);
  return now.isOn !== before.isOn && !now.on.matches(FIELDS);
}

const isDouble = (before: PointerEvent, now: PointerEvent): boolean =>
  now.timeStamp - before.timeStamp < DOUBLE_MS &&
  Math.hypot(now.clientX - before.clientX, now.clientY - before.clientY) < DOUBLE_PX;

function stop(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}

/** Menus and dialogs close at a press beside them, before the browser has counted the presses. */
function beforePress(event: PointerEvent): void {
  const target = event.target as Element;
  const on = target.closest(FIELDS) ?? target.closest(CONTROLS) ?? document.body;
  first = press;
  press = { on, isOn: isOn(on), fields: [...document.querySelectorAll(FIELDS)], event };
  if (!first || !isDouble(first.event, event)) return;
  const hasOpened = !first.isOn && isOn(first.on) && (on === first.on || target.contains(first.on));
  if (hasOpened || !first.on.isConnected) event.stopPropagation();
}

function onPress(event: MouseEvent): void {
  isAstray = false;
  if (event.detail < 2 || !first || !press) return;
  isAstray = goesAstray(first, press);
  // The caret stays in the field that the first has opened, as that of a thread.
  const { activeElement } = document;
  const isInNew = isTypingIn(activeElement) && !isIn(first.fields, activeElement);
  if (isAstray) stop(event);
  else if (isInNew && !isTypingIn(event.target)) event.preventDefault();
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
