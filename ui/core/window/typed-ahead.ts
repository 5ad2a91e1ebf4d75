/** What somebody types on the way to a field that is not there yet, such as after choosing a chat on another screen. */

/** Anyone who has not arrived by then has gone elsewhere. */
const PATIENCE = 10_000;

let typed = '';
let letGo = (): void => {};

function press(event: KeyboardEvent): void {
  const { key, ctrlKey, metaKey, isComposing } = event;
  const isText =
    [...key].length === 1 && !isComposing && !((ctrlKey || metaKey) && !event.getModifierState('AltGraph'));
  if (!isText && key !== 'Backspace') return;
  event.preventDefault();
  event.stopImmediatePropagation();
  typed = isText ? typed + key : [...typed].slice(0, -1).join('');
}

/** Keeps what is typed from now on, until a field takes it or the person turns to something else. */
export function holdTyping(): void {
  letGo();
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  const ended = new AbortController();
  const { signal } = ended;
  const timer = setTimeout(() => letGo(), PATIENCE);
  letGo = () => {
    clearTimeout(timer);
    ended.abort();
    typed = '';
    letGo = () => {};
  };
  window.addEventListener('keydown', press, { capture: true, signal });
  for (const turn of ['pointerdown', 'blur']) window.addEventListener(turn, () => letGo(), { signal });
}

/** For the field that was on the way: it has the focus now. */
export function takeTyped(): string {
  const text = typed;
  letGo();
  return text;
}
