/**
 * The text of a field without what does not belong there. The caret stays where it is: a value that React puts back by itself
 * would leave it at the end, and the next sign in the wrong place.
 */
export function filterTyped(field: HTMLInputElement, filter: (text: string) => string): string {
  const { value, selectionStart } = field;
  const text = filter(value);
  if (text === value) return text;
  const caret = filter(value.slice(0, selectionStart ?? value.length)).length;
  field.value = text;
  field.setSelectionRange(caret, caret);
  return text;
}
