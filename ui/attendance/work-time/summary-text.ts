/** The most characters of a daily summary. */
export const SUMMARY_CHARACTER_LIMIT = 5000;

export const escapeHtml = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

/** A star between digits multiplies, as in "60*40*20 cm". */
const ITALIC = /(?<![*\d])\*(?!\s)([^*]+)(?<!\s)\*(?!\d)/g;

export const inlineMarkdownToHtml = (text: string): string =>
  escapeHtml(text)
    .replace(/\*\*(.+?)\*\*/g, '<strong>$1</strong>')
    .replace(ITALIC, '<em>$1</em>');

/** The assistant drafts in a little Markdown: quoted lines, bullets, bold and italics. */
export function markdownToSummaryHtml(markdown: string): string {
  const blocks = markdown.split(/\r?\n/).map((line) => {
    const text = line.replace(/^\s*>\s?/, '');
    const [, item] = /^\s*[-*•]\s+(.*)$/.exec(text) ?? [];
    if (item !== undefined) return `<li>${inlineMarkdownToHtml(item)}</li>`;
    return text.trim() ? `<p>${inlineMarkdownToHtml(text)}</p>` : '<p><br></p>';
  });
  return blocks.join('').replace(/(<li>.*?<\/li>)+/g, '<ul>$&</ul>');
}
