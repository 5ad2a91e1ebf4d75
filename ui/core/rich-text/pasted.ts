import { type Node, Slice } from '@tiptap/pm/model';
import { Plugin, Selection } from '@tiptap/pm/state';
import { Extension } from '@tiptap/react';

/** What mails and other programs copy for an empty line. The editor knows it as a paragraph alone. */
const EMPTY_LINE = /<div\b[^>]*>\s*<br\b[^>]*>\s*<\/div>/gi;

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

/** Several entries of a list, or the rows of a table that is written with "|" between its cells. */
const hasRows = ({ type, childCount, content }: Node): boolean =>
  type.name.endsWith('List')
    ? childCount > 1
    : content.textBetween(0, content.size, '', '\n').includes('|\n| ---');

/** What is pasted keeps its lines, and begins none of its own. */
export const Pasted = Extension.create({
  name: 'pasted',
  addProseMirrorPlugins: () => [
    new Plugin({
      // What was dragged there would stay selected, and the next letter would replace it.
      appendTransaction: (steps, _, { selection, tr }) =>
        steps.some((step) => step.getMeta('uiEvent') === 'drop')
          ? tr.setSelection(Selection.near(selection.$to, -1))
          : null,
      props: {
        transformPastedHTML: (html) => html.replace(EMPTY_LINE, '<p><br></p>'),
        transformPasted(slice, { state }) {
          const { content, openStart, openEnd } = withoutNextLine(slice);
          const { $from } = state.selection;
          const isBehindWords = $from.depth === 1 && $from.parentOffset > 0;
          // The first row would become a part of them: the other entries had the wrong number, and there was no table.
          if (isBehindWords && content.firstChild && hasRows(content.firstChild))
            return new Slice(content, 0, openEnd);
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
