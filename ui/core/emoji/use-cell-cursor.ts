/*
 * Keeps a position in the picker's grid and turns key presses in the search field into moves or a
 * choice. The stored position is a wish: each render clamps it to the rows at hand, and the
 * clamped one is marked, chosen and moved from. The field names the marked cell by its id, so
 * field and cellOf must both build it with idOf.
 */
import { type KeyboardEvent, useId, useState } from 'react';
import type { Cell, Row } from './cells';
import { COLUMNS } from './sheets';

const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -COLUMNS, ArrowDown: COLUMNS };

/** Leads through the cells by the arrow keys while the focus stays in the search field. */
export function useCellCursor(rows: Row[], onChoose: (cell: Cell) => void, onReach: (row: Row) => void) {
  const id = useId();
  const [reached, setReached] = useState({ line: 0, column: 0 });
  const lines = rows.filter((row) => 'cells' in row);
  // A search can shorten the rows below the stored position. Without any cells the index is -1 and
  // line is undefined, so keys do nothing.
  const line = lines[Math.min(reached.line, lines.length - 1)];
  const column = Math.min(reached.column, (line?.cells.length ?? 1) - 1);
  const idOf = (row: Row, at: number) => `${id}-${row.key}-${at}`;

  function reach(next: { line: number; column: number }): void {
    setReached(next);
    const row = lines[next.line];
    if (row) onReach(row);
  }

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>): void {
    const { value, selectionStart } = event.currentTarget;
    const step = STEPS[event.key];
    if (!line) return;
    const at = lines.indexOf(line);
    if (event.key === 'Enter') {
      const cell = line.cells[column];
      if (cell) onChoose(cell);
    } else if (step === COLUMNS || step === -COLUMNS) {
      // Moves one line, whatever its length: from column 7 onto a line of three cells, column 2 is
      // marked, and the next step starts from 2.
      reach({ line: Math.min(Math.max(at + Math.sign(step), 0), lines.length - 1), column });
    } else if (step) {
      // Within a text the caret moves first.
      if (step < 0 ? at + column === 0 : (selectionStart ?? 0) < value.length) return;
      const next = column + step;
      // The very first cell has returned above, so a line precedes this one. Column 9 is clamped
      // where that line is shorter.
      if (next < 0) reach({ line: at - 1, column: COLUMNS - 1 });
      else if (next < line.cells.length) reach({ line: at, column: next });
      else if (at < lines.length - 1) reach({ line: at + 1, column: 0 });
    } else return;
    event.preventDefault();
  }

  return {
    field: {
      role: 'combobox',
      'aria-expanded': true,
      'aria-controls': id,
      'aria-activedescendant': line && idOf(line, column),
      onKeyDown,
    },
    listId: id,
    /** Goes on at the first cell, or at that of a section. */
    start(section?: number): void {
      // A section without cells gives -1, and the first cell of all is taken. onReach is not
      // called here.
      const first = lines.findIndex((row) => row.section === section);
      setReached({ line: Math.max(first, 0), column: 0 });
    },
    cellOf: (row: Row, at: number) => ({
      id: idOf(row, at),
      role: 'option',
      'aria-selected': row === line && at === column,
      tabIndex: -1,
    }),
  };
}
