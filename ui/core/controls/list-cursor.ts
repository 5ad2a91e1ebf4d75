import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react';

const STEPS: Record<string, number> = { ArrowDown: 1, ArrowUp: -1, PageDown: 8, PageUp: -8 };

/** Letters that come so soon after each other belong together. */
const WORD_MS = 1000;

interface ListCursorOptions<T> {
  /** The entries in the order in which they stand. */
  items: readonly T[];
  keyOf(item: T): string | number;
  onChoose(item: T): void;
  /** The entry to be at until keys or the pointer lead elsewhere, by its key: the first when left out, none for null. */
  startAt?: string | number | null;
  /** The name of an entry. Its first letters lead to it where no search takes them. */
  nameOf?(item: T): string;
  /** The entries in the order in which a name is looked for, where several have it. */
  named?: readonly T[];
  /** What was typed, as the names have it. */
  spell?(typed: string): string;
  /** Brings an entry into sight, where not all are drawn. */
  reveal?(item: T): void;
}

/**
 * Leads through a list by the arrow keys while the focus stays in a field, as in a search. The field, a combobox, takes
 * `field`, the listbox `list`, and each entry what `optionOf` gives for it.
 */
export function useListCursor<T>({
  items,
  keyOf,
  onChoose,
  startAt,
  nameOf,
  named = items,
  spell,
  reveal,
}: ListCursorOptions<T>) {
  const id = useId();
  /** The key is null where letters have led to no entry. */
  const [reached, setReached] = useState<{ key?: string | number | null; byPointer: boolean }>({
    byPointer: false,
  });
  // Another search begins at its first entry, also one for the same words.
  if (items.length === 0 && reached.key !== undefined) setReached({ byPointer: false });
  const placeOf = (key: string | number | null | undefined) => items.findIndex((item) => keyOf(item) === key);
  const reachedAt = placeOf(reached.key);
  const start = startAt === null ? -1 : Math.max(0, placeOf(startAt));
  const at = reachedAt < 0 && reached.key !== null ? start : reachedAt;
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

  const typed = useRef<{ letters: string; at: number; item?: T }>({ letters: '', at: 0 });
  /** Returns whether the key wrote a name, or took a letter of it back. */
  function goByName({ key, target, timeStamp, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
    if (!nameOf || ctrlKey || metaKey || altKey || target instanceof HTMLInputElement) return false;
    const before = timeStamp - typed.current.at < WORD_MS ? typed.current.letters : '';
    const takesBack = key === 'Backspace' && before !== '';
    if (key.length !== 1 && !takesBack) return false;
    const letters = takesBack ? before.slice(0, -1) : before + key.toLowerCase();
    const name = spell?.(letters) ?? letters;
    const found =
      named.find((item) => nameOf(item).toLowerCase().startsWith(name)) ??
      named.find((item) => nameOf(item).toLowerCase().includes(` ${name}`));
    // A blank chooses, unless it is part of a name.
    if (key === ' ' && (letters === key || !found)) return false;
    typed.current = { letters, at: timeStamp, item: found };
    // Enter must not take somebody else in place of a name that is not there.
    setReached({ key: found ? keyOf(found) : null, byPointer: false });
    return true;
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (goByName(event)) {
      event.preventDefault();
      return;
    }
    const step = STEPS[event.key];
    const isChosen =
      event.key === 'Enter' ||
      (event.key === ' ' && !(event.target instanceof HTMLInputElement)) ||
      // Whoever has written a name goes on to the next field: it would be left in vain.
      (event.key === 'Tab' && typed.current.letters !== '');
    if (step) {
      const next = items[Math.min(Math.max(at + step, 0), items.length - 1)];
      if (next) setReached({ key: keyOf(next), byPointer: false });
      typed.current.item = next;
    } else if (isChosen) {
      // What is typed next is the next name.
      typed.current.letters = '';
      // A key that is held down chooses once.
      if (current && !event.repeat) onChoose(current);
    } else return;
    event.preventDefault();
  }

  function takeTyped(): void {
    const { letters, item } = typed.current;
    typed.current.letters = '';
    if (letters && item) onChoose(item);
  }

  return {
    field: { 'aria-controls': `${id}-list`, 'aria-activedescendant': currentId, onKeyDown },
    list: { id: `${id}-list` },
    takeTyped,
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
