import { useEffect } from 'react';
import { fire } from '../../core/events';
import { isMainWindow } from '../../core/window/kind';
import { isAnythingOpen, isTypingIn } from '../../core/window/layers';
import { currentRoute, navigate } from '../../core/window/navigation';
import { typeOnScreen } from '../../core/window/typed-ahead';
import { shortcutOf } from './shortcuts';

/** An open chat gives its message field the focus: while that is empty, nobody types. */
function isTyping(target: EventTarget | null): boolean {
  const message = target instanceof Element && target.closest('[data-chat-input=true]');
  return message ? message.textContent !== '' : isTypingIn(target);
}

function press(event: KeyboardEvent): void {
  // Anyone who took the key before has used it.
  if (event.defaultPrevented || event.repeat) return;
  const shortcut = shortcutOf(event);
  if (!shortcut || isAnythingOpen() || (!shortcut.whileTyping && isTyping(event.target))) return;
  if ('event' in shortcut) {
    if (shortcut.held) event.preventDefault();
    fire(shortcut.event);
  } else if (isMainWindow) {
    event.preventDefault();
    // Whoever comes back before the other screen was drawn is still in the field.
    const isThere = currentRoute().pathname === shortcut.path || isTypingIn(event.target);
    if (shortcut.isWrittenIn && !isThere) typeOnScreen();
    navigate(shortcut.path);
  }
}

/** Turns the application's shortcuts into pages and window events. */
export function useKeyboardShortcuts(): void {
  useEffect(() => {
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, []);
}
