/** What somebody types on the way to a field that is not there yet, such as after choosing a chat on another screen. */
import { isTypingIn } from './layers';

/** Anyone who has not arrived so long after the last key has gone elsewhere. */
const PATIENCE = 10_000;

let typed = '';
/** Whether the place is open: the field that has the focus there, or takes it, is the one that was meant. */
let isOpen = false;
/** A press that is handed on, which is not to be caught again. */
let given: KeyboardEvent | undefined;
let heard: AbortController | undefined;
let timer: ReturnType<typeof setTimeout>;

/** There is no such place, or the person has gone elsewhere. */
export function forgetTyped(): void {
  heard?.abort();
  heard = undefined;
  typed = '';
}

function waitOn(): void {
  clearTimeout(timer);
  timer = setTimeout(forgetTyped, PATIENCE);
}

const isPress = (key: string, target: EventTarget | null): boolean =>
  /^( |Enter)$/.test(key) && target instanceof Element && target.closest('button, a') !== null;

function press(event: KeyboardEvent): void {
  const { key, ctrlKey, metaKey, isComposing, repeat, target } = event;
  const isCommand = (ctrlKey || metaKey) && !event.getModifierState('AltGraph');
  if (event === given || isComposing || isCommand || isPress(key, target)) return;
  if (key === 'Enter') typed += typed && !repeat ? '\n' : '';
  else if (key === 'Backspace') typed = [...typed].slice(0, -1).join('');
  else if ([...key].length === 1) typed += key;
  else return;
  event.preventDefault();
  event.stopImmediatePropagation();
  waitOn();
}

const drawn = () => new Promise((done) => setTimeout(done));

const hasText = (field: Element | null): boolean =>
  Boolean(
    (field instanceof HTMLTextAreaElement || field instanceof HTMLInputElement
      ? field.value
      : field?.textContent
    )?.trim(),
  );

/**
 * Writes in the field that has the focus what was typed for it. Keys that come meanwhile wait their turn. What stood there
 * before is not sent with it unseen.
 */
async function give(): Promise<void> {
  // A screen that is still loading may have taken its field away again at once. The next one is the one that was meant.
  if (!isTypingIn(document.activeElement)) return;
  const maySend = !hasText(document.activeElement);
  while (typed) {
    const [line = ''] = typed.split('\n', 1);
    const isSent = typed.length > line.length;
    typed = typed.slice(line.length + Number(isSent));
    // Fields of all kinds take it like a key, and can undo it.
    if (line) document.execCommand('insertText', false, line);
    if (!isSent || !maySend) continue;
    // As between two keys: the screen has to know the text before it is sent, and to take it away before more is written.
    await drawn();
    given = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
    document.activeElement?.dispatchEvent(given);
    await drawn();
  }
  forgetTyped();
}

/**
 * Keeps what is typed from now on, until `giveTyped`, or until the returned operation, with which keys go their own ways
 * again. Either gives it to the field.
 */
export function holdTyping(): () => void {
  forgetTyped();
  isOpen = false;
  heard = new AbortController();
  const { signal } = heard;
  const catching = new AbortController();
  const keys = { capture: true, signal: AbortSignal.any([signal, catching.signal]) };
  window.addEventListener('keydown', press, keys);
  // Anyone who turns to something else types there.
  window.addEventListener('pointerdown', () => catching.abort(), { signal });
  window.addEventListener(
    'focusin',
    ({ target }) => {
      // The caret comes after the focus.
      if (isOpen && isTypingIn(target)) queueMicrotask(() => void give());
    },
    { signal },
  );
  waitOn();
  return () => {
    if (signal.aborted) return;
    catching.abort();
    if (typed) giveTyped();
    else forgetTyped();
  };
}

/** Leads somebody to a field: what has the focus is left, and hears of no key any more. */
export function typeAhead(): void {
  holdTyping();
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

/** Whether somebody is on the way to a field. */
export const isTypingHeld = (): boolean => heard !== undefined;

/** The place is open. Its field has the focus, or will take it. */
export function giveTyped(): void {
  isOpen = true;
  if (heard) void give();
}
