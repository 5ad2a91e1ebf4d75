/** A piece of text in one form; forms do not nest. */
export interface MarkdownRun {
  text: string;
  bold?: true;
  italic?: true;
  code?: true;
}

/** A cell of a table is a list of runs. */
export type MarkdownCell = MarkdownRun[];

export type MarkdownBlock =
  | { type: 'heading'; level: number; inlines: MarkdownRun[] }
  | { type: 'paragraph'; inlines: MarkdownRun[] }
  | { type: 'bullet'; level: number; inlines: MarkdownRun[] }
  /** `n` is the number that the text gives it. */
  | { type: 'number'; level: number; n: number; inlines: MarkdownRun[] }
  | { type: 'code'; text: string }
  | { type: 'rule' }
  | { type: 'table'; header: MarkdownCell[]; rows: MarkdownCell[][] };

/** Marks inside a name or between figures belong to the text: `file_name_v2`, 60*40*20. */
const INLINE = new RegExp(
  [
    // A sign that is no mark, as descriptions of tasks have them. Two backslashes begin the name of a server.
    /\\([!-/:-@[\]^-`{-~])/,
    /\*\*([^*]+)\*\*/,
    /(?<![\p{L}\p{N}_])__([^_]+)__(?![\p{L}\p{N}_])/u,
    /`+([^`]+)`+/,
    /(?<!\d)\*(?!\s)([^*]+)(?<!\s)\*(?!\d)/,
    /(?<![\p{L}\p{N}_])_(?!\s)([^_]+)(?<!\s)_(?![\p{L}\p{N}_])/u,
    // A picture is written as a link.
    /!?\[([^\]]+)\]\(([^)]+)\)/,
  ]
    .map(({ source }) => source)
    .join('|'),
  'gu',
);

function readMatch([, sign, stars, lines, code, star, line, label, target]: RegExpExecArray): MarkdownRun {
  if (sign) return { text: sign };
  if (stars ?? lines) return { text: (stars ?? lines) as string, bold: true };
  if (code) return { text: code, code: true };
  if (star ?? line) return { text: (star ?? line) as string, italic: true };
  return { text: `${label} (${target})` };
}

export function parseMarkdownInline(text: string): MarkdownRun[] {
  const runs: MarkdownRun[] = [];
  let end = 0;
  for (const match of text.matchAll(INLINE)) {
    if (match.index > end) runs.push({ text: text.slice(end, match.index) });
    runs.push(readMatch(match));
    end = match.index + match[0].length;
  }
  if (end < text.length || !runs.length) runs.push({ text: text.slice(end) });
  return runs;
}

export const plainTextOfRuns = (runs: readonly MarkdownRun[]): string =>
  runs.map(({ text }) => text).join('');

/** Begins a block of code. "```npm ci```" is a line like others. */
const FENCE = /^\s*```[^`]*$/;
const HEADING = /^(#{1,6})\s+(.*\S.*)$/;
const RULE = /^\s*(-{3,}|\*{3,})\s*$/;
const TABLE_ROW = /^\s*\|.*\|\s*$/;
const TABLE_SEPARATOR = /^\|?\s*:?-{2,}/;
const LIST_ITEM = /^(\s*)(?:[-*+]|(\d+)[.)])\s+(.*\S.*)$/;
const LINE_END = /\\$/;
const CELL_LINE_END = /<br ?\/?>/g;
const DEEPEST_LIST = 3;

const parseTableRow = (line: string): MarkdownCell[] =>
  line
    .trim()
    .replace(/^\||\|$/g, '')
    .split(/(?<!\\)\|/)
    .map((cell) => parseMarkdownInline(cell.trim().replace(/\\\|/g, '|').replace(CELL_LINE_END, '\n')));

export function parseMarkdownBlocks(markdown: string): MarkdownBlock[] {
  const lines = markdown.replace(/\r\n/g, '\n').split('\n');
  const blocks: MarkdownBlock[] = [];
  let paragraph: string[] = [];

  const add = (block?: MarkdownBlock) => {
    if (paragraph.length)
      blocks.push({ type: 'paragraph', inlines: parseMarkdownInline(paragraph.join('\n')) });
    paragraph = [];
    if (block) blocks.push(block);
  };
  /** The lines from `first` on for as long as they are meant. */
  const takeWhile = (first: number, isMeant: (line: string) => boolean): string[] => {
    const end = lines.findIndex((line, n) => n >= first && !isMeant(line));
    return lines.slice(first, end < 0 ? lines.length : end);
  };

  for (let n = 0; n < lines.length; n++) {
    const line = lines[n] as string;
    const heading = HEADING.exec(line);
    const item = LIST_ITEM.exec(line);
    if (FENCE.test(line)) {
      const code = takeWhile(n + 1, (next) => !FENCE.test(next));
      add({ type: 'code', text: code.join('\n') });
      n += code.length + 1;
    } else if (heading) {
      const [, marks = '', text = ''] = heading;
      add({ type: 'heading', level: marks.length, inlines: parseMarkdownInline(text.trim()) });
    } else if (RULE.test(line)) {
      add({ type: 'rule' });
    } else if (TABLE_ROW.test(line) && TABLE_SEPARATOR.test(lines[n + 1] ?? '')) {
      const rows = takeWhile(n + 2, (next) => TABLE_ROW.test(next));
      add({ type: 'table', header: parseTableRow(line), rows: rows.map(parseTableRow) });
      n += rows.length + 1;
    } else if (item) {
      const [, indentation = '', number, text = ''] = item;
      const level = Math.min(Math.floor(indentation.replace(/\t/g, '  ').length / 2), DEEPEST_LIST);
      const inlines = parseMarkdownInline(text.trim());
      add(
        number ? { type: 'number', level, n: Number(number), inlines } : { type: 'bullet', level, inlines },
      );
    } else if (line.trim()) {
      paragraph.push(line.replace(LINE_END, '').trim());
    } else {
      add();
    }
  }
  add();
  return blocks;
}

/** What a document needs in front when its text begins with no title of its own. */
export const lacksTitle = ([first]: readonly MarkdownBlock[]): boolean =>
  first?.type !== 'heading' || first.level > 1;

const TAB = 4;

/** The lines of a code block, with their indentation as blanks: neither paper knows tabs. */
export const linesOfCode = (text: string): string[] =>
  text
    .split('\n')
    .map((line) =>
      line
        .split('\t')
        .reduce((before, after) => before.padEnd(before.length + TAB - (before.length % TAB)) + after),
    );
