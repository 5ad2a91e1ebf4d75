/** Formatted text from elsewhere, as ChatMarkdown for the plain input. */

import { asSeen, BLOCKS, beginWith, parseHtml, splitEdges } from '../../../core/rich-text';
import { LINE_IN_CELL } from '../../../core/text/markdown';
import { COPIED_MARKDOWN } from '../text/markdown';

const FORMATTING = new RegExp(
  [
    '<(?:strong|b|em|i|s|strike|del|code|pre|a|h[1-6]|ul|ol|li|blockquote)(?=[\\s/>])',
    'font-weight:\\s*(?:bold|bolder|[6-9]\\d\\d)\\b',
    'font-style:\\s*(?:italic|oblique)\\b',
    'text-decoration[\\w-]*:[^;"\']*line-through',
  ].join('|'),
  'i',
);

/** Whether the clipboard's HTML is worth more than its plain text. */
export const hasFormattedHtml = (html = ''): boolean =>
  !html.includes(COPIED_MARKDOWN) && FORMATTING.test(html);

interface StyleMarks {
  bold: boolean;
  italic: boolean;
  strike: boolean;
}

function inlineStyleMarks(element: Element): StyleMarks {
  const style = (element.getAttribute('style') ?? '').toLowerCase();
  const styled = (property: string) => new RegExp(`${property}\\s*:([^;]*)`).exec(style)?.[1]?.trim() ?? '';
  const weight = styled('font-weight');
  return {
    bold: /^bold(er)?$/.test(weight) || (/^\d+$/.test(weight) && Number(weight) >= 600),
    italic: /^(italic|oblique)$/.test(styled('font-style')),
    strike: styled('text-decoration[\\w-]*').includes('line-through'),
  };
}

/** Blanks at the ends of the text stay outside of its marks. */
function wrapStyleMarks(text: string, { bold, italic, strike }: StyleMarks): string {
  const [before, words, after] = splitEdges(text);
  if (!words) return text;
  const delimiters = [strike && '~~', italic && '*', bold && '**'].filter((delimiter) => delimiter !== false);
  return before + delimiters.reduce((inner, delimiter) => delimiter + inner + delimiter, words) + after;
}

const within = (delimiter: string, text: string): string => text && delimiter + text + delimiter;

function listOf(list: Element, markOf: (number: number) => string): string {
  const items = [...list.children].filter(({ tagName }) => tagName === 'LI');
  const texts = items.map((item) => contentOf(item).trim().replaceAll('\n', ' ')).filter(Boolean);
  return `\n${texts.map((text, index) => `${markOf(index + 1)}${text}\n`).join('')}`;
}

function linkOf(link: Element): string {
  const text = contentOf(link).trim();
  const target = link.getAttribute('href');
  return text && target && target !== text ? `[${text}](${target})` : text;
}

function elementOf(element: Element, isCode: boolean): string {
  const inner = contentOf(element, isCode);
  const text = inner.trim();
  const tag = element.tagName.toLowerCase();
  switch (tag) {
    case 'br':
      return isCode ? '\n' : '  \n';
    case 'strong':
    case 'b':
      return within('**', text);
    case 'em':
    case 'i':
      return within('*', text);
    case 's':
    case 'strike':
    case 'del':
      return within('~~', text);
    case 'code':
      return isCode ? inner : within('`', element.textContent.replaceAll('`', ''));
    case 'pre': {
      const code = contentOf(element, true).replace(/\n+$/, '');
      return code && `\n\`\`\`\n${code}\n\`\`\`\n`;
    }
    case 'a':
      return linkOf(element);
    case 'h1':
    case 'h2':
    case 'h3':
    case 'h4':
    case 'h5':
    case 'h6':
      return text && `\n${'#'.repeat(Number(tag[1]))} ${text}\n`;
    case 'blockquote':
      return text && `\n${text.replace(/^/gm, '> ')}\n`;
    case 'ul':
      return listOf(element, () => '- ');
    case 'ol':
      return listOf(element, (number) => `${number}. `);
    case 'p':
    case 'div':
      return text && `\n${wrapStyleMarks(inner, inlineStyleMarks(element))}\n`;
    default:
      return wrapStyleMarks(inner, inlineStyleMarks(element));
  }
}

/** Signs stay as they are: anyone who reads a message sees every backslash in it. */
const textOf = (text: string, isCode: boolean): string => (isCode ? text : text.replace(/[\t\r\n ]+/g, ' '));

function contentOf(parent: Element, isCode = false): string {
  const parts = [...parent.childNodes].map((child) => {
    if (child.nodeType === Node.TEXT_NODE) return textOf(child.textContent ?? '', isCode);
    return child.nodeType === Node.ELEMENT_NODE ? elementOf(child as Element, isCode) : '';
  });
  return parts.join('');
}

type Cells = (HTMLTableCellElement | undefined)[];

