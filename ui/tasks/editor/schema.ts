import { Code } from '@tiptap/extension-code';
import { CodeBlock } from '@tiptap/extension-code-block';
import { TableKit } from '@tiptap/extension-table';
import { CellSelection } from '@tiptap/pm/tables';
import { type Editor, Extension, ReactNodeViewRenderer } from '@tiptap/react';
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

const TableLines = Extension.create({
  name: 'tableLines',
  priority: 1000,
  addKeyboardShortcuts: () => ({
    Backspace: ({ editor }) => deleteLines(editor),
    Delete: ({ editor }) => deleteLines(editor),
  }),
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
  TableKit.configure({ table: { resizable: false, renderWrapper: true } }),
  TableLines,
];
