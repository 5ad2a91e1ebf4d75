/** How far an element still is from its place, in pixels. */
function wayLeft(element: HTMLElement): [x: number, y: number] {
  const [x = 0, y = 0] = getComputedStyle(element).translate.split(' ').map(Number.parseFloat);
  return [x || 0, y || 0];
}

export interface Move {
  element: HTMLElement;
  /** Pixels from where it stands now back to where it is to begin. */
  x?: number;
  y?: number;
  /** It has just come. */
  isNew?: boolean;
}

/** Lets elements glide to the places where they already stand, as their own transition of `translate` says. */
export function slide(moves: readonly Move[]): void {
  const starts = moves.map(({ element, x = 0, y = 0, isNew }) => {
    const [left, top] = wayLeft(element);
    return { element, translate: `${left + x}px ${top + y}px`, opacity: isNew ? '0' : '' };
  });
  for (const { element, ...start } of starts) Object.assign(element.style, { transition: 'none', ...start });
  // One look at the page has it take over all the starts.
  document.body.getBoundingClientRect();
  for (const { element } of starts)
    Object.assign(element.style, { transition: '', translate: '', opacity: '' });
}
