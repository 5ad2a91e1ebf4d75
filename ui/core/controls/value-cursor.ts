import type { KeyboardEvent } from 'react';
import { FIELDS } from '../window/layers';
import { useListCursor } from './list-cursor';
import { usePressBeside } from './press-beside';

/** Tab leads on from the button of the list, as from a field: what is typed next is meant for what stands there. */
function leadOn({ currentTarget, shiftKey }: KeyboardEvent): void {
  const panel = currentTarget.closest('[role=dialog]');
  const stops = [...document.querySelectorAll<HTMLElement>(`button:not([disabled]), ${FIELDS}`)];
  const opener = stops.findIndex((stop) => stop.getAttribute('aria-controls') === panel?.id);
  if (opener >= 0) stops[opener + (shiftKey ? -1 : 1)]?.focus();
}

/**
 * `useListCursor` for a list without a search from which one value is chosen: what was typed counts as well for whoever presses
 * something else next, such as "Save".
 */
export function useValueCursor<T>(options: Parameters<typeof useListCursor<T>>[0]) {
  const { takeTyped, ...cursor } = useListCursor(options);
  usePressBeside(cursor.list.id, takeTyped);
  const { onKeyDown } = cursor.field;
  function press(event: KeyboardEvent): void {
    onKeyDown(event);
    if (event.key === 'Tab' && event.isDefaultPrevented()) leadOn(event);
  }
  return { ...cursor, field: { ...cursor.field, onKeyDown: press } };
}
