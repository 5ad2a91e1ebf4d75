import { useEffect, useEffectEvent } from 'react';
import { useListCursor } from './list-cursor';

/**
 * `useListCursor` for a list without a search from which one value is chosen: what was typed counts as well for whoever presses
 * something else next, such as "Save".
 */
export function useValueCursor<T>(options: Parameters<typeof useListCursor<T>>[0]) {
  const { takeTyped, ...cursor } = useListCursor(options);
  const leave = useEffectEvent(({ target }: Event) => {
    if (!document.getElementById(cursor.list.id)?.contains(target as Node)) takeTyped();
  });
  useEffect(() => {
    const press = (event: Event) => leave(event);
    window.addEventListener('pointerdown', press, { capture: true });
    return () => window.removeEventListener('pointerdown', press, { capture: true });
  }, []);
  return cursor;
}
