import type { KeyboardEvent } from 'react';

const STOPS = 'button:not(:disabled, [tabindex="-1"]), a[href], input, [tabindex="0"]';

/**
 * The arrow keys lead from message to message. Tab goes through the tools of one and then on behind the list, or with Shift
 * to what stands before it: else somebody would pass the tools of every message on the way to their own field.
 */
export function passByTab({ key, shiftKey, target, currentTarget: list }: KeyboardEvent<HTMLElement>): void {
  const row = (target as Element).closest('article');
  if (key !== 'Tab' || !row) return;
  const stops = [...row.querySelectorAll<HTMLElement>(STOPS)].filter((stop) => stop.checkVisibility());
  const isLast = shiftKey ? target === row || target === stops[0] : target === stops.at(-1) || !stops.length;
  if (!isLast) return;
  // The browser goes on from whatever has the focus when the key has been heard.
  if (shiftKey) list.focus({ preventScroll: true });
  else list.querySelector<HTMLElement>(':scope > [data-end]')?.focus({ preventScroll: true });
}
