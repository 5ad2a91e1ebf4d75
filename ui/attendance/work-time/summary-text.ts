/** The most characters of a daily summary. */
export const SUMMARY_CHARACTER_LIMIT = 5000;

export const escapeHtml = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

export const inlineMarkdownToHtml = (text: string): string =>
  escapeHtml(text)
    .replace(/\*\*(.+?)\*\*/g, '<strong>$1</strong>')
    .replace(/(^|[^*])\*([^*]+?)\*/g, '$1<em>$2</em>');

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
