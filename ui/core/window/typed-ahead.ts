/** What somebody types on the way to a field that is not there yet, such as after choosing a chat on another screen. */
import { listen } from '../events';
import { TYPING_MS } from './after-typing';
import { isMac } from './command-key';
import {
  clearWay,
  DIALOGS,
  FIELDS,
  hasSelection,
  isAnythingOpen,
  isMidText,
  isTypingIn,
  leftField,
} from './layers';

declare module '../events' {
  interface WindowEvents {
    /**
     * The screen is about to go, with the session or by the browser's Back and Forward, and still there. A listener says if
     * it has written in a field, which keeps that only after this task.
     */
    'screen:leaving': { hasWritten?: boolean };
  }
}

/** Anyone who has not arrived so long after the last key has gone elsewhere. */
const PATIENCE = 10_000;

let typed = '';
/** A new line of the same message, as Shift+Enter begins one. Enter alone, which sends it, is "\n" there. */
const NEW_LINE = '\v';
/** What follows it was meant for the next field of a form. */
const NEXT_FIELD = '\t';
/** So many fields on, if words follow and no press on a button. */
let ledOn = '';
/** Whether the place is open: the field that has the focus there, or takes it, is the one that was meant. */
let isOpen = false;
/** Whether something lies over the window. However long it does, the text below it waits. */
let isCovered = false;
let coveredAt = 0;
/** Whether that only tells of something, as of the end of a call: Enter answers nothing there. */
let isTold = false;
/** Whoever presses a key so soon has not seen yet what covers the text. */
const REACTION_MS = 400;
/** Whether something is being saved, which may take long on a slow line. */
let isSaving = false;
/** When the last key was held back. */
let typedAt = 0;
/** A press that is handed on, which is not to be caught again. */
let given: KeyboardEvent | undefined;
let heard: AbortController | undefined;
/** That of what is being written in its field now. */
let giving: AbortController | undefined;
/** When something that was held back was written last. */
let givenAt = Number.NEGATIVE_INFINITY;
export const isGivenSince = (moment: number): boolean => givenAt > moment;
let timer: ReturnType<typeof setTimeout>;

/** There is no such place, or the person has gone elsewhere. */
export function forgetTyped(): void {
  heard?.abort();
  heard = undefined;
  typed = '';
}

listen('leaving:declined', forgetTyped);

function waitOn(patience = PATIENCE): void {
  clearTimeout(timer);
  if (!isCovered && !isSaving) timer = setTimeout(forgetTyped, patience);
}

const isPress = (key: string, target: EventTarget | null): boolean =>
  /^( |Enter)$/.test(key) && target instanceof Element && target.closest('button, a') !== null;

const isCommand = (event: KeyboardEvent): boolean =>
  (event.ctrlKey || event.metaKey) && !event.getModifierState('AltGraph');

/** Alt writes signs on a Mac. Elsewhere it leads to another screen. */
const isWritten = ({ key, altKey }: KeyboardEvent): boolean => [...key].length === 1 && (isMac || !altKey);

/** Whether words of the covered text were selected there since: the next letter takes their place. */
let isSelected = false;

/** What somebody does with a text that stands already: they take a slip back, go to another word, copy one, end the line. */
const isEdit = (event: KeyboardEvent): boolean =>
  isCommand(event)
    ? /^([acvxyz]|Enter|Backspace|Delete|Home|End|Arrow.*)$/i.test(event.key)
    : /^(Enter|Backspace|Delete|Home|End|Arrow.*)$/.test(event.key) || (isSelected && isWritten(event));

