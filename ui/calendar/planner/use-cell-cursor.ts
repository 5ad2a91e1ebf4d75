import { type KeyboardEvent, useCallback, useLayoutEffect, useRef, useState } from 'react';

interface CellCursorOptions {
  /** The cell that the Tab key reaches first. */
  entry: string;
  isShown(cell: string): boolean;
  /** Where a key leads from a cell, or nothing when it is no key of the calendar. */
  next(cell: string, key: string): string | undefined;
}

/**
 * Leads through the cells of a calendar by the arrow keys: one of them is a stop of the Tab key, the others are not. Cells
 * are buttons that take what `cellOf` gives for their name.
 */
export function useCellCursor({ entry, isShown, next }: CellCursorOptions) {
  const grid = useRef<HTMLDivElement>(null);
  const [reached, setReached] = useState<string>();
  const stop = reached && isShown(reached) ? reached : entry;

  useLayoutEffect(() => {
    if (reached) grid.current?.querySelector<HTMLElement>(`[data-cell="${reached}"]`)?.focus();
  }, [reached]);

  const latest = useRef(next);
  useLayoutEffect(() => {
    latest.current = next;
  });
  /** Always the same, so that a cell in which nothing changes need not be drawn again. */
  const onKeyDown = useCallback((event: KeyboardEvent<HTMLElement>) => {
    const to = latest.current(event.currentTarget.dataset.cell ?? '', event.key);
    if (!to) return;
    event.preventDefault();
    setReached(to);
  }, []);

  const cellOf = (cell: string) => ({
    'data-cell': cell,
    tabIndex: cell === stop ? 0 : -1,
    onKeyDown,
  });
  return { grid, cellOf, stop };
}
