import type { ClipboardEvent } from 'react';
import { parseHtml } from './sanitize';

/** Windows ends a line with two characters, of which each would begin one. Slides and page layouts have ends of their own. */
export const withLineEnds = (copied: string): string =>
  copied.replace(/\r\n?|[\v\f\u0085\u2028\u2029]/g, '\n');

/** A line whose mark is there, as other browsers and programs copy it. */
const MARKED = /^\s*(?:[•*·-]|\d+\.)\s/;

const lettersOf = (text: string): string => text.replace(/[^\p{L}\p{N}]/gu, '');

const BOXES: Record<string, string> = { true: '[x] ', false: '[ ] ' };

/** The box of an entry that can be ticked off, as shared documents copy it. */
export const boxOf = (entry: Element): string => BOXES[entry.getAttribute('aria-checked') ?? ''] ?? '';

/** Browsers copy the entries of a list without its marks: "see 2." would lead nowhere. The HTML beside them has these. */
export function withMarks(lines: string[], html: string): string[] {
  const body = parseHtml(html);
  const entries = body.querySelectorAll('li');
  // Words of one entry are no list.
  if (entries.length < 2 || lettersOf(body.textContent) !== lettersOf(lines.join(''))) return lines;
  for (const entry of entries) {
    const list = entry.parentElement;
    const number =
      list instanceof HTMLOListElement && (entry.value || list.start + [...list.children].indexOf(entry));
    entry.prepend(`\0${number === false ? '-' : `${number}.`} ${boxOf(entry)}\0`);
  }
  /** By how many letters stand before them. */
  const marks = new Map<number, string>();
  let letters = 0;
  for (const [n, part] of body.textContent.split('\0').entries())
    if (n % 2 === 1) marks.set(letters, part);
    else letters += lettersOf(part).length;
  letters = 0;
  return lines.map((line) => {
    const own = lettersOf(line);
    const mark = own && marks.get(letters);
    letters += own.length;
    return mark && !MARKED.test(line) ? mark + line.trimStart() : line;
  });
}

/** The same for a field of plain text, as the agenda of a meeting. */
export function pasteWithMarks(event: ClipboardEvent): void {
  const text = event.clipboardData.getData('text/plain');
  const lines = withLineEnds(text).split('\n');
  const marked = withMarks(lines, event.clipboardData.getData('text/html')).join('\n');
  if (marked === text.replaceAll('\r\n', '\n')) return;
  event.preventDefault();
  // What is inserted so can be undone.
  document.execCommand('insertText', false, marked);
}
