/*
 * Draws a dialog in which an emoji is searched by name, browsed by section and chosen by click or
 * from the search field. The search text and the recent emoji go through `findEmoji` into rows,
 * each a title or a line of cells, which the virtual list draws and the cursor walks. Clicks and
 * the cursor share one way to report a choice. The scroll position decides which section button is
 * current.
 */
import {
  Clock,
  Coffee,
  Hand,
  Hash,
  Leaf,
  Lightbulb,
  type LucideIcon,
  Plane,
  Search,
  Smile,
  Trophy,
} from 'lucide-react';
import { useEffect, useMemo, useRef, useState } from 'react';
import { cn, Mark, VirtualList, type VirtualListHandle } from '../controls';
import { useLayer } from '../window/layers';
import { type Cell, findEmoji, SECTION_NAMES } from './cells';
import { readRecentEmoji } from './recent';
import { fromSheet } from './sheets';
import { useCellCursor } from './use-cell-cursor';

/**
 * Goes by position with `SECTION_NAMES`: the button of name n draws icon n. A section that is
 * added or moved needs its icon at the same place, as the casts hide a missing one from the type
 * check.
 */
const ICONS = [Clock, Mark, Smile, Hand, Leaf, Coffee, Plane, Trophy, Lightbulb, Hash] as LucideIcon[];

/**
 * Without a `url` the character itself is drawn, with a `place` its part of a sheet, else a file
 * of its own.
 */
function Picture({ emoji, url, place }: Cell) {
  if (!url) return emoji;
  if (place !== undefined) return <span style={fromSheet(url, place)} />;
  // The picker shows before files of their own are loaded.
  return <img src={url} alt="" loading="lazy" draggable={false} className="size-5.5 object-contain" />;
}

interface EmojiPickerProps {
  /** Told the emoji and, for a custom one, its name. */
  onEmojiClick(emoji: string, customEmoji?: string): void;
  /**
   * Handed to `useLayer` alone. A choice does not call it, so whoever wants the picker gone after
   * one sees to that in `onEmojiClick`.
   */
  onClose(): void;
  /** The side of what opened it on which it stands, and the end at which its arrow is. */
  placement?: 'top' | 'bottom';
  /**
   * `start` puts the arrow 16 px from the left edge, `end` 37 px from the right one (9.25 × 4).
   */
  arrowAlign?: 'start' | 'end';
  /** Pixels of the part that scrolls. */
  bodyHeight?: number;
}

/** All emoji, to be found by section, by name and by arrow keys. Anyone who opens it places it, 360 px wide. */
export function EmojiPicker({
  onEmojiClick,
  onClose,
  placement = 'top',
  arrowAlign = 'end',
  bodyHeight = 300,
}: EmojiPickerProps) {
  const [search, setSearch] = useState('');
  // Read once, when the picker opens, so that a choice does not move the cells while it stays
  // open.
  const [recent] = useState(readRecentEmoji);
  // Begins at 1 when there is nothing recent to show. Later `onScroll` sets it from the number
  // with which a row's key begins; without an anchor that gives NaN, which marks no button.
  const [section, setSection] = useState(recent.length > 0 ? 0 : 1);
  const rows = useMemo(() => findEmoji(search, recent), [search, recent]);
  const list = useRef<VirtualListHandle>(null);
  const field = useRef<HTMLInputElement>(null);
  useLayer(true, onClose);
  useEffect(() => field.current?.focus({ preventScroll: true }), []);

  const choose = ({ emoji, name }: Cell) => onEmojiClick(emoji, name);
  const cursor = useCellCursor(rows, choose, (row) => list.current?.scrollToKey(row.key, 'nearest'));
  // The sections that have rows at the moment. Buttons of the others are disabled, and not marked
  // as current even while `section` still holds their number.
  const sections = new Set(rows.map((row) => row.section));

  return (
    <div
      role="dialog"
      aria-label="Emoji"
      className="relative flex w-90 animate-rise flex-col rounded-lg bg-surface shadow-md"
    >
      <i
        className={cn(
          'absolute size-2.5 rotate-45 border-line bg-surface',
          placement === 'top' ? '-bottom-1.25 border-r border-b' : '-top-1.25 border-t border-l',
          arrowAlign === 'start' ? 'left-4' : 'right-9.25',
        )}
      />
      <label className="mx-3 mt-3 flex h-9 shrink-0 items-center gap-2 rounded-md border border-edge px-2.5 text-faint transition-colors focus-within:border-brand">
        <Search className="size-4 shrink-0" />
        <input
          {...cursor.field}
          ref={field}
          value={search}
          onChange={(event) => {
            setSearch(event.currentTarget.value);
            cursor.start();
            // The list may still be scrolled down from before, which would leave the first matches
            // out of view.
            list.current?.viewport.scrollTo(0, 0);
          }}
          placeholder="Search"
          aria-label="Search emoji"
          className="min-w-0 flex-1 text-sm text-ink outline-none"
        />
      </label>
      <div className="mt-2 flex h-11.75 shrink-0 items-center justify-between border-b border-line px-3">
        {SECTION_NAMES.map((name, n) => {
          const Icon = ICONS[n] as LucideIcon;
          return (
            <button
              key={name}
              type="button"
              title={name}
              aria-label={name}
              aria-current={n === section && sections.has(n)}
              disabled={!sections.has(n)}
              onClick={() => {
                // Looks for the row whose key is the section number itself. `section` is not set
                // here, as it follows from the scrolling.
                list.current?.scrollToKey(n, 0, { smooth: true });
                cursor.start(n);
                // The click may have taken the focus to the button, but the cursor's props and the
                // typing belong to the field.
                field.current?.focus({ preventScroll: true });
              }}
              className="grid size-8 place-items-center rounded-md text-faint transition-colors hover:bg-hover hover:text-ink disabled:text-mute aria-current:bg-selected aria-current:text-ink"
            >
              <Icon className="size-4" />
            </button>
          );
        })}
      </div>
      <div
        id={cursor.listId}
        role="listbox"
        aria-label="Emoji"
        className="flex"
        style={{ height: bodyHeight }}
      >
        <VirtualList
          ref={list}
          items={rows}
          keyOf={(row) => row.key}
          estimatedHeight={34}
          onScroll={() =>
            setSection(Number.parseInt(list.current?.computeScrollAnchor()?.anchorId ?? '', 10))
          }
          className="pr-1 pb-2 pl-3"
        >
          {(row) =>
            'title' in row ? (
              <p className="pt-2.5 pb-1 text-xs text-faint">{row.title}</p>
            ) : (
              <div className="grid grid-cols-10">
                {row.cells.map((cell, at) => (
                  <button
                    {...cursor.cellOf(row, at)}
                    key={cell.name ?? cell.emoji}
                    type="button"
                    title={cell.label}
                    aria-label={cell.label}
                    onClick={() => choose(cell)}
                    className="grid h-8.5 place-items-center rounded-md hover:bg-hover aria-selected:bg-selected aria-selected:inset-ring aria-selected:inset-ring-edge"
                  >
                    <Picture {...cell} />
                  </button>
                ))}
              </div>
            )
          }
        </VirtualList>
        {rows.length === 0 && <p className="px-3 py-4 text-sm text-faint">Nothing matches “{search}”.</p>}
      </div>
    </div>
  );
}
