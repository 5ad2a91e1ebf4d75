const PREVIEW_LENGTH = 140;
/** A word that began before this is left out whole rather than cut. */
const LAST_BREAK = 0.6 * PREVIEW_LENGTH;

/** The beginning of a text in HTML, such as an announcement's, in one plain line. */
export function previewOf(html: string): string {
  const { body } = new DOMParser().parseFromString(html.replace(/<[^>]*>/g, ' '), 'text/html');
  const text = (body.textContent ?? '').replace(/\s+/g, ' ').trim();
  if (text.length <= PREVIEW_LENGTH) return text;
  const start = text.slice(0, PREVIEW_LENGTH);
  const lastBreak = start.lastIndexOf(' ');
  return `${(lastBreak > LAST_BREAK ? start.slice(0, lastBreak) : start).replace(/[\s.,;:!-]+$/, '')}…`;
}
