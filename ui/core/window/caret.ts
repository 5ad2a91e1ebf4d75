/** Where the caret stands, by the fields that count in a way of their own. */
const editors = new WeakMap<Element, () => number>();

/** For an editor, whose elements tell nothing of it. */
export const nameCaret = (field: Element, at: () => number): unknown => editors.set(field, at);

/** Nothing in a field without one, as for a number. */
export const caretIn = (field: Element): number | undefined =>
  field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
    ? (field.selectionEnd ?? undefined)
    : editors.get(field)?.();
