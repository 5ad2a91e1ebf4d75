/** Where an element is on its way from one place to the next. */
function underway(element: HTMLElement): [x: number, y: number] {
  const [x = 0, y = 0] = getComputedStyle(element).translate.split(' ').map(Number.parseFloat);
  return [x || 0, y || 0];
}

export interface Move {
  element: HTMLElement;
  /** Pixels from where it stands now back to where it stood before. */
  x?: number;
  y?: number;
}

/**
 * Lets elements glide to the places where they already stand, from those where they were last seen. How is their own
 * transition of `translate`.
 */
export function slide(moves: readonly Move[]): void {
  const starts = moves.map(({ element, x = 0, y = 0 }) => {
    const [left, top] = underway(element);
    return { element, translate: `${left + x}px ${top + y}px` };
  });
  for (const { element, translate } of starts) {
    element.style.transition = 'none';
    element.style.translate = translate;
  }
  // One look at the page has it take over all the starts.
  document.body.getBoundingClientRect();
  for (const { element } of starts) {
    element.style.transition = '';
    element.style.translate = '';
  }
}
