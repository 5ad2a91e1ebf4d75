/**
 * What colleagues or the end of the session take away while somebody writes in it. The sentence ends first: its next words
 * would be lost, and act as keys of the screen below.
 */

import { isTypingIn } from './layers';

/** Anyone who is typing goes on for a moment, and means none of it for what takes the focus. */
export const TYPING_MS = 1000;

let writtenAt = Number.NEGATIVE_INFINITY;
window.addEventListener(
  'input',
  () => {
    writtenAt = performance.now();
  },
  { capture: true },
);

/** The text in which a word is being composed, as in Japanese, or was composed last. It is cut off where it loses the focus. */
let composedIn: EventTarget | null = null;
let isComposing = false;
for (const change of ['compositionstart', 'compositionend'])
  window.addEventListener(
    change,
    ({ type, target }) => {
      isComposing = type === 'compositionstart';
      composedIn = target;
    },
    { capture: true },
  );

const waiting = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

/** Anyone may look at the forms of a word for long before they choose. */
function restAfter(): number {
  if (isComposing && composedIn === document.activeElement) return TYPING_MS;
  return writtenAt + TYPING_MS - performance.now();
}

export const isTypingNow = (): boolean => restAfter() > 0;

function look(): void {
  const rest = restAfter();
  timer = rest > 0 ? setTimeout(look, rest) : undefined;
  if (timer) return;
  const acts = [...waiting];
  waiting.clear();
  for (const act of acts) act();
}

/** Acts as soon as nobody is typing, which is at once as a rule. Returns the operation that gives it up. */
export function afterTyping(act: () => void): () => void {
  waiting.add(act);
  if (!timer) look();
  return () => waiting.delete(act);
}

/** Whether somebody writes with an input method. It composes words in a field that has the focus, and nowhere else. */
export const composesWords = (): boolean => composedIn !== null;

/**
 * For what takes the focus unasked, and keeps the keys that come meanwhile: only letters come there, none of the words that
 * somebody composes of them. Acts at once for everybody else.
 */
export function afterComposing(act: () => void): () => void {
  if (composedIn && isTypingIn(document.activeElement)) return afterTyping(act);
  act();
  return () => {};
}

/** For a form that was sent: resolves once what is written on in it since then has come to its end, as a rule at once. */
export async function writtenOn(since: number): Promise<void> {
  if (writtenAt > since) await new Promise<void>((end) => void afterTyping(end));
}
