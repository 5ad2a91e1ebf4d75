/** Where the caret stands, by the fields that count in a way of their own. */
const editors = new WeakMap<Element, () => number>();

/** For an editor, whose elements tell nothing of it. */
export const nameCaret = (field: Element, at: () => number): unknown => editors.set(field, at);

/** Nothing in a field without one, as for a number, or where the whole line is selected for the next letter. */
export function caretIn(field: Element): number | undefined {
  if (field instanceof HTMLTextAreaElement) return field.selectionEnd;
  if (!(field instanceof HTMLInputElement)) return editors.get(field)?.();
  const { selectionStart: start, selectionEnd: end } = field;
  return start === end ? (end ?? undefined) : undefined;
}
