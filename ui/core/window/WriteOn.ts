/** Anyone who has read, edited or pressed something writes on without a click: a key that is aimed at no field finds it. */
import { useEffect } from 'react';
import { isTypingNow, TYPING_MS } from './after-typing';
import { isSign, letterOf } from './command-key';
import { isMidSentence, lastField } from './in-use';
import { isSearch, isTypingIn, keepSelected, textIn } from './layers';
import { keepDoubleClicksTogether } from './second-press';
import { isGivenSince, noteParting, pressEnter } from './typed-ahead';
import { placeBeside } from './use-write-on';
import { isInSentence, isPage, wasJustWriting } from './written';

/** Letters choose there. */
const LISTS = '[role=menu], [role=listbox], [role=combobox]';

/** A key that comes so soon is written, and not pressed: nobody has seen yet where Tab has led. */
const RHYTHM_MS = 300;

/** Whether the keyboard has led to what has the focus: a button that was chosen so is meant by the next key. */
let isLedByKeys = false;
/** When a letter came since a pointer was used that no field has taken. */
let missedAt = Number.NEGATIVE_INFINITY;
/**
 * A blank that has turned the page, Enter for which it had no use, or Tab that has led away from a sentence. Whoever writes on at
 * once has meant it to part two words, and with Shift to move the line.
 */
let parting: KeyboardEvent | undefined;
/** Whether a list of choices was pressed last. Once it has closed, whatever was chosen there, letters are not meant for it. */
let isInChoices = false;
/** What was typed in an open list since a press: nothing where keys lead through it. */
let typedInList: string | undefined;
window.addEventListener(
  'pointerdown',
  ({ target }) => {
    typedInList = '';
    const pressed = target instanceof Element ? (target.closest('label')?.control ?? target) : undefined;
    isInChoices = Boolean(pressed?.closest('select'));
    isLedByKeys = false;
    missedAt = Number.NEGATIVE_INFINITY;
    parting = undefined;
  },
  { capture: true },
);
/**
 * Where the focus was before a key that leads on. Alt+← leads back to another screen, and Ctrl+Tab to this window, which hears of
 * its end alone.
 */
let leadsFrom: EventTarget | null = null;
const LEADS = /^(Tab|Arrow)/;
window.addEventListener(
  'keydown',
  (event) => {
    const { key, altKey, ctrlKey, metaKey, target, repeat } = event;
    if (LEADS.test(key) || key === 'Enter') typedInList = undefined;
    if (!LEADS.test(key)) return;
    const isInEditor = target instanceof HTMLElement && target.isContentEditable;
    parting = key === 'Tab' && isInEditor && isTypingNow() ? event : undefined;
    if (!repeat) leadsFrom = altKey || ctrlKey || metaKey ? null : target;
    // The arrows of an open list belong to its choices.
    if (key === 'Tab' || !(target instanceof HTMLOptionElement)) isInChoices = false;
  },
  { capture: true },
);
window.addEventListener(
  'keyup',
  ({ key, target }) => {
    if (!leadsFrom || !LEADS.test(key)) return;
    // Arrows may also turn to the next picture, or scroll: then the next key is meant for no button.
    const hasLed = key === 'Tab' || target !== leadsFrom;
    leadsFrom = null;
    // The arrows of a menu lead to its entries. What opened it has the focus again after it.
    const isInList = target instanceof Element && target.closest(LISTS) !== null;
    if (hasLed && !isInList) isLedByKeys = !isTypingIn(target);
  },
  { capture: true },
);

/** Keys of the screen, which stand in its `data-keys`, unless a dialog covers it, and of what was pressed. */
const isKeyFor = (pressed: Element, key: string): boolean =>
  pressed.closest(LISTS) !== null ||
  [...document.querySelectorAll<HTMLElement>('[data-keys]')].some(
    (screen) => screen.dataset.keys?.includes(key) && !screen.closest('[inert], [aria-hidden=true]'),
  );

/** A letter, digit or sign, or what was copied. */
export function isWriting(event: KeyboardEvent): boolean {
  const { key, ctrlKey, metaKey, altKey } = event;
  if ((altKey && !isSign(event)) || [...key].length !== 1) return false;
  return ctrlKey || metaKey ? letterOf(event) === 'v' : true;
}

/** Between two words, or at the end of them, a key presses no button: it may be the one that deletes. */
const isAfterMissed = ({ key, timeStamp }: KeyboardEvent): boolean =>
  /^( |Enter)$/.test(key) && timeStamp - missedAt < TYPING_MS;

const MENU = '[aria-haspopup]';

