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

/** The beginning of a text in HTML, such as an announcement's, in one plain line. */
export function previewOf(html: string): string {
  const text = html.replace(INLINE, '').replace(/<[^>]*>/g, ' ');
  const { body } = new DOMParser().parseFromString(text, 'text/html');
  return shorten(body.textContent ?? '');
}
