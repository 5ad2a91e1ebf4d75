/** Lines of ChatMarkdown, written so that their readers see what their writer saw. */

import type { MarkedToken } from 'marked';
import { codeSpan, type Run, writeRuns } from '../../../core/rich-text';
import { writtenAddress } from '../../../core/text/markdown';
import { asText, GAP, shown } from '../../../core/text/plain-signs';
import { numbersAsText } from '../composer/send-text';
import { AS_GIVEN, looksLikeMarkdown, parseSpans } from '../text/markdown';

export interface Line {
  /** A plain one is from a field that formats nothing: no sign in it is meant as a mark. */
  kind: 'text' | 'plain' | 'heading' | 'item' | 'quote';
  /** What stands in front of the text. */
  mark: string;
  runs: readonly Run[];
}

/** The mark of a link holds its address. */
export const linkMark = (href: string): string => `](${writtenAddress(href)})`;

const SIGNS: Record<string, string> = { strong: '**', em: '*', del: '~~', codespan: '`' };

/** A text as its readers see it. An address that is written out is a text like any other. */
function runsRead(tokens: readonly MarkedToken[], marks: readonly string[] = []): Run[] {
  return tokens.flatMap((token): Run[] => {
    const isLink = token.type === 'link' && token.raw.startsWith('[');
    // Its address would be gone, and the "!" in front of a link.
    if (token.type === 'image') return [];
    const mark = isLink ? linkMark(shown(token.href)) : SIGNS[token.type];
    if (!mark) return [{ text: shown(token.raw), marks }];
    const within = marks.includes(mark) ? marks : [...marks, mark];
    if (token.type === 'codespan') return [{ text: shown(token.text), marks: within }];
    return runsRead((token as { tokens: MarkedToken[] }).tokens, within);
  });
}

/** The marks of each character. */
const spread = (runs: readonly Run[]): string =>
  runs.flatMap(({ text, marks }) => [...text].map((sign) => sign + marks.toSorted().join(''))).join('\0');

const isReadAs = (text: string, runs: readonly Run[]): boolean =>
  (looksLikeMarkdown(text) || runs.every(({ marks }) => marks.length === 0)) &&
  spread(runsRead(parseSpans(text))) === spread(runs);

/** Signs that format, and as a group what is better left as it is: those within a word or an address. */
const SIGNS_IN_TEXT =
  /((?:https?:\/\/|www\.)\S+|(?<=[\p{L}\p{N}])_(?=[\p{L}\p{N}]))|[*_~`]|\[(?=[^\]\n]+\]\()/gu;
const ALL_SIGNS = /()(?:[*_~`]|\[(?=[^\]\n]+\]\())/g;

const withSignsAsText = (runs: readonly Run[], signs: RegExp): Run[] =>
  runs.map(({ text, marks }) => ({
    text: marks.includes('`') ? text : text.replace(signs, (sign, kept) => kept || asText(sign)),
    marks,
  }));

function enclose(mark: string, inner: string, gap = ''): string {
  if (mark === '`') return codeSpan(inner);
  return mark.startsWith(']') ? `${gap}[${inner}${mark}` : gap + mark + inner + mark + gap;
}

type Way = (runs: readonly Run[]) => string;

/** The ways to write a text, the plainest first. */
const WAYS: readonly [Way, ...Way[]] = [
  (runs) => writeRuns(runs, enclose),
  (runs) => writeRuns(withSignsAsText(runs, SIGNS_IN_TEXT), enclose),
  (runs) => writeRuns(withSignsAsText(runs, ALL_SIGNS), enclose),
  (runs) =>
    writeRuns(withSignsAsText(runs, ALL_SIGNS), (mark, inner) => enclose(mark, inner, GAP)).replaceAll(
      GAP + GAP,
      GAP,
    ),
];

