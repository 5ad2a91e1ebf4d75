/** Where the floating pieces of a message stand. All figures are pixels; `view` is the window. */
export interface Size {
  width: number;
  height: number;
}

export type Rect = Pick<DOMRect, 'top' | 'bottom' | 'left' | 'right'>;

const GAP = 12;
const MARGIN = 16;

interface MenuPlace {
  /** The place of its edges from those of the window. */
  style: { top?: number; bottom?: number; left?: number; right?: number };
  /** The corner at which its arrow stands. */
  arrow: { vertical: 'top' | 'bottom'; horizontal: 'left' | 'right' };
}

/** A menu opened at the pointer goes where there is room for it. */
export function placeMenuAtPointer({ x, y }: { x: number; y: number }, menu: Size, view: Size): MenuPlace {
  const isAbove = y + menu.height + GAP > view.height;
  const isLeft = x + menu.width > view.width;
  return {
    style: {
      ...(isAbove ? { bottom: view.height - y + GAP } : { top: y + GAP }),
      ...(isLeft ? { right: view.width - x } : { left: x }),
    },
    arrow: { vertical: isAbove ? 'bottom' : 'top', horizontal: isLeft ? 'right' : 'left' },
  };
}

/** A menu opened from its button keeps to the button's right edge, or to that of the list. */
export function placeMenuAtButton(
  button: Rect,
  menu: Size,
  view: Size,
  boundary?: { right: number; inset: number },
): MenuPlace {
  const below = view.height - button.bottom;
  const isAbove = below < menu.height && button.top > below;
  const edge = boundary ? boundary.right - boundary.inset : button.right;
  return {
    style: {
      ...(isAbove ? { bottom: view.height - button.top + GAP } : { top: button.bottom + GAP }),
      right: view.width - edge,
    },
    arrow: { vertical: isAbove ? 'bottom' : 'top', horizontal: 'right' },
  };
}

const PICKER_WIDTH = 360;
/** What stands above the scrolling part of the picker. */
const PICKER_HEAD = 103;
const PICKER_BODY = { least: 180, most: 300 };
/** From its right edge to the middle of what opened it. */
const PICKER_EDGE = 42;

const between = (value: number, low: number, high: number): number => Math.max(low, Math.min(high, value));

/** The emoji picker stands above what opened it unless there is more room below, and shrinks to fit. */
export function placeEmojiPicker(anchor: Rect, view: Size) {
  const above = anchor.top - GAP - MARGIN;
  const below = view.height - anchor.bottom - GAP - MARGIN;
  const usual = PICKER_HEAD + Math.min(PICKER_BODY.most, view.height - 163);
  const side = below > above && above < usual ? 'bottom' : 'top';
  const bodyHeight = between(
    (side === 'bottom' ? below : above) - PICKER_HEAD,
    PICKER_BODY.least,
    PICKER_BODY.most,
  );
  const height = PICKER_HEAD + bodyHeight;
  const top = side === 'bottom' ? anchor.bottom + GAP : anchor.top - height - GAP;
  const middle = (anchor.left + anchor.right) / 2;
  return {
    side,
    bodyHeight,
    top: between(top, MARGIN, view.height - height - MARGIN),
    left: between(middle - PICKER_WIDTH + PICKER_EDGE, 8, view.width - PICKER_WIDTH - 8),
  } as const;
}

/** The card of those who reacted stands above their chip unless the list has more room below. */
export function placeReactionList(chip: Rect, card: Size, view: Size, list: Pick<Rect, 'top' | 'bottom'>) {
  const above = chip.top - list.top;
  const isAbove = above >= card.height || above >= list.bottom - chip.bottom;
  const isLeft = chip.left + card.width <= view.width;
  return {
    ...(isAbove ? { bottom: view.height - chip.top } : { top: chip.bottom }),
    ...(isLeft ? { left: chip.left } : { right: view.width - chip.right }),
  };
}
