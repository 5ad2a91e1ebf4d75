import { Fragment, type Node, type ResolvedPos, Slice } from '@tiptap/pm/model';
import { type EditorState, Plugin, Selection, type Transaction } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { Extension } from '@tiptap/react';
import { asSeen } from './as-seen';

/** What mails and other programs copy for an empty line. The editor knows it as a paragraph alone, and makes two of others. */
const EMPTY_LINE =
  /<(div|p)\b[^>]*>\s*<br\b[^>]*>\s*<\/\1>|(?<=<\/(?:div|p|[uo]l|h\d)>\s*)<br\b[^>]*>(?=\s*<(?:div|p|[uo]l|h\d)\b)/gi;

/** What parts a letter from its signature, or from the one that it answers. */
const RULE = /<hr\b[^>]*>/gi;

const opens = (block: Node | null): number => (block?.type.name === 'paragraph' ? 1 : 0);

/**
 * A line that was selected by a triple click is copied with its end, and with the beginning of a list or quote below it: the next
 * words would stand there.
 */
function withoutNextLine(slice: Slice): Slice {
  const { content, openStart } = slice;
  const last = content.lastChild;
  const isBegun =
    last &&
    content.childCount > 1 &&
    /^(hardBreak|blockquote)$|List$/.test(last.type.name) &&
    last.textBetween(0, last.content.size, '', ' ') === '';
  return isBegun ? new Slice(content.cut(0, content.size - last.nodeSize), openStart, 0) : slice;
}

/** Whoever pastes code writes on below it. In a sentence, a cell or other code it is words alone. */
function goOnBelowCode(slice: Slice, { schema, selection: { $from } }: EditorState): Slice {
  const { content, openStart } = slice;
  const { childCount, type } = $from.parent;
  const isOfItsOwn = $from.depth === 1 && !type.spec.code && (content.childCount > 1 || childCount === 0);
  const isCode = content.lastChild?.type.spec.code;
  return isOfItsOwn && isCode ? new Slice(content.addToEnd(schema.node('paragraph')), openStart, 1) : slice;
}

const isList = (block?: Node | null): boolean => block?.type.name.endsWith('List') ?? false;

/** Several entries of lists, or the rows of a table that is written with "|" between its cells. */
const beginsWithRows = ({ firstChild, content }: Fragment): boolean =>
  isList(firstChild)
    ? firstChild?.childCount !== 1 || isList(content[1])
    : (firstChild?.textBetween(0, firstChild.content.size, '', '\n').includes('|\n| ---') ?? false);

/** An entry that was copied from its inner list on has no line of its own: whatever is selected in it could not be cut. */
function withFirstLine(node: Node): Node {
  const { type, attrs, content, firstChild } = node;
  if (!firstChild?.isBlock) return node;
  return type.createAndFill(attrs, content.replaceChild(0, withFirstLine(firstChild))) ?? node;
}

/** Steps 3 and 4 of a plan stay these, whoever copies them alone. `node` is what is copied of the one around the place. */
function withItsNumbers(node: Node, $from: ResolvedPos, depth = 1): Node {
  const { type, attrs, content, firstChild, marks } = node;
  if (!firstChild || depth >= $from.depth) return node;
  const isNumbered = type.name === 'orderedList';
  return type.create(
    isNumbered ? { ...attrs, start: (attrs.start ?? 1) + $from.index(depth) } : attrs,
    content.replaceChild(0, withItsNumbers(firstChild, $from, depth + 1)),
    marks,
  );
}

/** Whether a place lies where no blank parts the letters around it. */
const joinsLetters = (doc: Node, at: number): boolean =>
  /[\p{L}\p{N}.,:;!?][\p{L}\p{N}]/u.test(
    doc.textBetween(Math.max(0, at - 1), Math.min(at + 1, doc.content.size), ' ', ' '),
  );

/** A text in which a mention or a line break counts as a letter. */
const lettersBetween = (doc: Node, from: number, to: number): string =>
  doc.textBetween(from, to, '', '\ufffc');

/** The place behind so many of them. */
function behindLetters(doc: Node, from: number, letters: number): number {
  let left = letters;
  let end = from;
  doc.nodesBetween(from, doc.content.size, ({ isLeaf, nodeSize }, at) => {
    if (!isLeaf || left <= 0) return;
    const start = Math.max(from, at);
    end = Math.min(start + left, at + nodeSize);
    left -= end - start;
  });
  return end;
}

