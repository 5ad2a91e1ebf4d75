/**
 * The `ref` of a list that a search narrows: it keeps the height with which it opened. A floating panel that became lower
 * would move, or change to the other side of its button, while somebody types into it.
 */
export function keepHeight(element: HTMLElement | null): void {
  if (element) element.style.minHeight = `${element.offsetHeight}px`;
}
