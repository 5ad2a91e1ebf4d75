/*
 * Turns Markdown into a Word file: the text is parsed into blocks, each block becomes
 * WordprocessingML, and the parts are zipped into a Blob. `numberedLists` links two of these
 * parts: the body refers to lists by their position, and the numbering part receives their first
 * numbers in the same order. Both must therefore come from the same blocks. Text gets into the XML
 * through `xmlEscape`, while `inside` takes its content as finished markup.
 */
import { strToU8, zipSync } from 'fflate';
import type { AssistantDocument } from '../core/types';
import { isRightToLeft } from './direction';
import { DOCX_MIME, docxParts } from './docx-parts';
import {
  lacksTitle,
  linesOfCode,
  type MarkdownBlock,
  type MarkdownCell,
  type MarkdownRun,
  parseMarkdownBlocks,
  plainTextOfRuns,
} from './markdown';

/** Characters that XML cannot hold in any form. */
const NOT_IN_XML = /[^\t\n\r\u{20}-\u{D7FF}\u{E000}-\u{FFFD}\u{10000}-\u{10FFFF}]/gu;

/**
 * The ampersand must come before the other signs, or the `&lt;` made from `<` would turn into
 * `&amp;lt;`.
 */
const xmlEscape = (text: string): string =>
  text
    .replace(NOT_IN_XML, '')
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;')
    .replace(/>/g, '&gt;')
    .replace(/"/g, '&quot;');

/**
 * Empty content gives no element at all, so callers can pass properties that may be missing.
 */
const inside = (name: string, content: string): string => content && `<w:${name}>${content}</w:${name}>`;

function docxRuns(
  runs: readonly MarkdownRun[],
  form: { bold?: boolean; rightToLeft?: boolean } = {},
): string {
  const all = runs.map(({ text, bold, italic, code }) => {
    // The format prescribes this order of elements: font, bold, italic, then direction.
    const properties = [
      code && '<w:rFonts w:ascii="Consolas" w:hAnsi="Consolas"/>',
      // Scripts that run to the left have forms of their own.
      (bold || form.bold) && (form.rightToLeft ? '<w:b/><w:bCs/>' : '<w:b/>'),
      italic && (form.rightToLeft ? '<w:i/><w:iCs/>' : '<w:i/>'),
      form.rightToLeft && '<w:rtl/>',
    ];
    // A line break can't stand inside `w:t`, so each line has its own, with `w:br` between them.
    // Without `preserve`, the blanks at the ends of runs such as ` and ` would be lost.
    const lines = text.split('\n').map((line) => `<w:t xml:space="preserve">${xmlEscape(line)}</w:t>`);
    return inside('r', inside('rPr', properties.filter(Boolean).join('')) + lines.join('<w:br/>'));
  });
  return all.join('');
}

/** A paragraph. Its properties stand in the order of the format, before the direction of the text. */
function paragraph(runs: readonly MarkdownRun[], properties = '', bold = false): string {
  // The direction is decided once from the text of all runs, so a Latin word in an Urdu paragraph
  // is marked like its neighbours.
  const rightToLeft = isRightToLeft(plainTextOfRuns(runs));
  return inside(
    'p',
    inside('pPr', properties + (rightToLeft ? '<w:bidi/>' : '')) + docxRuns(runs, { bold, rightToLeft }),
  );
}

const styled = (style: string): string => `<w:pStyle w:val="${style}"/>`;
const listed = (level: number, numbering: number): string =>
  inside('numPr', `<w:ilvl w:val="${level}"/><w:numId w:val="${numbering}"/>`);
const shaded = (fill: string): string => `<w:shd w:val="clear" w:color="auto" w:fill="${fill}"/>`;

const RULE = '<w:pBdr><w:bottom w:val="single" w:sz="6" w:space="1" w:color="CCCCCC"/></w:pBdr>';
const EMPTY_PARAGRAPH = '<w:p/>';

const TABLE_LINES = ['top', 'left', 'bottom', 'right', 'insideH', 'insideV']
  .map((side) => `<w:${side} w:val="single" w:sz="4" w:space="0" w:color="D0D7DE"/>`)
  .join('');
/**
 * Widths of type `pct` count fiftieths of a percent: 5000 is the full width.
 */
const TABLE_PROPERTIES = inside(
  'tblPr',
  `<w:tblW w:w="5000" w:type="pct"/>${inside('tblBorders', TABLE_LINES)}`,
);

function table(header: MarkdownCell[], rows: MarkdownCell[][]): string {
  const row = (cells: MarkdownCell[], isHeader = false): string => {
    const properties = isHeader ? inside('tcPr', shaded('F6F8FA')) : '';
    // A cell must hold a paragraph. An empty one does too, since parsing empty text still gives
    // one run.
    return inside(
      'tr',
      cells.map((cell) => inside('tc', properties + paragraph(cell, '', isHeader))).join(''),
    );
  };
  // Rows may differ in length, so the grid follows the longest, header included.
  const columns = Math.max(header.length, ...rows.map(({ length }) => length));
  const grid = inside('tblGrid', '<w:gridCol/>'.repeat(columns));
  return inside(
    'tbl',
    TABLE_PROPERTIES + grid + row(header, true) + rows.map((cells) => row(cells)).join(''),
  );
}

const isItem = (block?: MarkdownBlock) => block?.type === 'number' || block?.type === 'bullet';

/** The first number of every numbered list, and for each block how many have begun by then. */
function numberedLists(blocks: readonly MarkdownBlock[]): { first: number[]; begun: number[] } {
  // Items numbered 1, 1, 12 and 14 in a row give `first` 1, 12, 14 and `begun` 1, 1, 2, 3.
  const first: number[] = [];
  // The number that the current list will show at its next outermost item.
  let next = 0;
  const begun = blocks.map((block, index) => {
    if (block.type === 'number') {
      // What stands between two items does not end their list, and each may be number 1. Another one is meant, as in a date.
      const isOther = !isItem(blocks[index - 1]) || (block.level === 0 && block.n > 1);
      // A number that is due carries the list on, even after a paragraph or code. Directly after
      // another item, a nested item or a 1 never begins a list, unless it is the first numbered
      // item of all.
      const isNew = first.length === 0 || (isOther && block.n !== next);
      if (isNew) first.push(block.n);
      // This counts what Word will show, not what the text says: after the items 1 and 1, the
      // number due is 3.
      if (block.level === 0) next = isNew ? block.n + 1 : next + 1;
    }
    return first.length;
  });
  return { first, begun };
}

function docxBlock(block: MarkdownBlock, list: number): string {
  switch (block.type) {
    case 'heading':
      // Level 1 is the title, so level 2 becomes `Heading1`, and levels 4 to 6 share `Heading3`.
      return paragraph(
        block.inlines,
        styled(block.level === 1 ? 'Title' : `Heading${Math.min(block.level - 1, 3)}`),
      );
    case 'paragraph':
      return paragraph(block.inlines);
    case 'bullet':
      return paragraph(block.inlines, listed(block.level, 1));
    case 'number':
      // Numbering 1 belongs to the bullets, so list 1 has numbering 2.
      return paragraph(block.inlines, listed(block.level, list + 1));
    case 'code':
      // Each line is a shaded paragraph of its own, empty lines included.
      return linesOfCode(block.text)
        .map((text) => inside('p', inside('pPr', shaded('F3F4F6')) + docxRuns([{ text, code: true }])))
        .join('');
    case 'rule':
      return inside('p', inside('pPr', RULE));
    case 'table':
      // Without a paragraph between them, Word would join two tables that follow each other.
      return table(block.header, block.rows) + EMPTY_PARAGRAPH;
  }
}

export function buildDocxBody(blocks: readonly MarkdownBlock[], title: string): string {
  const { begun } = numberedLists(blocks);
  // Empty text also lacks a title, so the body then consists of the title alone.
  return (
    (lacksTitle(blocks) ? paragraph([{ text: title }], styled('Title')) : '') +
    blocks.map((block, index) => docxBlock(block, begun[index] ?? 0)).join('')
  );
}

export async function buildDocx({ title, markdown }: Omit<AssistantDocument, 'format'>): Promise<Blob> {
  const blocks = parseMarkdownBlocks(markdown);
  const parts = docxParts(buildDocxBody(blocks, title), numberedLists(blocks).first);
  // The zip keeps the order in which `docxParts` lists the parts.
  const packed = zipSync(Object.fromEntries(parts.map(([name, content]) => [name, strToU8(content)])));
  return new Blob([packed as Uint8Array<ArrayBuffer>], { type: DOCX_MIME });
}
