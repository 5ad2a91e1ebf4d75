import { GLYPHS } from '../../core/emoji/emoji-images';
import { MORE_THAN, TYPED_SIGNS, withLineEnds } from '../../core/rich-text';

// Two marks in front of a line are none, as in the "* * * * *" of a timer.
const LINE = /^\s{0,3}(?:#{1,6}\s|[-*]\s(?!\s*[-*+]\s)|\d+\.\s|>\s|```|---\s*$|\|.+\|)/m;
const ANYWHERE = /\*\*[^*\n]+\*\*|`[^`\n]+`|\[[^\]]+\]\([^)]+\)/;

export const looksLikeMarkdown = (text: string): boolean => LINE.test(text) || ANYWHERE.test(text);

const FENCE = /^\s*(?:```|~~~)/;
const FENCES = new RegExp(FENCE, 'm');
const ENTRY = /^\s*(?:[-*]|\d+[.)])\s/;
/** A line that none goes on from: a heading, the row of a table, a rule, a fence. */
const ALONE = /^\s*(?:#{1,6}\s|\||```|~~~|(?:-{3,}|={3,}|\*{3,}|_{3,})\s*$)/;

const indentOf = (line: string): number => line.replaceAll('\t', '    ').search(/\S|$/);

/** Within an entry such a number begins a list only below an empty line. */
const LATER_ENTRY = /^\s*(?!1[.)])\d+[.)]\s/;

/** Whether a line belongs to an entry of a list: an indented one is no code then. */
function isInEntry(lines: readonly string[], at: number): boolean {
  const isBegun = (line: string) => line.trim() !== '' && indentOf(line) < 4;
  return ENTRY.test(lines.slice(0, at + 1).findLast(isBegun) ?? '');
}

/** What stands between a line and the next one, so that they are two in Markdown as well. */
function between(lines: readonly string[], at: number): string {
  const [line = '', next = ''] = lines.slice(at, at + 2);
  if (!line.trim() || !next.trim()) return '\n';
  const [quotes = '', nextQuotes = ''] = [line, next].map((text) => /^(?:\s*>)*/.exec(text)?.[0]);
  // An answer below a quotation is no part of it.
  if (quotes.trim() !== nextQuotes.trim()) return '\n\n';
  const [words, nextWords] = [line.slice(quotes.length), next.slice(nextQuotes.length)];
  const apart = `\n${quotes}\n`;
  if (!words.trim() || !nextWords.trim() || ALONE.test(nextWords)) return '\n';
  const [indent, nextIndent] = [indentOf(words), indentOf(nextWords)];
  if (nextIndent > indent && LATER_ENTRY.test(nextWords)) return apart;
  // Only a first entry can follow words, and "--" would make a heading of them.
  if (ENTRY.test(nextWords) || /^\s*--?\s*$/.test(nextWords))
    return ENTRY.test(words) || ALONE.test(words) ? '\n' : apart;
  if (ALONE.test(words)) return words.trimStart().startsWith('|') ? apart : '\n';
  if (indent > 3 && nextIndent > 3 && !isInEntry(lines, at)) return '\n';
  return nextIndent > indent || (nextIndent === indent && !ENTRY.test(words)) ? '  \n' : apart;
}

/** Code and addresses, or what Markdown would take out of a text: "+ cheap", the strokes of a path, a name in code. */
const PLAIN = /(`+).*?\1|https?:\S+|(^\s*\+(?=\s)|(?:\b[a-z]:|\\)\\\w[^\s*]*|\b__(?=\w+__[.(]))/gi;
/** A star that begins an entry of a list. */
const STARRED = /^[\s>]*\*\s(?!\s*[-*+]\s)/;
const SIGNS = new RegExp(`${STARRED.source}|${TYPED_SIGNS.source}|https?:\\S+`, 'gu');

/** A star that formats nothing where it is typed formats nothing here, as in "2**8" or "=(B2+C2)*3". */
const withSigns = (line: string): string =>
  indentOf(line) > 3 && !ENTRY.test(line)
    ? line
    : line
        .replace(PLAIN, (found, _, signs) => (signs ? found.replace(/[\\_+]/g, '\\$&') : found))
        .replace(SIGNS, (found, _, sign) => (sign === '*' ? '\\*' : found));

/** Markdown makes one line of those that follow each other; anyone who copied them saw them apart. */
function withLines(text: string): string {
  let isCode = false;
  const lines = text.split(/\r?\n/);
  return lines
    .map((line, at) => {
      if (FENCE.test(line)) isCode = !isCode;
      const isText = !isCode && !FENCE.test(line);
      const signs = isText ? withSigns(line) : line;
      if (at === lines.length - 1) return signs;
      return isText ? signs.trimEnd() + between(lines, at) : `${signs}\n`;
    })
    .join('');
}

/** The number of an entry, behind the marks of a quotation and the blanks of a list within another one. */
const NUMBER = /^((?: {0,3}>)* {0,3})(\d+)([.)])(?=\s)/gm;

/** A list counts on from its first number: "12. May" below "7. May" would become the 8th, and an answer "3) No" the second. */
function withNumbers(text: string): string {
  if (FENCES.test(text)) return text;
  const listOf = (before: string, sign: string) => before.replace(/ $/, '') + sign;
  const lists: Record<string, string[]> = {};
  for (const [, before = '', number = '', sign = ''] of text.matchAll(NUMBER)) {
    const list = listOf(before, sign);
    lists[list] = [...(lists[list] ?? []), number];
  }
  const areSteps = (numbers: string[] = []) =>
    numbers.every(
      (number, at) =>
        number === String(Number(number)) &&
        (at === 0 ||
          Number(number) === Number(numbers[at - 1]) + 1 ||
          (number === '1' && numbers[0] === '1')),
    );
  return text.replace(NUMBER, (entry, before: string, number: string, sign: string) =>
    areSteps(lists[listOf(before, sign)]) ? entry : `${before}${number}\\${sign}`,
  );
}

const SIGNS_OF_NUMBERS = new RegExp(`^#(?= (?:\\d+|of) )|(?<!^>.*\\n)^${MORE_THAN}`, 'gm');
/** As a heading "# 7 is broken" would lose its sign, and "> 20 kg" as a quotation. */
const withStarts = (text: string): string =>
  FENCES.test(text) ? text : text.replace(SIGNS_OF_NUMBERS, (found) => found.replace(/^[#>]/gm, '\\$&'));

/** What was written where nothing formats, with the lines and signs that stood there. */
export const fromPlainText = (text: string): string => withLines(withNumbers(withStarts(text)));

/**
 * The Markdown on the clipboard, unless a formatted text from elsewhere is there as well. Code editors format everything. In a
 * line that was begun "3. May" is no entry of a list.
 */
export function pastedMarkdown(clipboard: DataTransfer | null, isInLine = false): string | undefined {
  const text = withLineEnds(clipboard?.getData('text/plain') ?? '');
  const html = clipboard?.getData('text/html') ?? '';
  const isFormatted = html !== '' && !/vscode|monaco/i.test(html);
  const isMarkdown = isInLine && !text.trim().includes('\n') ? ANYWHERE.test(text) : looksLikeMarkdown(text);
  return !isFormatted && isMarkdown ? fromPlainText(text) : undefined;
}

/** Messages and other pages draw their emoji as pictures, of which a description has none. */
export const withEmoji = (html: string): string =>
  html.replace(/<img\b[^>]*\salt="([^"]+)"[^>]*>/gi, (picture, name: string) =>
    name.replace(GLYPHS, '') === '' ? name : picture,
  );
