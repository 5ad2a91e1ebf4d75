const PREVIEW_LENGTH = 140;
/** A word that began before this is left out whole rather than cut. */
const LAST_BREAK = 0.6 * PREVIEW_LENGTH;

/** The beginning of a plain text in one line. */
export function shorten(text: string): string {
  const line = text.replace(/\s+/g, ' ').trim();
  if (line.length <= PREVIEW_LENGTH) return line;
  const start = line.slice(0, PREVIEW_LENGTH);
  const lastBreak = start.lastIndexOf(' ');
  return `${(lastBreak > LAST_BREAK ? start.slice(0, lastBreak) : start).replace(/[\s.,;:!-]+$/, '')}…`;
}

/** These stand within a line, and may begin or end in the middle of a word. */
const INLINE = /<\/?(a|b|code|del|em|i|mark|s|small|span|strong|sub|sup|u)\b[^>]*>/gi;

/** The words of a text in HTML, in lines. */
export function plainLines(html: string): string {
  const text = html
    .replace(/\s+/g, ' ')
    .replace(INLINE, '')
    .replace(/<[^>]*>/g, '\n');
  const { body } = new DOMParser().parseFromString(text, 'text/html');
  return (body.textContent ?? '').trim().replace(/\s*\n\s*/g, '\n');
}

/** The beginning of a text in HTML, such as an announcement's, in one plain line. */
export const previewOf = (html: string): string => shorten(plainLines(html));
