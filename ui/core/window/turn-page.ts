import type { KeyboardEvent } from 'react';

/** What is read beside the field in which it is answered stands in an element with `data-messages`. */
const LIST = '[data-messages] .scroll-y';

/**
 * Page Up and Page Down beside a text that shows whole turn the messages above it. The browser would take the caret to the
 * beginning of the text, and what is written next would stand there.
 */
export function turnPage(event: KeyboardEvent): void {
  const { key, altKey, ctrlKey, metaKey, shiftKey } = event;
  const field = event.target as Element;
  if (!/^Page(Up|Down)$/.test(key) || altKey || ctrlKey || metaKey || shiftKey) return;
  if (field.scrollHeight > field.clientHeight) return;
  event.preventDefault();
  const messages = field.closest(`:has(${LIST})`)?.querySelector(LIST);
  messages?.scrollBy({ top: messages.clientHeight * (key === 'PageUp' ? -0.9 : 0.9) });
}