function press(event: KeyboardEvent): void {
  if (event === given) return;
  const { key, repeat, target } = event;
  if (key === 'Tab') {
    // Whoever goes on to a button means to press it, as to decline a call.
    typedAt = 0;
    ledOn += NEXT_FIELD;
  }
  const isTypingOn = Date.now() - typedAt < TYPING_MS;
  const isOfTyped =
    typed && !isCommand(event) && (key === 'Backspace' || (key === 'Enter' && typed.includes(NEXT_FIELD)));
  // No button is pressed with Shift or Ctrl.
  const isNewLine = key === 'Enter' && (event.shiftKey || (isCommand(event) && typedAt > 0));
  // Of all that is done with a text, only Enter has a meaning for a call. Whoever has pressed something there goes on there.
  const endsLine = isTypingOn || isNewLine || (isTold && !isPress(key, target));
  const mayEdit = key === 'Enter' ? endsLine : typedAt > 0;
  // A key that is held down would go too far unseen.
  const isMeantBelow = isCovered && mayEdit && !isOfTyped && !repeat;
  if (isMeantBelow && isEdit(event) && editBelow(event)) return;
  const takesWord = key === 'Backspace' && (event.ctrlKey || event.altKey);
  // In the middle of a sentence a blank presses no button that has just appeared.
  if ((isCommand(event) && !takesWord) || (isPress(key, target) && !(typed && isTypingOn))) return;
  // It answers what covers the window.
  if (key === 'Enter' && isCovered && !isTypingOn && !isNewLine) return;
  if (key === 'Enter') typed += typed && !repeat ? (event.shiftKey ? NEW_LINE : '\n') : '';
  else if (takesWord) typed = typed.replace(/\S+\s*$/, '');
  else if (key === 'Backspace') typed = [...typed].slice(0, -1).join('');
  else if (isWritten(event)) typed += ledOn + key;
  else return;
  event.preventDefault();
  event.stopImmediatePropagation();
  ledOn = '';
  typedAt = Date.now();
  waitOn();
}

/** Some browsers announce also what a script writes: it is no sign that comes meanwhile. */
let isInserting = false;

/**
 * Fields of all kinds take it like a key, and can undo it. It comes word by word: an editor knows the "2. " before an entry that
 * has its number already by the blank alone, and would show it twice.
 */
function insert(text: string): void {
  isInserting = true;
  for (const part of text.split(/(?= )|(?<= )/)) {
    document.execCommand('insertText', false, part);
    document.dispatchEvent(new Event('selectionchange'));
  }
  isInserting = false;
}

/** A sign without a key of its own, as one of a list of emoji, waits its turn behind the letters. */
function takeSign(event: InputEvent): void {
  if (isInserting || !(typed || ledOn) || event.inputType !== 'insertText' || !event.data) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  typed += ledOn + event.data;
  ledOn = '';
  typedAt = Date.now();
  waitOn();
}

const drawn = () => new Promise((done) => setTimeout(done));

/** Ends a line as the key does: a script can announce a key, but a field that leaves it to the browser hears of nothing. */
export function pressEnter(shiftKey: boolean, { ctrlKey = false, metaKey = false } = {}): void {
  const field = document.activeElement;
  const init = { key: 'Enter', shiftKey, ctrlKey, metaKey, bubbles: true, cancelable: true };
  given = new KeyboardEvent('keydown', init);
  const isLeft = field?.dispatchEvent(given) && !ctrlKey && !metaKey;
  if (isLeft && field instanceof HTMLTextAreaElement) insert('\n');
}

/**
 * Goes on to the next field, as Tab does. Where a button comes first, the text goes on in the same one, and so it does in an
 * editor: there it leads to the next cell of a table, or moves an entry of a list, and elsewhere it parts two words.
 */
function leadOn(): void {
  const field = document.activeElement;
  if (field instanceof HTMLElement && field.isContentEditable) {
    given = new KeyboardEvent('keydown', { key: 'Tab', bubbles: true, cancelable: true });
    if (field.dispatchEvent(given)) insert(' ');
    return;
  }
  const stops = [...document.querySelectorAll<HTMLElement>(`button, ${FIELDS}`)];
  const next = stops[stops.indexOf(document.activeElement as HTMLElement) + 1];
  if (next && isTypingIn(next)) next.focus();
}

/**
 * Writes in the field that has the focus what was typed for it. Keys that come meanwhile wait their turn. What stood there
 * before is not sent with it unseen: the line ends there, and the next one begins.
 */
async function give(): Promise<void> {
  // Two fields may take the focus one after the other, and the first has it all.
  if (!heard || heard === giving) return;
  // A screen that is still loading may have taken its field away again at once. The next one is the one that was meant.
  if (!isTypingIn(document.activeElement)) return;
  giving = heard;
  const maySend = !isMidText();
  // They may go their own ways by now, or soon, and would arrive between two lines.
  window.addEventListener('keydown', (event) => press(event), { capture: true, signal: giving.signal });
  window.addEventListener('beforeinput', takeSign, { capture: true, signal: giving.signal });
  while (typed) {
    const [line = '', end = ''] = typed.split(/([\n\v\t])/, 2);
    typed = typed.slice((line + end).length);
    if (line) {
      insert(line);
      givenAt = performance.now();
    }
    if (end === NEXT_FIELD) leadOn();
    else if (end && (maySend || !(document.activeElement instanceof HTMLInputElement))) {
      // As between two keys: the screen has to know the text before it is sent, and to take it away before more is written.
      await drawn();
      pressEnter(!maySend || end === NEW_LINE);
      await drawn();
    }
  }
  forgetTyped();
}

