interface Editor {
  /** Where it stands, counted in the editor's own way. */
  caret(): number;
  /** What somebody has written: the elements hold tools as well, such as the lines' numbers of a code block. */
  text(): string;
}

const editors = new WeakMap<Element, Editor>();
export const nameEditor = (field: Element, editor: Editor): unknown => editors.set(field, editor);
export const textOfEditor = (field: Element): string | undefined => editors.get(field)?.text();

/** Nothing in a field without one, as for a number, or where the whole line is selected for the next letter. */
export function caretIn(field: Element): number | undefined {
  if (field instanceof HTMLTextAreaElement) return field.selectionEnd;
  if (!(field instanceof HTMLInputElement)) return editors.get(field)?.caret();
  const { selectionStart: start, selectionEnd: end } = field;
  return start === end ? (end ?? undefined) : undefined;
}