/** Whole words that were dragged to another place stay words of their own. */
function settleDropped(before: EditorState, { selection, doc, tr }: EditorState): Transaction {
  const { from, to, empty } = before.selection;
  const { $from } = selection;
  const dropped = lettersBetween(before.doc, from, to);
  // An entry of a list makes one of the whole line that it comes to, and all of that would count as dropped. A heading that took
  // the place of an empty entry begins elsewhere.
  const end = behindLetters(doc, $from.pos, dropped.length);
  const isThere = !empty && end <= selection.to && lettersBetween(doc, $from.pos, end) === dropped;
  const $to = isThere ? doc.resolve(end) : selection.$to;
  const areWords = isThere && !joinsLetters(before.doc, from) && !joinsLetters(before.doc, to);
  if (areWords && joinsLetters(doc, $to.pos)) tr.insertText(' ', $to.pos);
  // They would stay selected, and the next letter would replace them.
  tr.setSelection(Selection.near(tr.doc.resolve($to.pos), -1));
  return areWords && joinsLetters(doc, $from.pos) ? tr.insertText(' ', $from.pos) : tr;
}

const marksAt = ({ storedMarks, selection: { $from } }: EditorState) => storedMarks ?? $from.marks();

/** The next words look as those before what was pasted: behind a quoted word in bold all of them were bold. */
function writeAsBefore(before: EditorState, state: EditorState): Transaction | null {
  const marks = marksAt(state);
  const own = marks.filter((mark) => mark.isInSet(marksAt(before)));
  return own.length < marks.length ? state.tr.setStoredMarks(own) : null;
}

/**
 * Chrome writes the next letter where the empty line of the caret stood before a list or table came above it, which is in the first
 * entry or cell, until the caret is put there anew.
 */
function putCaretAnew(view: EditorView, before: EditorState): void {
  const { doc, selection } = view.state;
  if (doc === before.doc || selection.$head.parent.childCount > 0 || view.composing || !view.hasFocus())
    return;
  const place = document.getSelection();
  place?.collapse(place.anchorNode, place.anchorOffset);
}

/** Of an empty text that is selected, as by Ctrl+A, nothing is copied: what was copied before would be gone. */
function keepCopied({ state }: EditorView, event: Event): boolean {
  const isEmpty = state.doc.content.size <= 2;
  if (isEmpty) event.preventDefault();
  return isEmpty;
}

/** The plain text of what is being pasted or dropped. */
let plain = '';

function readPlain(_: EditorView, event: ClipboardEvent | DragEvent): void {
  const data = 'clipboardData' in event ? event.clipboardData : event.dataTransfer;
  plain = data?.getData('text/plain') ?? '';
}

/** What is pasted keeps its lines, and begins none of its own. */
export const Pasted = Extension.create({
  name: 'pasted',
  addProseMirrorPlugins: () => [
    new Plugin({
      appendTransaction(steps, before, state) {
        const came = steps.find((step) => step.getMeta('uiEvent'))?.getMeta('uiEvent');
        if (came === 'drop') return settleDropped(before, state);
        return came === 'paste' ? writeAsBefore(before, state) : null;
      },
      view: () => ({ update: putCaretAnew }),
      props: {
        handleDOMEvents: { copy: keepCopied, cut: keepCopied, paste: readPlain, drop: readPlain },
        // A part of a line is words alone. They would make a heading or an entry of a list of the line that they come to.
        transformCopied(slice, { state: { selection, schema } }) {
          const { $from, $to } = selection;
          const { inlineContent, type, content } = $from.parent;
          const isWhole = $from.parentOffset === 0 && $to.parentOffset === content.size;
          if (!$from.sameParent($to) && slice.content.firstChild) {
            const first = withItsNumbers(slice.content.firstChild, $from);
            return new Slice(slice.content.replaceChild(0, first), slice.openStart, slice.openEnd);
          }
          if (isWhole || !inlineContent) return slice;
          const words = content.cut($from.parentOffset, $to.parentOffset);
          // Lines of code are code.
          if (type.spec.code && words.textBetween(0, words.size).includes('\n')) return slice;
          return new Slice(Fragment.from(schema.node('paragraph', null, words)), 1, 1);
        },
        transformPastedHTML(html, { state }) {
          const lines = html.replace(EMPTY_LINE, '<p><br></p>');
          const { horizontalRule } = state.schema.nodes;
          return asSeen(horizontalRule ? lines : lines.replace(RULE, '<p>---</p>'), plain);
        },
        transformPasted(slice, { state }) {
          const { content, openStart, openEnd } = goOnBelowCode(withoutNextLine(slice), state);
          const { $from } = state.selection;
          const isBehindWords = $from.depth === 1 && $from.parentOffset > 0;
          // The first row would become a part of them: the other entries had the wrong number, and there was no table.
          if (isBehindWords && content.firstChild && beginsWithRows(content))
            return new Slice(content.replaceChild(0, withFirstLine(content.firstChild)), 0, openEnd);
          // A text that was copied whole goes on in the line like any other.
          return new Slice(
            content,
            openStart || opens(content.firstChild),
            openEnd || opens(content.lastChild),
          );
        },
      },
    }),
  ],
});