/**
 * Whoever has looked into a menu in the middle of a text of several lines ends the line there. The key would open the menu again,
 * where the next words choose. A message is sent, whatever was pressed: a reaction would be taken back. With Shift the key is
 * meant for nothing else. One that is held down has just saved the change of another message.
 */
function isLineEnd({ key, shiftKey, repeat }: KeyboardEvent, pressed: Element): boolean {
  if (key !== 'Enter' || repeat || isLedByKeys) return false;
  const left = lastField();
  if (!left || left instanceof HTMLInputElement || !isInSentence(left)) return false;
  return shiftKey || left.dataset.chatInput !== undefined || pressed.matches(MENU);
}

/**
 * Whoever sees a slip in their sentence after a press on a button takes it back there, or undoes it: the letters after it would
 * stand behind it, and nothing would bring back what was undone.
 */
function isSlip(event: KeyboardEvent): boolean {
  const { key, ctrlKey, metaKey } = event;
  const takesBack = key === 'Backspace' || ((ctrlKey || metaKey) && /^[yz]$/.test(letterOf(event)));
  const left = takesBack && !isLedByKeys && lastField();
  return left ? isInSentence(left) : false;
}

/** The field that has the focus hears of the key as if it had been pressed there, and the browser acts on it there. */
function handOn(event: KeyboardEvent): void {
  event.stopPropagation();
  if (!document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', event))) event.preventDefault();
}

const isNamedIn = (list: Element, words = ''): boolean =>
  list.textContent.toLowerCase().includes(words.toLowerCase());

/** Writes the blank or the line end before a letter that was pressed where there was no field yet. */
function partWords({ timeStamp }: KeyboardEvent): void {
  const focused = document.activeElement;
  // Where letters were held back after it, this one is in the middle of their word.
  const isParted = parting && timeStamp - parting.timeStamp < TYPING_MS && !isGivenSince(parting.timeStamp);
  const parted = isParted && focused && isTypingIn(focused) && textIn(focused).trim();
  const isLine = parting?.key === 'Enter' && !(focused instanceof HTMLInputElement);
  const isMoved = parting?.key === 'Tab' && parting.shiftKey;
  const list = parting?.target instanceof HTMLOptionElement && parting.target.closest('select');
  // A word that none of its choices has was none of them.
  const word = list && !isNamedIn(list, typedInList) ? typedInList : '';
  parting = undefined;
  if (parted && isLine) pressEnter(true);
  else if (parted && !isMoved) document.execCommand('insertText', false, `${word} `);
}

function enter(field: { focus(): void }, event: KeyboardEvent): void {
  field.focus();
  keepSelected();
  partWords(event);
}

/**
 * Whoever has pressed a list in the middle of a sentence goes on with that once it has closed: a letter would choose another
 * entry. While it is open the focus is on its entries.
 */
function isChosenMidSentence(target: Element): boolean {
  const left = isInChoices && target instanceof HTMLSelectElement && lastField();
  return left ? isInSentence(left) : false;
}

/**
 * Whoever has pressed a list in the middle of a sentence and forgets it: a word or a blank that none of its entries has gives
 * them away, and all that was typed there goes on in the sentence. A long list draws only a part of its names: there the blank
 * alone does. The list closes once it has lost the focus.
 */
function leaveList(event: KeyboardEvent, list: Element): boolean {
  const { key, ctrlKey, metaKey } = event;
  if (typedInList === undefined || !isWriting(event) || ctrlKey || metaKey) return false;
  const field = isMidSentence() ? lastField() : undefined;
  if (!field || field.closest('[inert], [aria-hidden=true]')) return false;
  const words = typedInList;
  typedInList += key;
  const isNamed = typedInList !== ' ' && isNamedIn(list, typedInList);
  if (isNamed || (key !== ' ' && !list.matches('[role=menu]'))) return false;
  typedInList = undefined;
  event.stopPropagation();
  enter(field, event);
  if (words) document.execCommand('insertText', false, words);
  return true;
}

function writeOn(event: KeyboardEvent): void {
  const { target, key, ctrlKey, metaKey } = event;
  if (!(target instanceof Element)) return;
  const isBack = parting?.shiftKey && isTypingIn(target);
  const rest = key === ' ' ? RHYTHM_MS : TYPING_MS;
  const isInColumn = parting?.key === 'Tab' && !isBack && event.timeStamp - parting.timeStamp < rest;
  if (isInColumn && target !== parting?.target && isWriting(event) && !target.closest(LISTS)) {
    const text = parting?.target as HTMLElement;
    // It parts the words itself.
    if (key === ' ') parting = undefined;
    enter(text, event);
    return;
  }
  if (isTypingIn(target) && !isChosenMidSentence(target)) {
    // The blank may have closed what was looked up, and the field below has the focus again.
    if (parting?.key === ' ' && isWriting(event)) partWords(event);
    else if (target instanceof HTMLOptionElement && typedInList !== undefined) {
      // It closes the open list of choices.
      if (key === ' ') parting = event;
      else if (isWriting(event)) typedInList += key;
    }
    return;
  }
  const list = target.closest(LISTS);
  if (list && leaveList(event, list)) return;
  if (isAfterMissed(event)) {
    event.preventDefault();
    event.stopPropagation();
    return;
  }
  // A list has opened for the letter: Enter chooses there.
  if (list) missedAt = Number.NEGATIVE_INFINITY;
  // It sends or creates what is written, whatever was looked at before.
  if (key === 'Enter' && (ctrlKey || metaKey)) return;
  const endsLine = isLineEnd(event, target);
  const takesBack = isSlip(event);
  if (key === 'Enter' && !endsLine && isPage(target)) parting = event;
  if (!(isWriting(event) || endsLine || takesBack) || isKeyFor(target, key)) return;
  const place = placeBeside(target, isLedByKeys);
  if (takesBack) {
    if (!place || place.field !== lastField()) return;
    enter(place.field, event);
    handOn(event);
    return;
  }
  const isBlank = key === ' ' || endsLine;
  // A blank turns pages, and presses the button to which the keyboard has led; elsewhere it parts the words of what was begun.
  if (isBlank && (!place?.begun.trim() || (isLedByKeys && target.closest('button')))) {
    if (key === ' ' && !(isLedByKeys && target.closest('button'))) {
      parting = event;
      noteParting(event);
    }
    // An entry has led from the sentence to another screen: the next letters would choose in its menu.
    if (key === ' ' && !isLedByKeys && target.matches(MENU) && wasJustWriting()) {
      event.preventDefault();
      event.stopPropagation();
    }
    return;
  }
  if (place) enter(place.field, event);
  else missedAt = event.timeStamp;
  // It would open the menu again whose entry was chosen last.
  if (isBlank) event.stopPropagation();
  if (!endsLine) return;
  event.preventDefault();
  pressEnter(event.shiftKey);
}

/** Where somebody was before they looked something up. */
let before: EventTarget | null = null;
window.addEventListener('focusin', ({ target, relatedTarget }) => {
  if (isSearch(target) && !isSearch(relatedTarget)) before = relatedTarget;
});

/**
 * Escape in an empty search field leads back, and closes nothing there but the panel of the search itself. The one that empties
 * it comes here when it is released, and leads back to a text alone.
 */
function leaveSearch(event: KeyboardEvent): void {
  const { key, target, type } = event;
  if (key !== 'Escape' || !isSearch(target) || target.value) return;
  const place = before instanceof HTMLElement ? before : undefined;
  if (type === 'keyup' && !(place && isTypingIn(place) && textIn(place).trim())) return;
  target.blur();
  place?.focus();
  if (!target.matches('[data-find-in-chat]')) event.preventDefault();
}

/** Just above the first line browsers put the caret in front of the whole text. Whoever presses there means the line. */
function pressAbove({ target: field, clientX, clientY, shiftKey }: MouseEvent): void {
  if (!(field instanceof HTMLTextAreaElement) || field.selectionEnd > 0 || shiftKey) return;
  const { paddingTop, lineHeight } = getComputedStyle(field);
  const top = field.getBoundingClientRect().top + Number.parseFloat(paddingTop);
  if (field.scrollTop > 0 || clientY >= top) return;
  const place = document.caretPositionFromPoint?.(clientX, top + Number.parseFloat(lineHeight) / 2);
  if (place?.offsetNode === field) field.setSelectionRange(place.offset, place.offset);
}

/** Has every key find its field in this window. */
export function WriteOn(): null {
  useEffect(keepDoubleClicksTogether, []);
  useEffect(() => {
    const ended = new AbortController();
    const { signal } = ended;
    document.addEventListener('keydown', writeOn, { capture: true, signal });
    document.addEventListener('keydown', leaveSearch, { signal });
    document.addEventListener('keyup', leaveSearch, { signal });
    document.addEventListener('click', pressAbove, { signal });
    // The right button, as to paste.
    document.addEventListener('contextmenu', pressAbove, { signal });
    return () => ended.abort();
  }, []);
  return null;
}
