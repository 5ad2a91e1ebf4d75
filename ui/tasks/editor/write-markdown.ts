/** Descriptions are kept as Markdown. Here the editor's document is written. */

import { Fragment, type Node } from '@tiptap/pm/model';
import { TableMap } from '@tiptap/pm/tables';
import { codeFence } from '../../core/rich-text';
import { inlineToMarkdown } from './write-inline';

interface Written {
  block: Node;
  text: string;
  /** Whether its list follows one of its kind, from which other marks tell it apart. */
  isSecond: boolean;
}

/** A heading is one line: of several each is one. */
function linesOfHeading(block: Node): readonly Node[] {
  const ends = block.children.flatMap(({ type }, at) => (type.name === 'hardBreak' ? [at] : []));
  if (block.type.name !== 'heading' || ends.length === 0) return [block];
  return [...ends, block.childCount]
    .map((end, at) => block.copy(Fragment.from(block.children.slice(at && (ends[at - 1] ?? 0) + 1, end))))
    .filter(({ textContent }) => textContent.trim());
}

/** The blocks that leave a trace: an empty paragraph has none. */
function writeBlocks(blocks: readonly Node[], indent: string): Written[] {
  const written: Written[] = [];
  for (const block of blocks.flatMap(linesOfHeading)) {
    const last = written.at(-1);
    const isSecond = last?.block.type === block.type && !last.isSecond;
    const text = blockToMarkdown(block, indent, isSecond);
    if (text.trim()) written.push({ block, text, isSecond });
  }
  return written;
}

/** Whether a block would be read as part of the one above it without an empty line between them. */
function needsEmptyLine({ block: above }: Written, { block, text }: Written): boolean {
  const [one, other] = [above.type.name, block.type.name];
  if (one === 'table' || other === 'table') return true;
  if (other === 'paragraph') return one === 'paragraph' || one === 'blockquote' || one.endsWith('List');
  if (other === 'blockquote') return one === 'blockquote';
  // Only a list that begins with an entry numbered one can interrupt a paragraph.
  return one === 'paragraph' && other.endsWith('List') && !/^\s*(?:[-*]|1[.)]) +\S/.test(text);
}

function itemToMarkdown(item: Node, indent: string, mark: string): string {
  const inner = indent + ' '.repeat(mark.length);
  const blocks = writeBlocks(item.children, inner);
  const text = blocks
    .map((block, at) => {
      const above = blocks[at - 1];
      if (!above) return block.text;
      return (needsEmptyLine(above, block) ? '\n\n' : '\n') + block.text;
    })
    .join('');
  return text ? indent + mark + text.slice(inner.length) : indent + mark.trimEnd();
}

function codeToMarkdown({ attrs, textContent }: Node): string {
  const code = textContent.replace(/\n+$/, '');
  const fence = codeFence(code);
  return `${fence}${attrs.language ?? ''}\n${code}\n${fence}`;
}

/** Markdown has no merged cells: their words stand in the first of them, and all others keep their columns. */
function tableToMarkdown(table: Node): string {
  const { map, width } = TableMap.get(table);
  const cells = map.map((at, place) => {
    const isFirst = at !== map[place - 1] && at !== map[place - width];
    // A short row has no cells at its end.
    const cell = at > 0 && isFirst && table.nodeAt(at);
    return (cell && inlineToMarkdown(cell, 'cell')) || ' ';
  });
  const lines = table.children.map(
    (_, row) => `| ${cells.slice(row * width, (row + 1) * width).join(' | ')} |`,
  );
  return lines.toSpliced(1, 0, `|${' --- |'.repeat(width)}`).join('\n');
}

const quoteToMarkdown = ({ children }: Node): string =>
  joined(children)
    .split('\n')
    .map((line) => (line ? `> ${line}` : '>'))
    .join('\n');

function unindented(block: Node, isInItem: boolean): string {
  switch (block.type.name) {
    case 'heading':
      return `${'#'.repeat(block.attrs.level)} ${inlineToMarkdown(block, 'heading')}`;
    // Dashes after the mark of a list would all be one line.
    case 'horizontalRule':
      return isInItem ? '___' : '---';
    case 'codeBlock':
      return codeToMarkdown(block);
    case 'blockquote':
      return quoteToMarkdown(block);
    case 'table':
      return block.childCount ? tableToMarkdown(block) : '';
    default:
      return inlineToMarkdown(block);
  }
}

export function blockToMarkdown(block: Node, indent = '', isSecond = false): string {
  switch (block.type.name) {
    case 'bulletList':
      return block.children.map((item) => itemToMarkdown(item, indent, isSecond ? '* ' : '- ')).join('\n');
    case 'orderedList': {
      const end = isSecond ? ') ' : '. ';
      const start = block.attrs.start ?? 1;
      return block.children.map((item, at) => itemToMarkdown(item, indent, start + at + end)).join('\n');
    }
    default:
      return unindented(block, indent !== '').replace(/^/gm, indent);
  }
}

const joined = (blocks: readonly Node[]): string =>
  writeBlocks(blocks, '')
    .map(({ text }) => text)
    .join('\n\n');

export const editorToMarkdown = (doc: Node): string => joined(doc.children).trim();
