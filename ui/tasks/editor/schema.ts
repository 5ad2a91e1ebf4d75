import { Code } from '@tiptap/extension-code';
import { CodeBlock } from '@tiptap/extension-code-block';
import { Table, TableKit } from '@tiptap/extension-table';
import { Fragment, type Node, type NodeType, Slice } from '@tiptap/pm/model';
import { type EditorState, Plugin, Selection, type Transaction } from '@tiptap/pm/state';
import {
  addRow,
  CellSelection,
  findTable,
  isInTable,
  __pastedCells as pastedCells,
  selectedRect,
  TableMap,
} from '@tiptap/pm/tables';
import type { EditorView } from '@tiptap/pm/view';
import { type Editor, Extension, nodeInputRule, ReactNodeViewRenderer } from '@tiptap/react';
import type { StarterKitOptions } from '@tiptap/starter-kit';
import { CodeBlockView } from './CodeBlockView';

/** What a description can hold: nothing that its Markdown has no form for. */
export const DESCRIPTION_KIT: Partial<StarterKitOptions> = {
  heading: { levels: [1, 2, 3, 4] },
  // One can always go on below a table or code. The empty line leaves no trace in the Markdown.
  trailingNode: {},
  code: false,
  codeBlock: false,
};

/** Whole rows or columns that are selected go, not only what they hold. All of them together are the table. */
function deleteLines({ commands, state: { selection } }: Editor): boolean {
  if (!(selection instanceof CellSelection)) return false;
  const [isRows, isColumns] = [selection.isRowSelection(), selection.isColSelection()];
  if (isRows && isColumns) return commands.deleteTable();
  return isRows ? commands.deleteRow() : isColumns && commands.deleteColumn();
}

/**
 * Whoever takes back a line below a table, with one Backspace too many, stays there. It would lead into the last cell, with the
 * next words.
 */
function stayBelow({ state: { doc, selection, tr }, view }: Editor): boolean {
  const { $from, empty } = selection;
  if (!empty || $from.depth === 0 || $from.parent.content.size > 0) return false;
  const [start, end] = [$from.before(), $from.after()];
  if (doc.resolve(start).nodeBefore?.type.name !== 'table') return false;
  if (doc.resolve(end).nodeAfter) view.dispatch(tr.delete(start, end).scrollIntoView());
  return true;
}

/**
 * One cell that was copied is what stands in it: as a table it would part a sentence, or take the place of one. Whoever pastes
 * more writes on below the table, not in its last cell.
 */
function pastedTable(slice: Slice, state: EditorState): Slice {
  const { nodes } = state.schema;
  // Cells that were copied in a description come without their table.
  const isOfRows = slice.content.firstChild?.type === nodes.tableRow;
  const content = isOfRows ? Fragment.from(nodes.table?.create(null, slice.content)) : slice.content;
  const { lastChild: table, childCount } = content;
  if (!table || table.type !== nodes.table) return slice;
  const [row] = childCount === 1 && table.childCount === 1 ? table.children : [];
  if (row?.childCount === 1) return Slice.maxOpen(row.child(0).content);
  const below = (childCount > 1 || !isInTable(state)) && nodes.paragraph?.create();
  return below ? new Slice(content.addToEnd(below), isOfRows ? 0 : slice.openStart, 1) : slice;
}

/**
 * A table that was copied with other lines goes below the one in whose cell they are pasted, for a cell holds no table. What was
 * cut from the beginning on leaves an empty cell, whose place they take again.
 */
function pasteBelow({ state, dispatch }: EditorView, { content }: Slice): boolean {
  const tr = state.tr.deleteSelection();
  const table = findTable(tr.selection.$from);
  const hasTable = content.childCount > 1 && content.content.some(({ type }) => type.name === 'table');
  if (!table || !hasTable) return false;
  const end = table.pos + table.node.nodeSize;
  const start = table.node.textContent ? end : table.pos;
  tr.replaceWith(start, end, content);
  const last = tr.doc.resolve(start + content.size);
  dispatch(tr.setSelection(Selection.near(last, -1)).scrollIntoView());
  return true;
}

/**
 * Pasted cells fill empty ones, and replace those that are selected. Where other words stand they go below these: a row that was
 * cut and pasted into another one would take its place.
 */
function makeRoom({ state, dispatch }: EditorView, slice: Slice): false {
  const isAtCaret = isInTable(state) && !(state.selection instanceof CellSelection);
  const cells = isAtCaret && pastedCells(slice);
  if (!cells) return false;
  const place = selectedRect(state);
  const { left, top, bottom, map, table, tableStart } = place;
  const right = Math.min(left + cells.width, map.width);
  const covered = map.cellsInRect({ left, top, right, bottom: Math.min(top + cells.height, map.height) });
  if (!covered.some((at) => table.nodeAt(at)?.textContent)) return false;
  const { tr } = state;
  for (let row = 0; row < cells.height; row++) addRow(tr, place, bottom);
  const longer = tr.doc.nodeAt(tableStart - 1) as Node;
  const at = TableMap.get(longer).positionAt(bottom, Math.max(0, right - cells.width), longer);
  dispatch(tr.setSelection(Selection.near(tr.doc.resolve(tableStart + at + 1))));
  return false;
}

function wordsOf({ content }: Slice): string {
  return content.textBetween(0, content.size, ' ').trim();
}