/** The cells by row and column. A message has no merged ones: each stands in its first place, and the others keep theirs. */
function cellsOf(table: HTMLTableElement): Cells[] {
  const rows: Cells[] = [...table.rows].map(() => []);
  for (const [y, { cells }] of [...table.rows].entries()) {
    for (const cell of cells) {
      const row = rows[y] as Cells;
      let x = 0;
      while (x in row) x += 1;
      for (const below of rows.slice(y, cell.rowSpan ? y + cell.rowSpan : undefined))
        for (let right = 0; right < cell.colSpan; right++) below[x + right] = undefined;
      row[x] = cell;
    }
  }
  const width = Math.max(0, ...rows.map((row) => row.length));
  const columns = Array.from({ length: width }, (_, x) => x).filter((x) => rows.some((row) => row[x]));
  return rows.map((row) => columns.map((x) => row[x]));
}

/** Any other blank may stand in the middle of a line. */
const LINE_END = '\u2028';

/** Puts blocks in the place of a table: its only column, or lines with "|" between them, which a message shows as a table. */
function withoutTable(table: HTMLTableElement): void {
  // In the document of the paste nothing runs or loads.
  const { ownerDocument } = table;
  const rows = cellsOf(table);
  const width = rows[0]?.length ?? 0;
  const blockOf = (...content: (Node | string)[]): Element => {
    const block = ownerDocument.createElement('div');
    block.append(...content);
    return block;
  };
  if (width < 2) {
    table.replaceWith(...rows.flat().flatMap((cell) => (cell ? [blockOf(...cell.childNodes)] : [])));
    return;
  }
  for (const list of table.querySelectorAll('ol'))
    for (const [at, entry] of [...list.children].entries()) beginWith(`${list.start + at}. `, entry);
  for (const line of table.querySelectorAll(`br, li, ${BLOCKS}`)) {
    line.before(LINE_END);
    line.after(LINE_END);
  }
  const textOf = (cell: Cells[number]) => {
    const lines = (cell?.textContent ?? '').split(LINE_END).map((line) => line.replace(/\s+/g, ' ').trim());
    return lines
      .filter(Boolean)
      .join(rows.length > 1 ? LINE_IN_CELL : ' ')
      .replaceAll('|', '\\|');
  };
  const texts = rows.map((cells) => cells.map(textOf));
  // A single row stands in a sentence, whose next words would leave no table.
  if (texts.length > 1) texts.splice(1, 0, Array(width).fill('---'));
  const lines = texts.map((cells) => `| ${cells.join(' | ')} |`);
  table.replaceWith(
    blockOf(...lines.flatMap((line, n) => (n ? [ownerDocument.createElement('br'), line] : [line]))),
  );
}

/** The body of pasted HTML, in which nothing stands in tables. */
function readPasted(html: string): HTMLElement {
  const body = parseHtml(asSeen(html));
  for (const table of body.querySelectorAll('table')) withoutTable(table);
  return body;
}

const LIST_IN_LIST = ':is(ol, ul) :is(ol, ul)';

function behind(node: Element): Node[] {
  const siblings: Node[] = [...(node.parentElement?.childNodes ?? [])];
  return siblings.slice(siblings.indexOf(node) + 1);
}

/** Lists within lists follow each other, and the outer one goes on behind them with its next number. */
function unfoldLists(body: HTMLElement): void {
  const inner = body.querySelector(LIST_IN_LIST);
  const outer = inner?.parentElement?.closest('ol, ul');
  const entry = [...(outer?.children ?? [])].find((child) => child.contains(inner));
  if (!inner || !outer || !entry) return;
  const rest = outer.cloneNode() as Element;
  rest.append(...behind(entry));
  const words = body.ownerDocument.createElement('div');
  words.append(...behind(inner));
  outer.after(inner, words);
  const next = Number(outer.getAttribute('start') ?? 1) + outer.querySelectorAll('li').length;
  rest.setAttribute('start', `${next}`);
  if (rest.childElementCount > 0) words.after(rest);
  unfoldLists(body);
}

/** Pasted HTML for an editor that knows neither tables nor lists within lists: texts would run together, numbers be lost. */
export function asFlatHtml(html: string): string {
  const hasTable = /<table/i.test(html);
  if (!hasTable && !/<li/i.test(html)) return html;
  const body = readPasted(html);
  if (!hasTable && !body.querySelector(LIST_IN_LIST)) return html;
  // Readers would see the numbers of both lists as those of one.
  for (const list of body.querySelectorAll('ol ol')) {
    const bullets = body.ownerDocument.createElement('ul');
    bullets.append(...list.childNodes);
    list.replaceWith(bullets);
  }
  unfoldLists(body);
  return body.innerHTML;
}

export function htmlToMarkdown(html: string): string {
  if (!html.trim()) return '';
  return contentOf(readPasted(html))
    .replace(/[ \t]+\n/g, (end) => (end.endsWith('  \n') ? end : '\n'))
    .replace(/\n{3,}/g, '\n\n')
    .replace(/^\n+|\n+$/g, '');
}