/** Keeps what is typed from now on, after what is kept already. Returns what lets keys go their own ways again. */
function hold(whileSaving = false): () => void {
  heard?.abort();
  isOpen = false;
  ledOn = '';
  isSaving = whileSaving;
  heard = new AbortController();
  const { signal } = heard;
  const catching = new AbortController();
  const keys = { capture: true, signal: AbortSignal.any([signal, catching.signal]) };
  window.addEventListener('keydown', press, keys);
  window.addEventListener('beforeinput', takeSign, keys);
  // Anyone who turns to something else types there. A press beside what covers the window turns to nothing.
  window.addEventListener(
    'pointerdown',
    ({ target }) => {
      const button = (target as Element).closest('button, a');
      if (!isCovered || isTypingIn(target) || (button && !button.closest(DIALOGS))) catching.abort();
      // Whoever has muted themselves writes on, and presses it again with the next blank.
      else if (button) typedAt = 0;
    },
    { signal },
  );
  window.addEventListener(
    'focusin',
    ({ target }) => {
      // The caret comes after the focus.
      if (isOpen && isTypingIn(target)) queueMicrotask(() => void give());
    },
    { signal },
  );
  waitOn();
  return () => catching.abort();
}

/**
 * Gives the text under a call the focus, and what was typed for it. Returns the operation that gives the focus back to what
 * covers it.
 */
function reachLeftField(): (() => void) | undefined {
  const field = leftField();
  const covering = document.activeElement as HTMLElement | null;
  if (!isCovered || !field) return undefined;
  // What covers the window would take the focus back at once.
  const quiet = new AbortController();
  for (const change of ['focusout', 'focusin'])
    window.addEventListener(change, (event) => event.stopImmediatePropagation(), {
      capture: true,
      signal: quiet.signal,
    });
  field.focus();
  quiet.abort();
  if (typed) insert(typed.replace(/[\v\t]/g, '\n').replace(/\n+$/, ''));
  typed = '';
  return () => covering?.focus();
}

/** What had the focus before the element that has it now, or before another one that has closed, as the ringing of a call. */
let focusedBefore: EventTarget | null = null;
window.addEventListener(
  'focusin',
  ({ relatedTarget }) => {
    if (relatedTarget || !heard) focusedBefore = relatedTarget;
  },
  { capture: true },
);

/**
 * A slip is noticed a moment after it was made: the key does in the covered text what it was meant to do there. Whoever was not
 * in that text changes nothing unseen. Returns whether it has.
 */
function editBelow(event: KeyboardEvent): boolean {
  // A half-written message is not sent unseen by a key that may be meant for the call: only one that was seen whole until then,
  // or whose words went on below it.
  const maySend = isCommand(event) || typedAt > coveredAt || Date.now() - coveredAt < REACTION_MS;
  const giveBack = focusedBefore === leftField() && reachLeftField();
  if (!giveBack) return false;
  typedAt = Date.now();
  event.stopImmediatePropagation();
  const isEnter = event.key === 'Enter';
  given = new KeyboardEvent('keydown', event);
  if (isEnter || !document.activeElement?.dispatchEvent(given)) event.preventDefault();
  void drawn().then(async () => {
    // The screen had to know the text before it is sent.
    if (isEnter && (maySend || (isMidText() && !(document.activeElement instanceof HTMLInputElement)))) {
      pressEnter(event.shiftKey || !maySend, event);
      await drawn();
    }
    isSelected = hasSelection();
    // An editor hears of the caret only while it has the focus.
    document.dispatchEvent(new Event('selectionchange'));
    giveBack();
  });
  return true;
}

/**
 * What lies under a call is about to go, by Back, a reload, a press on a notice or the end of the session: it gets what was
 * typed for it, which is written nowhere else. Returns whether there was anything.
 */
function giveToLeftField(): boolean {
  const giveBack = typed && reachLeftField();
  // An editor hears of it only after this task, and later still once it has lost the focus.
  if (giveBack) queueMicrotask(giveBack);
  return Boolean(giveBack);
}

