import { type KeyboardEvent, type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { MenuRow, MenuSeparator } from '../../../core/controls';
import { isTypingIn, useLayer } from '../../../core/window/layers';
import { placeMenuAtButton, placeMenuAtPointer, type Rect } from './placement';
import { useOutsidePress } from './use-outside-press';

export interface MenuEntry {
  /** Names the entry in the page. */
  action?: string;
  label: string;
  icon: ReactNode;
  /** Only in a menu that was opened at the pointer: the bar has a button for it. */
  isInBar?: boolean;
  isDangerous?: boolean;
  isDisabled?: boolean;
  /** The menu stays until a promise that this answers is kept: after a failed copy it is still there. */
  onSelect(row: HTMLElement): unknown;
}

/** What it was opened by. */
export type MenuAnchor = { button: Rect } | { pointer: { x: number; y: number } };

interface ActionsMenuProps {
  at: MenuAnchor;
  entries: readonly MenuEntry[];
  /** The element whose right edge it keeps to. */
  boundary?: Element | null;
  inset?: number;
  bar: RefObject<Element | null>;
  onClose(): void;
}

/** Leads through the entries by the arrow keys. */
function walk(event: KeyboardEvent<HTMLElement>): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step) return;
  event.preventDefault();
  const rows = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=menuitem]:enabled')];
  const at = rows.indexOf(document.activeElement as HTMLElement);
  rows.at(at < 0 && step < 0 ? -1 : (at + step) % rows.length)?.focus();
}

/** The menu of a message. */
export function ActionsMenu({ at, entries, boundary, inset = 12, bar, onClose }: ActionsMenuProps) {
  const menu = useRef<HTMLDivElement>(null);
  const isAtPointer = 'pointer' in at;
  const [place, setPlace] = useState<ReturnType<typeof placeMenuAtPointer>>();
  useLayer(true, onClose);
  useOutsidePress([menu, bar], onClose);

  const shown = entries.filter(({ isInBar }) => isAtPointer || !isInBar);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a message has more entries once it has arrived
  useLayoutEffect(() => {
    if (!menu.current) return;
    const { offsetWidth: width, offsetHeight: height } = menu.current;
    const view = { width: window.innerWidth, height: window.innerHeight };
    const edge = boundary && { right: boundary.getBoundingClientRect().right, inset };
    setPlace(
      'pointer' in at
        ? placeMenuAtPointer(at.pointer, { width, height }, view)
        : placeMenuAtButton(at.button, { width, height }, view, edge || undefined),
    );
  }, [at, boundary, inset, shown.length]);
  // What is hidden cannot take the focus.
  useLayoutEffect(() => {
    if (place) menu.current?.focus();
  }, [place]);

  async function choose({ label, onSelect }: MenuEntry, row: HTMLElement): Promise<void> {
    try {
      const done = onSelect(row);
      if (done instanceof Promise) await done;
      onClose();
    } catch (error) {
      console.error('[MessageItem] Failed:', label, error);
    }
  }

  const { vertical = 'top', horizontal = 'right' } = place?.arrow ?? {};
  return createPortal(
    <div
      ref={menu}
      role="menu"
      aria-label="Message"
      tabIndex={-1}
      onKeyDown={walk}
      onBlur={({ relatedTarget }) => isTypingIn(relatedTarget) && onClose()}
      className="fixed z-menu w-[209px] rounded-lg bg-surface p-1 shadow-md outline-none"
      style={{ ...place?.style, visibility: place ? undefined : 'hidden' }}
    >
      <i
        className="absolute size-2.5 rounded-tl-xs border-t border-l border-line bg-surface"
        style={{ [horizontal]: 9, [vertical]: -5, rotate: vertical === 'top' ? '45deg' : '225deg' }}
      />
      {shown.map((entry, index) => (
        <div key={entry.label} role="none">
          {entry.isDangerous && index > 0 && <MenuSeparator />}
          <MenuRow
            role="menuitem"
            data-action={entry.action}
            icon={entry.icon}
            danger={entry.isDangerous}
            disabled={entry.isDisabled}
            onClick={({ currentTarget }) => void choose(entry, currentTarget)}
          >
            {entry.label}
          </MenuRow>
        </div>
      ))}
    </div>,
    document.body,
  );
}
