/*
 * Draws the line between two days in a list of messages. With `onJump` the day becomes a menu that
 * leads to fixed targets or, through a dialog, to a date of choice; without it the day is plain
 * text. The only state held here is whether that dialog is open.
 */
import { ChevronDown } from 'lucide-react';
import { useState } from 'react';
import { cn, Menu, MenuCaption, MenuItem, MenuSeparator } from '../../../core/controls';
import type { JumpTarget } from '../jump-to-date';
import { COLUMN } from '../list/Lines';
import { JumpToDateModal } from './JumpToDateModal';

/**
 * Shown in the menu in this order. The label is also the key of its item, so no two may be the
 * same.
 */
const JUMP_TARGETS: readonly [label: string, target: JumpTarget][] = [
  ['Today', 'today'],
  ['Yesterday', 'yesterday'],
  ['Last week', 'week'],
  ['Last month', 'month'],
  ['The very beginning', 'beginning'],
];

interface DayDividerProps {
  /** The day in words; without any, nothing is drawn. */
  label: string;
  /** With it the day leads to others. It has to stay the same, or the list is drawn anew. */
  onJump?(target: JumpTarget): unknown;
}

/** Parts the days of a list of messages. */
export function DayDivider({ label, onJump }: DayDividerProps) {
  // Has to stand above the early return, since React needs the same hooks on every render, even
  // when the label becomes empty. The dialog is drawn next to the menu and not inside it, so it
  // does not hang on the menu staying open.
  const [isChoosing, setChoosing] = useState(false);
  if (!label) return null;
  return (
    <div
      className={cn(
        COLUMN,
        'flex items-center gap-4 py-2.5 before:h-px before:flex-1 before:bg-line after:h-px after:flex-1 after:bg-line',
      )}
    >
      {onJump ? (
        <Menu
          className="w-60"
          trigger={
            <button
              type="button"
              className="inline-flex h-6 items-center gap-1 rounded-full border border-line px-2.5 text-xs font-medium text-quiet transition-colors hover:bg-hover aria-expanded:bg-selected aria-expanded:text-ink"
            >
              {label}
              <ChevronDown className="size-3" />
            </button>
          }
        >
          <MenuCaption>Jump to…</MenuCaption>
          {JUMP_TARGETS.map(([name, target]) => (
            <MenuItem key={name} onSelect={() => onJump(target)}>
              {name}
            </MenuItem>
          ))}
          <MenuSeparator />
          <MenuItem onSelect={() => setChoosing(true)}>Jump to a specific date</MenuItem>
        </Menu>
      ) : (
        <span className="text-xs font-medium text-faint">{label}</span>
      )}
      {isChoosing && (
        <JumpToDateModal
          onClose={() => setChoosing(false)}
          onSelect={(date) => {
            setChoosing(false);
            // A chosen date travels as an object, the fixed targets as plain strings, and `onJump`
            // has to take both.
            onJump?.({ date });
          }}
        />
      )}
    </div>
  );
}
