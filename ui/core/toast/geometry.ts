/** How many toasts the collapsed stack shows: the front one whole, the others as edges behind it. */
export const TOAST_STACK_VISIBLE = 3;
/** Pixels that each card behind the front one shows. */
export const TOAST_STACK_PEEK = 4;
/** Pixels between the cards of the expanded stack. */
export const TOAST_STACK_GAP = 8;
/** How much smaller each card behind the front one is drawn. */
export const TOAST_STACK_SCALE_STEP = 0.05;
/** Pixels that a toast counts as until it is measured. */
export const TOAST_DEFAULT_HEIGHT = 54;

export interface ToastPlace {
  /** Open toasts in front of this one. */
  depth: number;
  /** Pixels below the upper edge of the stack, where the newest stands still whatever joins it. */
  offset: number;
  scale: number;
  height: number;
  /** Drawn as a blank card whose edge shows behind the front one. */
  behind: boolean;
  /** Too deep in the collapsed stack to be seen or reached. */
  hidden: boolean;
}

interface StackMember {
  id: string;
  open: boolean;
}

/**
 * Where each toast of the list (newest first) stands, and the height of the region that expands under the pointer.
 * Toasts that are leaving still have a place but take up no room.
 */
export function layOutStack(
  toasts: readonly StackMember[],
  heights: ReadonlyMap<string, number>,
  expanded: boolean,
): { height: number; places: ToastPlace[] } {
  const heightOf = ({ id }: StackMember) => heights.get(id) ?? TOAST_DEFAULT_HEIGHT;
  const open = toasts.filter((toast) => toast.open);
  const front = open[0] ? heightOf(open[0]) : 0;
  const visible = Math.min(open.length, TOAST_STACK_VISIBLE);

  let inFront = 0;
  let above = 0;
  const places = toasts.map((toast): ToastPlace => {
    const depth = inFront;
    const offset = above;
    if (toast.open) {
      inFront++;
      above += heightOf(toast) + TOAST_STACK_GAP;
    }
    if (expanded) return { depth, offset, scale: 1, height: heightOf(toast), behind: false, hidden: false };
    return {
      depth,
      offset: Math.min(depth, TOAST_STACK_VISIBLE - 1) * TOAST_STACK_PEEK,
      scale: Math.max(0, 1 - depth * TOAST_STACK_SCALE_STEP),
      height: depth > 0 ? front : heightOf(toast),
      behind: depth > 0,
      hidden: depth >= TOAST_STACK_VISIBLE,
    };
  });

  if (open.length === 0) return { height: 0, places };
  const height = expanded ? above - TOAST_STACK_GAP : front + TOAST_STACK_PEEK * (visible - 1);
  return { height, places };
}
