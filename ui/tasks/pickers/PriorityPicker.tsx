/*
 * Shows the priorities as a menu and hands the chosen one to the caller, with null for none. It
 * holds no state of its own; an undefined or empty value marks the row for none.
 */
import type { ReactElement } from 'react';
import { Menu, MenuCaption, MenuItem } from '../../core/controls';
import { priorityLabels } from '../data/status';
import { PriorityIcon } from '../glyphs';

/** Each stands at the digit that chooses it. */
const PRIORITIES = [null, 'high', 'moderate', 'low'];

interface PriorityPickerProps {
  value: string | null | undefined;
  /** Told of the present priority as well. */
  onChange(priority: string | null): void;
  /**
   * When false the null row is left out inside the map, so the others keep their places and their
   * digits 1 to 3.
   */
  allowNone?: boolean;
  children: ReactElement;
}

export function PriorityPicker({ value, onChange, allowNone = true, children }: PriorityPickerProps) {
  return (
    <Menu trigger={children} className="w-52">
      <MenuCaption>Set priority to…</MenuCaption>
      {PRIORITIES.map(
        (priority, digit) =>
          (priority || allowNone) && (
            <MenuItem
              key={priority}
              icon={<PriorityIcon priority={priority} />}
              keys={`${digit}`}
              chosen={priority === (value || null)}
              onSelect={() => onChange(priority)}
            >
              {priorityLabels[priority ?? 'none']}
            </MenuItem>
          ),
      )}
    </Menu>
  );
}
