/** The text of one block of the editor, as its Markdown tells it apart. */

import type { Node } from '@tiptap/pm/model';
import { type Run, splitEdges } from '../../core/rich-text';
import { linkMark } from './read-markdown';

/** Where a text stands. */
export type Place = 'paragraph' | 'heading' | 'cell';

/** What is left of the blanks between two lines. */
const LINES: Record<Place, (blanks: string) => string> = {
  paragraph: (blanks) => blanks.replace(/[^\n]/g, ''),
  heading: () => ' ',
  cell: () => '\n',
};

/** From the outside in. */
const SIGNS: Record<string, string> = { bold: '**', italic: '*', strike: '~~', code: '`' };

function marksOf({ marks }: Node): string[] {
  const link = marks.find(({ type }) => type.name === 'link')?.attrs;
  const signs = Object.keys(SIGNS).filter((name) => marks.some(({ type }) => type.name === name));
  return [
    ...(link?.href ? [linkMark(link.href, link.title)] : []),
    ...signs.map((name) => SIGNS[name] as string),
  ];
}

const isBlank = ({ text }: Run): boolean => !text.trim();

/** The words of a block with their marks, and the blanks between them with the marks that reach beyond them. */
export function runsOf(block: Node, place: Place): Run[] {
  const pieces: Run[] = [];
  /** Of a list in a cell only lines are left: the number of the entry that begins stands in its words. */
  let number = '';
  block.descendants((node, _, parent, index) => {
    if (parent?.type.name === 'orderedList') number = `${parent.attrs.start + index}. `;
    const marks = marksOf(node);
    // A cell may hold several paragraphs, and lines of code. Empty lines leave no trace in it.
    const words = place === 'cell' ? node.text?.replace(/\s*\n\s*/g, '\n') : node.text;
    const text = words ?? (node.isTextblock || node.type.name === 'hardBreak' ? `\n${number}` : '');
    if (text) number = '';
    for (const piece of splitEdges(text).filter(Boolean)) {
      const last = pieces.at(-1);
      if (last && isBlank(last) && !piece.trim())
        pieces[pieces.length - 1] = {
          text: last.text + piece,
          marks: last.marks.filter((mark) => marks.includes(mark)),
        };
      else pieces.push({ text: piece, marks });
    }
  });
  const runs: Run[] = [];
  /** The piece with which each mark began that reaches up to here. */
  const begun = new Map<string, number>();
  for (const [at, piece] of pieces.entries()) {
    const [before, after] = [pieces[at - 1], pieces[at + 1]];
    let { text, marks } = piece;
    if (isBlank(piece)) {
      if (!before || !after) continue;
      if (text.includes('\n')) text = LINES[place](text);
      const reachesOn = (mark: string) => after.marks.includes(mark);
      const ends = before.marks.filter((mark) => !reachesOn(mark)).map((mark) => begun.get(mark) ?? 0);
      // What began within a mark that ends here ends with it, and begins anew with the next word.
      const isWithin = (mark: string) => ends.some((start) => start < (begun.get(mark) ?? 0));
      marks = marks.filter((mark) => before.marks.includes(mark) && reachesOn(mark) && !isWithin(mark));
    }
    for (const mark of begun.keys()) if (!marks.includes(mark)) begun.delete(mark);
    for (const mark of marks) if (!begun.has(mark)) begun.set(mark, at);
    const last = runs.at(-1);
    if (last && String(last.marks) === String(marks))
      runs[runs.length - 1] = { text: last.text + text, marks };
    else runs.push({ text, marks });
  }
  return runs;
}