/** The cells that somebody has filled by a paste would stay selected, and the next letter would empty all of them. */
function behindFilled(done: readonly Transaction[], before: EditorState, after: EditorState) {
  const { selection, tr } = after;
  if (!done.some(({ docChanged }) => docChanged) || !(selection instanceof CellSelection)) return null;
  const words = wordsOf(selection.content());
  // Those that were selected before may also have been emptied, or have another look now.
  if (before.selection instanceof CellSelection && ['', wordsOf(before.selection.content())].includes(words))
    return null;
  const { pos, nodeAfter: cell } = selection.$headCell;
  return cell && tr.setSelection(Selection.near(tr.doc.resolve(pos + cell.nodeSize - 1), -1));
}

/**
 * Enter leads out of a list to a line of its own. The empty one at the end would stay below it, and take the next words of
 * whoever goes there.
 */
function withoutSecondLine(
  done: readonly Transaction[],
  _: EditorState,
  { doc, selection, tr }: EditorState,
) {
  const [before, line, last] = doc.children.slice(-3);
  const isOut = done.some(({ docChanged }) => docChanged) && selection.$head.parent === line;
  const areEmpty = [line, last].every((one) => one?.type.name === 'paragraph' && one.childCount === 0);
  if (!isOut || !areEmpty || !last || before?.type.name === 'paragraph') return null;
  return tr.delete(doc.content.size - last.nodeSize, doc.content.size);
}

/** Steps go on below an explanation that parts them: they would begin at 1 again. */
function countedOn(
  done: readonly Transaction[],
  { selection: { $from } }: EditorState,
  { doc, selection: { $to }, tr }: EditorState,
) {
  const list = $from.node(-2);
  const isOut = $to.depth > 0 && $to.node(-1).type.name !== 'listItem';
  if (!done.some(({ docChanged }) => docChanged) || list?.type.name !== 'orderedList' || !isOut) return null;
  const rest = doc.nodeAt($to.after());
  const isParted = rest?.type === list.type && list.children.some((step) => step === rest.firstChild);
  return isParted ? tr.setNodeAttribute($to.after(), 'start', list.attrs.start + $from.index(-2)) : null;
}

interface Steps {
  list: Node;
  at: number;
  /** The steps that these go on from, with a table or an explanation between them. */
  before?: Steps;
}

const endOf = ({ list }: Steps): number => list.attrs.start + list.childCount;

function stepsIn(doc: Node): Steps[] {
  const all: Steps[] = [];
  doc.forEach((list, at) => {
    if (list.type.name === 'orderedList') all.push({ list, at, before: all.at(-1) });
  });
  return all;
}

/** Whoever adds a step above a table or an explanation, or takes one away, has the steps below it count on from there. */
function countedBelow(
  done: readonly Transaction[],
  { doc: former }: EditorState,
  { doc, tr }: EditorState,
): Transaction | null {
  if (!done.some(({ docChanged }) => docChanged)) return null;
  const known = new Map(stepsIn(former).map((steps) => [steps.list, steps]));
  const placeNow = (place: number, side: number) =>
    done.reduce((at, { mapping }) => mapping.map(at, side), place);
  /** By how much the steps above have moved on. */
  let shift = 0;
  for (const { list, at, before } of stepsIn(doc)) {
    const then = known.get(list)?.before;
    if (!then || !before || endOf(then) !== list.attrs.start) {
      shift = 0;
      continue;
    }
    // Steps that somebody begins between them are others.
    const isSame =
      before.at >= placeNow(then.at, -1) && before.at < placeNow(then.at + then.list.nodeSize, 1);
    if (before.list !== then.list) shift = isSame ? endOf(before) - endOf(then) : 0;
    if (shift !== 0) tr.setNodeAttribute(at, 'start', list.attrs.start + shift);
  }
  return tr.docChanged ? tr : null;
}

const ListEnds = Extension.create({
  name: 'listEnds',
  addProseMirrorPlugins: () =>
    [withoutSecondLine, countedOn, countedBelow].map(
      (appendTransaction) => new Plugin({ appendTransaction }),
    ),
});

const TableLines = Extension.create({
  name: 'tableLines',
  priority: 1000,
  addKeyboardShortcuts: () => ({
    Backspace: ({ editor }) => deleteLines(editor) || stayBelow(editor),
    Delete: ({ editor }) => deleteLines(editor),
  }),
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        transformPasted: (slice, { state }) => pastedTable(slice, state),
        handlePaste: (view, _, slice) => pasteBelow(view, slice) || makeRoom(view, slice),
      },
      appendTransaction: behindFilled,
    }),
  ],
});

/** Dashes draw a line once nothing follows them: "--- Sunday ---" is a heading, and "---> see p. 4" has an arrow. */
const TypedRule = Extension.create({
  name: 'typedRule',
  // Before Enter begins another line.
  priority: 200,
  addInputRules() {
    return [
      nodeInputRule({
        find: /^(?:-{3,}|—-+|\*{3}|_{3})\n$/,
        type: this.editor.schema.nodes.horizontalRule as NodeType,
      }),
    ];
  },
});

export const DESCRIPTION_NODES = [
  // Code may be bold, or a link.
  Code.extend({ excludes: '' }),
  CodeBlock.extend({ addNodeView: () => ReactNodeViewRenderer(CodeBlockView) }).configure({
    enableTabIndentation: true,
    // Code has blank lines. The arrow down leads out of it.
    exitOnTripleEnter: false,
    tabSize: 2,
  }),
  TableKit.configure({ table: false }),
  // Backspace below a table or Delete above it would select all of its cells, and the next letter empty them.
  Table.extend({ selectable: false }).configure({ resizable: false, renderWrapper: true }),
  TableLines,
  ListEnds,
  TypedRule,
];
