import { Fragment, type Node, Slice } from '@tiptap/pm/model';
import { Selection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { withLineEnds, withMarks } from '../../core/rich-text';

/** A line that was an entry of some list: "• Text", "- Text", "2. Text". */
const ENTRY = /^\s*(?:[•*-]|(\d+)\.)\s+(.*)$/;

interface Entry {
  text: string;
  /** None for a bullet. */
  number?: number;
}

/** The lines that were such entries. A number stands in a row of them: "31. December" alone is a date. */
function entriesOf(lines: string[]): (Entry | undefined)[] {
  const found = lines.map((line) => ENTRY.exec(line) ?? []);
  const numbers = new Set(found.map(([, number]) => Number(number)));
  return found.map(([, given, text]) => {
    if (text === undefined) return undefined;
    if (!given) return { text };
    const number = Number(given);
    return numbers.has(number - 1) || numbers.has(number + 1) ? { text, number } : undefined;
  });
}

/** Copied from a text of the application, and in no form that the summary lacks. */
const OWN = /^(?=.*data-pm-slice)(?:[^<]|<\/?(?:meta|p|br|strong|em|a|[uo]l|li|h\d)\b)*$/s;

/** Nobody begins a line with them. */
const GOES_ON = /^[ .,;:!?)\]%/…'’”»]$/;

/** Whoever has pasted a word, as the number of a task, and goes on in the sentence takes back the line that was begun behind it. */
function letGoOn(view: EditorView): void {
  const { doc, selection, tr } = view.state;
  // The text had no room, and ends in the middle of a line.
  if (selection.$from.parentOffset > 0) return;
  const end = Selection.near(doc.resolve(selection.$from.before()), -1).head;
  const isQuoted = doc.resolve(end).parent.textContent.split('"').length % 2 === 0;
  const goOn = ({ key }: KeyboardEvent): void => {
    if (key === 'Shift') return;
    view.dom.removeEventListener('keydown', goOn);
    const isThere = view.state.doc === doc && view.state.selection.eq(selection);
    if (isThere && (GOES_ON.test(key) || (isQuoted && key === '"')))
      view.dispatch(tr.delete(end, selection.head));
  };
  view.dom.addEventListener('keydown', goOn);
}

/**
 * Pastes the plain text of the clipboard line by line, whatever it looked like where it was copied. Entries of lists keep their
 * marks, and the last line is ended too: what is written next begins a new one. Only words that come into the middle of a
 * sentence, as one that was cut out further on, leave it whole. Own lines that are moved keep their numbers.
 */
export function pasteAsSummaryLines(view: EditorView, event: ClipboardEvent): boolean {
  const text = event.clipboardData?.getData('text/plain');
  const html = event.clipboardData?.getData('text/html') ?? '';
  if (!text || OWN.test(html)) return false;
  const { schema, selection, tr } = view.state;
  const paragraph = (line: string) => schema.node('paragraph', null, line ? [schema.text(line)] : []);
  const item = (line: string) => schema.node('listItem', null, [paragraph(line)]);
  const listOf = ({ text, number }: Entry) =>
    number === undefined
      ? schema.node('bulletList', null, [item(text)])
      : schema.node('orderedList', { start: number }, [item(text)]);
  // A message that was selected by a triple click is copied with two ends.
  const copied = withLineEnds(text)
    .replace(/\n\s*$/, '')
    .split('\n')
    .map((line) => (line.trim() ? line : ''));
  const lines = withMarks(copied, html);
  const { $from } = selection;
  // In a sentence "- 3 °C" is a number, and no entry.
  const isInSentence = lines.length === 1 && /\s$/.test($from.parent.textBetween(0, $from.parentOffset));
  const entries = isInSentence ? [] : entriesOf(lines);

  const { parent, parentOffset } = selection.$to;
  if (lines.length === 1 && entries[0] === undefined && parentOffset < parent.content.size) {
    view.dispatch(tr.insertText(lines[0] ?? ''));
    return true;
  }

  const list = selection.$from.node(-2);
  if (selection.$from.node(-1)?.type.name === 'listItem') {
    const wordsOf = (line: string, entry?: Entry) =>
      entry && (entry.number === undefined || list.type.name === 'orderedList') ? entry.text : line;
    const items = [...lines.map((line, n) => wordsOf(line, entries[n])), ''].map(item);
    view.dispatch(tr.replaceSelection(new Slice(Fragment.from(list.copy(Fragment.from(items))), 3, 3)));
    letGoOn(view);
    return true;
  }

  const blocks: Node[] = [];
  for (const [n, line] of lines.entries()) {
    const entry = entries[n];
    const last = blocks.at(-1);
    const next = last?.type.name === 'orderedList' ? last.attrs.start + last.childCount : undefined;
    if (!entry) blocks.push(paragraph(line));
    else if (!last?.type.name.endsWith('List') || next !== entry.number) blocks.push(listOf(entry));
    else blocks.splice(-1, 1, last.copy(last.content.addToEnd(item(entry.text))));
  }
  const openStart = blocks[0]?.type.name === 'paragraph' ? 1 : 0;
  view.dispatch(tr.replaceSelection(new Slice(Fragment.from([...blocks, paragraph('')]), openStart, 1)));
  letGoOn(view);
  return true;
}
