/** When somebody is in the middle of a sentence, and looks at the keys rather than at the screen. */
import { isTypingIn } from './layers';
import { TYPING_MS } from './typed-ahead';

let typedAt = Number.NEGATIVE_INFINITY;

// By the time since the page began, which nobody can set.
window.addEventListener(
  'keydown',
  ({ target }) => {
    if (isTypingIn(target)) typedAt = performance.now();
  },
  { capture: true },
);

/** Does what takes the screen away unasked: at once, or as soon as nobody is typing there. */
export function afterTyping(go: () => void): void {
  const wait = typedAt + TYPING_MS - performance.now();
  if (wait > 0) setTimeout(() => afterTyping(go), wait);
  else go();
}
