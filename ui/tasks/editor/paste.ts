import { GLYPHS } from '../../core/emoji/emoji-images';

// Two marks in front of a line are none, as in the "* * * * *" of a timer.
const LINE = /^\s{0,3}(?:#{1,6}\s|[-*+]\s(?!\s*[-*+]\s)|\d+\.\s|>\s|```|---\s*$|\|.+\|)/m;
const ANYWHERE = /\*\*[^*\n]+\*\*|`[^`\n]+`|\[[^\]]+\]\([^)]+\)/;

export const looksLikeMarkdown = (text: string): boolean => LINE.test(text) || ANYWHERE.test(text);

const FENCE = /^\s*(?:```|~~~)/;
/** A line of words. Any other belongs to a block that has its own lines. */
const WORDS = /^ {0,3}(?![-*+>#|]|\d+[.)]\s|```|~~~)\S/;

/** Markdown makes one line of those that follow each other; anyone who copied them saw them apart. */
function withLines(text: string): string {
  let isCode = false;
  const lines = text.split(/\r?\n/);
  return lines
    .map((line, at) => {
      if (FENCE.test(line)) isCode = !isCode;
      const goesOn = !isCode && WORDS.test(line) && WORDS.test(lines[at + 1] ?? '');
      return goesOn ? `${line.trimEnd()}  ` : line;
    })
    .join('\n');
}

/**
 * The Markdown on the clipboard, unless a formatted text from elsewhere is there as well. Code editors format everything. In a
 * line that was begun "3. May" is no entry of a list.
 */
export function pastedMarkdown(clipboard: DataTransfer | null, isInLine = false): string | undefined {
  const text = clipboard?.getData('text/plain') ?? '';
  const html = clipboard?.getData('text/html') ?? '';
  const isFormatted = html !== '' && !/vscode|monaco/i.test(html);
  const isMarkdown = isInLine && !text.trim().includes('\n') ? ANYWHERE.test(text) : looksLikeMarkdown(text);
  return !isFormatted && isMarkdown ? withLines(text) : undefined;
}

/** Messages and other pages draw their emoji as pictures, of which a description has none. */
export const withEmoji = (html: string): string =>
  html.replace(/<img\b[^>]*\salt="([^"]+)"[^>]*>/gi, (picture, name: string) =>
    name.replace(GLYPHS, '') === '' ? name : picture,
  );
