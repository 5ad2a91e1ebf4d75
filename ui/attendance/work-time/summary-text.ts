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

interface Entry {
  indent: number;
  html: string;
}

/** What is indented further belongs to the entry above it. */
function listOf(entries: readonly Entry[]): string {
  let list = '';
  for (let at = 0; at < entries.length; ) {
    const { indent, html } = entries[at] as Entry;
    const next = entries.findIndex((entry, index) => index > at && entry.indent <= indent);
    const end = next < 0 ? entries.length : next;
    list += `<li>${html}${listOf(entries.slice(at + 1, end))}</li>`;
    at = end;
  }
  return list && `<ul>${list}</ul>`;
}

/** The assistant drafts in a little Markdown: quoted lines, bullets, bold and italics. */
export function markdownToSummaryHtml(markdown: string): string {
  let html = '';
  let entries: Entry[] = [];
  for (const line of [...markdown.split(/\r?\n/), undefined]) {
    const text = line?.replace(/^\s*>\s?/, '');
    const [, indent = '', item] = /^(\s*)[-*•]\s+(.*)$/.exec(text ?? '') ?? [];
    if (item !== undefined) {
      entries.push({ indent: indent.length, html: inlineMarkdownToHtml(item) });
      continue;
    }
    html += listOf(entries);
    entries = [];
    if (text !== undefined) html += text.trim() ? `<p>${inlineMarkdownToHtml(text)}</p>` : '<p><br></p>';
  }
  return html;
}
