import { type KeyboardEvent, useId, useLayoutEffect, useState } from 'react';

const STEPS: Record<string, number> = { ArrowDown: 1, ArrowUp: -1, PageDown: 8, PageUp: -8 };

interface ListCursorOptions<T> {
  /** The entries in the order in which they stand. */
  items: readonly T[];
  keyOf(item: T): string | number;
  onChoose(item: T): void;
  /** The entry to be at until keys or the pointer lead elsewhere, by its key: the first when left out, none for null. */
  startAt?: string | number | null;
  /** Brings an entry into sight, where not all are drawn. */
  reveal?(item: T): void;
}

/**
 * Leads through a list by the arrow keys while the focus stays in a field, as in a search. The field, a combobox, takes
 * `field`, the listbox `list`, and each entry what `optionOf` gives for it.
 */
export function useListCursor<T>({ items, keyOf, onChoose, startAt, reveal }: ListCursorOptions<T>) {
  const id = useId();
  const [reached, setReached] = useState<{ key?: string | number; byPointer: boolean }>({ byPointer: false });
  const placeOf = (key: string | number | null | undefined) => items.findIndex((item) => keyOf(item) === key);
  const reachedAt = placeOf(reached.key);
  const start = startAt === null ? -1 : Math.max(0, placeOf(startAt));
  const at = reachedAt < 0 ? start : reachedAt;
  const current = items[at];
  const idOf = (item: T) => `${id}-${keyOf(item)}`;
  const currentId = current && idOf(current);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the same entry may stand elsewhere among others
  useLayoutEffect(() => {
    // What the pointer is on is seen, and must stay below it.
    if (!currentId || reached.byPointer) return;
    if (reveal) reveal(current);
    else document.getElementById(currentId)?.scrollIntoView({ block: 'nearest' });
  }, [currentId, items.length]);

  function onKeyDown(event: KeyboardEvent): void {
    if (event.nativeEvent.isComposing) return;
    const step = STEPS[event.key];
    if (step) {
      const next = items[Math.min(Math.max(at + step, 0), items.length - 1)];
      if (next) setReached({ key: keyOf(next), byPointer: false });
    } else if (event.key === 'Enter' || (event.key === ' ' && !(event.target instanceof HTMLInputElement))) {
      if (current) onChoose(current);
    } else return;
    event.preventDefault();
  }

  return {
    field: { 'aria-controls': `${id}-list`, 'aria-activedescendant': currentId, onKeyDown },
    list: { id: `${id}-list` },
    optionOf: (item: T) => ({
      role: 'option',
      tabIndex: -1,
      id: idOf(item),
      'aria-selected': item === current,
      'data-highlighted': item === current || undefined,
      // Of two grey rows nobody could tell which one Enter takes.
      className: item === current ? 'scroll-my-9' : 'scroll-my-9 bg-transparent hover:bg-transparent',
      onPointerMove: () => setReached({ key: keyOf(item), byPointer: true }),
      onClick: () => onChoose(item),
    }),
  };
}
