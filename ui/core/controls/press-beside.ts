import { useEffect, useEffectEvent } from 'react';

/**
 * Acts before whatever a press does that is aimed at nothing in the element of this id: what was typed there counts as well for
 * whoever goes on with "Save" or another field.
 */
export function usePressBeside(id: string, act: () => void): void {
  const press = useEffectEvent(({ target }: Event) => {
    if (!document.getElementById(id)?.contains(target as Node)) act();
  });
  useEffect(() => {
    const hear = (event: Event) => press(event);
    window.addEventListener('pointerdown', hear, { capture: true });
    return () => window.removeEventListener('pointerdown', hear, { capture: true });
  }, []);
}