window.addEventListener('pagehide', giveToLeftField);
// The click on a notice may close the form below, which has to know its text by then.
window.addEventListener(
  'pointerdown',
  ({ target }) => {
    if (!(target as Element).closest('[role=dialog]')) giveToLeftField();
  },
  { capture: true },
);
listen('screen:leaving', (leaving) => {
  leaving.hasWritten = giveToLeftField();
});

/** For whoever has no field: the one that a key would find takes what was typed with the focus. */
function findField(): void {
  const first = new KeyboardEvent('keydown', { key: typed.trim()[0], bubbles: true });
  // It is part of a text, and no key of the screen.
  const stop = (event: Event) => event.stopImmediatePropagation();
  document.addEventListener('keydown', stop, { capture: true });
  document.activeElement?.dispatchEvent(first);
  document.removeEventListener('keydown', stop, { capture: true });
}

/**
 * Keeps what is typed while something covers the window that nobody has asked for, until the returned operation gives it to
 * the text below. What follows it at once, as the end of a call follows its ringing, keeps it further. `onlyTells` says that it
 * asks nothing.
 */
export function holdTyping(onlyTells = false): () => void {
  isCovered = true;
  isSelected = false;
  isTold = onlyTells;
  coveredAt = Date.now();
  typedAt = coveredAt;
  const letGo = hold();
  const mine = heard;
  return () => {
    isCovered = false;
    if (heard !== mine) return;
    // Where there is no text below, the next field is not the one that was meant.
    waitOn(TYPING_MS);
    giveTyped();
    // The text below has the focus again a task later. Until then no other field would take a key.
    void drawn()
      .then(drawn)
      .then(() => {
        letGo();
        if (heard !== mine) return;
        if (!typed) forgetTyped();
        // Whoever has pressed something before it came was writing all the same.
        else if (!isTypingIn(document.activeElement)) findField();
      });
  };
}

/** Leads somebody to a field, until `giveTyped`: what has the focus is left, and hears of no key any more. */
export function typeAhead(): void {
  const leave = () => (document.activeElement as HTMLElement | null)?.blur();
  const isGiven = giveToLeftField();
  forgetTyped();
  isCovered = false;
  clearWay();
  hold();
  if (isGiven) queueMicrotask(leave);
  else leave();
}

/**
 * Keeps what is typed while something is being saved that closes then, as the name of a channel: a message may be begun
 * already. The returned operation gives it to the field that has the focus by then, or that a key would find. Where the same one
 * stayed open, it is a line of its own there.
 */
export function typeOn(): () => Promise<void> {
  const saved = document.activeElement;
  const letGo = hold(true);
  const mine = heard;
  return async () => {
    // What has closed gives the focus back a task later.
    await drawn();
    await drawn();
    if (heard !== mine) return;
    isOpen = true;
    isSaving = false;
    waitOn();
    // A dialog whose request was refused stays open. The field that has the focus after it takes the whole sentence.
    if (typed && isAnythingOpen() && !isTypingIn(document.activeElement)) return;
    letGo();
    if (isTypingIn(document.activeElement)) {
      if (typed && document.activeElement === saved) typed = `\n${typed}`;
      return give();
    }
    findField();
    if (!isTypingIn(document.activeElement)) forgetTyped();
  };
}

/** Whether somebody is on the way to a field. */
const isTypingHeld = (): boolean => heard !== undefined;

/** Whether it is one that is not there yet, and no other. */
export const isLedToField = (): boolean => isTypingHeld() && !isOpen;

/**
 * The place is open. Its field has the focus, or will take it. Behind a text that was finished, which nobody has seen yet, it is
 * a line of its own.
 */
export function giveTyped(isBehindText = false): void {
  if (isBehindText && typed) typed = `\n${typed}`;
  isOpen = true;
  // A form calls it while it is being drawn, and its fields keep only the last of several words until that is done.
  if (heard) queueMicrotask(() => void give());
}

/** When a blank was pressed in the middle of a sentence that no field has taken. */
let partedAt = Number.NEGATIVE_INFINITY;
export const noteParting = ({ timeStamp }: KeyboardEvent): void => {
  partedAt = timeStamp;
};

/**
 * For whoever turns to a screen to write in: its field takes with the focus what they type while it is still being drawn. The blank
 * that has pressed what leads there parts two words.
 */
export function typeOnScreen(): void {
  typeAhead();
  if (performance.now() - partedAt < REACTION_MS) ledOn = ' ';
  giveTyped();
}
