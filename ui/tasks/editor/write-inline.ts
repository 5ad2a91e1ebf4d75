/** Descriptions are kept as Markdown. Here the text of one block is written. */

import type { Node } from '@tiptap/pm/model';
import type { Tokens } from 'marked';
import { codeSpan, type Run, writeRuns } from '../../core/rich-text';
import { LINE_IN_CELL } from '../../core/text/markdown';
import { type Place, runsOf } from './inline-runs';
import { isLinkMark, linkOf, parseMarkdown, type ReadRun, readRuns } from './read-markdown';

/** How much of a text is escaped: nothing, what may have a meaning but for addresses, or all of it. */
type Care = 0 | 1 | 2;

/** The ways to write a text, the plainest first. Between other stars only lines can mark italics. */
const WAYS: [care: Care, italic: '*' | '_'][] = [
  [0, '*'],
  [0, '_'],
  [1, '*'],
  [1, '_'],
  [2, '*'],
  [2, '_'],
];

const ADDRESS = /(?:https?:\/\/|ftp:\/\/|www\.)[^\s<]*|[\w.+-]+@[\w.-]+/.source;
const SIGN = /[\\`*[\]~<]|_|&(?=#?\w+;)/.source;
const MEANINGFUL = [
  undefined,
  new RegExp(`${ADDRESS}|${SIGN}`, 'gi'),
  new RegExp(`${SIGN}|:(?=//)|@|(?<=www)\\.`, 'gi'),
];

const asNumber = (sign: string): string => `&#${sign.codePointAt(0)};`;

function escaped(text: string, care: Care): string {
  const signs = MEANINGFUL[care];
  if (!signs) return text;
  return text.replace(signs, (match, at: number) => {
    if (match.length > 1) return match;
    if (match === '_' && /[^\W_]_[^\W_]/.test(text.slice(at - 1, at + 2))) return match;
    return /[:@.]/.test(match) ? asNumber(match) : `\\${match}`;
  });
}

/** What begins a block stays text at the start of a line, and so do number signs at the end of a heading. */
function escapedEdges(text: string, place: Place): string {
  if (place === 'cell') return text;
  if (place === 'heading') return text.replace(/#+$/, (signs) => '\\#'.repeat(signs.length));
  return text.replace(/^[-+>#=|:]/gm, '\\$&').replace(/^(\d{1,9})([.)])/gm, '$1\\$2');
}

/** They stand inside of the signs of a mark until the whole text is written; no text holds them. */
const OPEN = '\uFDD0';
const CLOSE = '\uFDD1';
const SIGN_OF_MARK = '(?:\\*\\*?|~~|_)';
const LETTER = `[^\\s\\p{P}\\p{S}${OPEN}${CLOSE}]`;
const PUNCTUATION = '(?![*~_])[\\p{P}\\p{S}]';
/** Letters beside a mark that begins or ends with punctuation, or beside a line: they would take its meaning from it. */
const DISTURBING = new RegExp(
  [
    `${LETTER}(?=(?:${SIGN_OF_MARK}${OPEN})+${PUNCTUATION}|_${OPEN})`,
    `(?<=(?:\\\\[*~_]|${PUNCTUATION})(?:${CLOSE}${SIGN_OF_MARK})+|${CLOSE}_)${LETTER}`,
  ].join('|'),
  'gu',
);

function enclosed(mark: string, inner: string, italic: string): string {
  const sign = mark === '*' ? italic : mark;
  if (!isLinkMark(mark)) return sign + OPEN + inner + CLOSE + sign;
  const [href, title] = linkOf(mark);
  return `[${inner}](${href}${title ? ` "${title.replace(/["\\]/g, '\\$&')}"` : ''})`;
}

/** An address that is read as this very link needs no more than itself. */
function isAddress({ text, marks }: Run): boolean {
  const link = marks.find(isLinkMark);
  if (!link || marks.includes('`') || !/[:@.]/.test(text)) return false;
  const [run, ...others] = read(text, 'paragraph') ?? [];
  return others.length === 0 && run?.isAddress === true && run.marks[0] === link;
}

function leafOf(run: Run, care: Care): Run {
  const { text, marks } = run;
  if (marks.includes('`')) {
    const others = marks.filter((mark) => mark !== '`');
    // Right within its link even code with backticks is read as such.
    if (text.includes('`')) others.sort((one, other) => Number(isLinkMark(one)) - Number(isLinkMark(other)));
    return { text: codeSpan(text), marks: others };
  }
  if (care < 2 && isAddress(run)) return { text, marks: marks.filter((mark) => !isLinkMark(mark)) };
  // The second of two breaks needs a sign of its own, or its line would be an empty one.
  const breaks = (signs: string) => `  \n${'\\\n'.repeat(signs.length - 1)}`;
  return { text: escaped(text, care).replace(/\n+/g, breaks), marks };
}

function written(runs: readonly Run[], place: Place, [care, italic]: (typeof WAYS)[number]): string {
  const leaves = runs.map((run) => leafOf(run, care));
  const text = writeRuns(leaves, (mark, inner) => enclosed(mark, inner, italic))
    .replace(DISTURBING, asNumber)
    .replaceAll(OPEN, '')
    .replaceAll(CLOSE, '');
  const lines = care ? escapedEdges(text, place) : text;
  return place === 'cell' ? lines.replaceAll('|', '\\|').replace(/(?: {2}|\\)\n/g, LINE_IN_CELL) : lines;
}

/** What a written text is read as, unless it is no text at all. */
function read(text: string, place: Place): ReadRun[] | undefined {
  if (place === 'cell') {
    const [table] = parseMarkdown(`| ${text} |\n| --- |`) as Tokens.Table[];
    return table?.type === 'table' && table.header.length === 1
      ? readRuns(table.header[0]?.tokens)
      : undefined;
  }
  const source = place === 'heading' ? `# ${text}` : text;
  const [block, ...others] = parseMarkdown(source) as Tokens.Paragraph[];
  if (block?.type !== place || others.length > 0) return undefined;
  // Within a list any line may begin a block.
  const lines = text.split('\n');
  if (lines.length > 1 && lines.some((line) => parseMarkdown(line)[0]?.type !== 'paragraph'))
    return undefined;
  return readRuns(block.tokens);
}

/** The marks of each character. */
const spread = (runs: readonly ReadRun[]): [sign: string, marks: string, isAddress?: boolean][] =>
  runs.flatMap(({ text, marks, isAddress }) =>
    text.split('').map((sign) => [sign, marks.toSorted().join(), isAddress] as [string, string, boolean?]),
  );

/** Whether a text is read as it was meant. An address that nobody made a link may become one. */
function isReadAs(text: string, place: Place, runs: readonly Run[]): boolean {
  const isRead = spread(read(text, place) ?? []);
  const isMeant = spread(runs);
  return (
    isRead.length === isMeant.length &&
    isMeant.every(([sign, marks], at) => {
      const [readSign, readMarks, isAddress] = isRead[at] ?? [];
      return sign === readSign && (marks === readMarks || (isAddress && !marks.includes('(')));
    })
  );
}

/** The same text with fewer and fewer marks. */
const WITHOUT: readonly string[][] = [[], ['~~'], ['~~', '*'], ['~~', '*', '**']];

/** A text with as few escapes as it can be read back with. Should marks stand in the way of its words, the words stay. */
function writeText(runs: readonly Run[], place: Place): string {
  const words = runs.map(({ text }) => ({ text, marks: [] }));
  const lesser = WITHOUT.map((dropped) =>
    runs.map(({ text, marks }) => ({ text, marks: marks.filter((mark) => !dropped.includes(mark)) })),
  );
  for (const kept of [...lesser, words]) {
    const tried = new Set<string>();
    for (const way of WAYS) {
      const text = written(kept, place, way);
      if (!tried.has(text) && isReadAs(text, place, kept)) return text;
      tried.add(text);
    }
  }
  return written(words, place, [2, '*']);
}

/** What was written before. Of a document only the block that changes is written anew. */
const known: Record<Place, WeakMap<Node, string>> = {
  paragraph: new WeakMap(),
  heading: new WeakMap(),
  cell: new WeakMap(),
};

export function inlineToMarkdown(block: Node, place: Place = 'paragraph'): string {
  const text = known[place].get(block) ?? writeText(runsOf(block, place), place);
  known[place].set(block, text);
  return text;
}
