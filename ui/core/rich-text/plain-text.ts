/*
 * Turns a copied slice into plain text. A single textblock, however deeply it is wrapped, gives
 * its bare words; otherwise linesOf and linesIn call each other down the tree, and plainText joins
 * the lines at the end.
 */
import type { Node, Slice } from '@tiptap/pm/model';

const textOf = (block: Node): string =>
  block.textBetween(0, block.content.size, '\n', (leaf) => leaf.type.spec.toText?.({ node: leaf }) ?? '\n');

const linesIn = (blocks: readonly Node[]): string[] => blocks.flatMap(linesOf);

function linesOf(block: Node): string[] {
  const { children, attrs } = block;
  if (block.isTextblock) return textOf(block).split('\n');
  switch (block.type.name) {
    case 'horizontalRule':
      return ['---'];
    case 'tableRow':
      return [children.map((cell) => linesIn(cell.children).join(' ')).join('\t')];
    case 'bulletList':
    case 'orderedList':
      return children.flatMap((item, at) => {
        const mark = block.type.name === 'bulletList' ? '- ' : `${(attrs.start ?? 1) + at}. `;
        // An entry without children still gets its mark, through the default. With a start of 9
        // the second entry is marked "10. ", so its further lines are indented by four blanks.
        const [first = '', ...others] = linesIn(item.children);
        return [mark + first, ...others.map((line) => ' '.repeat(mark.length) + line)];
      });
    default:
      return linesIn(children);
  }
}

/** A copied text as other programs take it: line by line, with the marks of its lists. */
export function plainText({ content }: Slice): string {
  let only = content.childCount === 1 ? content.firstChild : null;
  while (only && !only.isTextblock) only = only.childCount === 1 ? only.firstChild : null;
  // Words of one entry are no list.
  return only ? textOf(only) : linesIn(content.content).join('\n');
}