const isFormatted = (runs: readonly Run[]): boolean =>
  runs.some(({ text, marks }) => marks.length > 0 || /[*_~`]|\]\(/.test(text));

/**
 * What would begin another block, in the second group. The field makes a list or a quote of its mark as that is typed: where
 * the mark still stands in front of a line, somebody took the list back, as for "- 5 °C".
 */
const WITHIN_BLOCK =
  /^(\s*|\d+)(>|`(?=``)|~(?=~~)|[#*+-](?=(?:[#>]*|-)(?:\s|$))|(?<=\d)\.(?=\s|$)|([*_-])(?=(?: *\3){2,}\s*$))/;
const STARTS = {
  text: /^(\s*(?:\d+(?=\.\s))?)(#(?=#{0,5}(?:\s|$))|>|`(?=``)|~(?=~~)|(?<=\d)\.|[*+-](?=\s|$)|([*_])(?=(?: *\3){2,}\s*$))/,
  plain: /^(\s*\d*)([#*+-](?=#*(?:\s|$))|>|`(?=``)|~(?=~~)|(?<=\d)\.(?=\s|$)|([*_-])(?=(?: *\3){2,}\s*$))/,
  quote: WITHIN_BLOCK,
  item: WITHIN_BLOCK,
  // Signs that end a heading are taken for a mark as well.
  heading: /^(|.*\s)(#)(?=#*\s*$)/,
};

const startAsText = (text: string, kind: Line['kind']): string =>
  text.replace(STARTS[kind], (_, before, sign) => before + asText(sign));

/** Whether formatting that begins in one of two lines could end in the other. */
const goOn = (line: Line, next: Line | undefined): boolean =>
  next !== undefined && line.kind === next.kind && /^(text|plain|quote)$/.test(line.kind);

const LINE_END: Run = { text: '\n', marks: [] };

const joined = (lines: readonly Line[]): Run[] =>
  lines.flatMap(({ runs }, at) => (at ? [LINE_END, ...runs] : runs));

/** Writes lines in the plainest way in which they are read as they were meant. */
function writeTogether(lines: readonly Line[]): string[] {
  const write = (way: Way) => lines.map(({ runs, kind }) => startAsText(way(runs), kind));
  const runs = joined(lines);
  const way = isFormatted(runs) && WAYS.find((one) => isReadAs(write(one).join('\n'), runs));
  return write(way || WAYS[0]);
}

/** How each text was written by itself. Of many lines a key changes one. */
const known = new WeakMap<readonly Run[], string>();

function writeAlone(line: Line): string {
  const text = known.get(line.runs) ?? writeTogether([line]).join('');
  known.set(line.runs, text);
  return text;
}

/** Whether a sign is left that could format something together with one of another line. */
const hasLooseSign = ({ runs }: Line): boolean =>
  runs.some(({ text, marks }) => !marks.includes('`') && /[*_~`]\S|\S[*_~`]/.test(text));

function writeStretch(lines: readonly Line[]): string[] {
  const alone = lines.map(writeAlone);
  if (lines.length === 1 || !lines.some(hasLooseSign)) return alone;
  return isReadAs(alone.join('\n'), joined(lines)) ? alone : writeTogether(lines);
}

/** Below a list an indented line would belong to its last entry. */
const withoutList = (text: string): string => text.replace(/^(?= {2,}\S|\s*\t\s*\S)/, GAP);

export function writeLines(lines: readonly Line[]): string[] {
  const written: string[] = [];
  let isBelowList = false;
  /** The entries of a list that all have a 1. */
  let ones = 0;
  for (let start = 0, end = 0; start < lines.length; start = end) {
    for (end = start + 1; goOn(lines[end - 1] as Line, lines[end]); ) end += 1;
    const together = lines.slice(start, end);
    for (const [at, text] of writeStretch(together).entries()) {
      const { mark, kind } = together[at] as Line;
      if (mark || text.trim()) ones = mark === '1. ' ? ones + 1 : /^\d/.test(mark) ? Number.NaN : 0;
      written.push(
        (ones === 2 && mark ? AS_GIVEN : mark) + (isBelowList && kind === 'text' ? withoutList(text) : text),
      );
      isBelowList = kind === 'item' || (isBelowList && !text.trim());
    }
  }
  return written;
}

const withoutMarks = (text: string): Line => ({ kind: 'plain', mark: '', runs: [{ text, marks: [] }] });

/** A text from a field that formats nothing, and knows nobody by a number. */
export const writePlainText = (text: string): string =>
  numbersAsText(writeLines(text.split('\n').map(withoutMarks)).join('\n'), () => false);
