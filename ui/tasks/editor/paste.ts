const LINE = /^\s{0,3}(?:#{1,6}\s|[-*+]\s|\d+\.\s|>\s|```|---\s*$|\|.+\|)/m;
const ANYWHERE = /\*\*[^*\n]+\*\*|`[^`\n]+`|\[[^\]]+\]\([^)]+\)/;

export const looksLikeMarkdown = (text: string): boolean => LINE.test(text) || ANYWHERE.test(text);

/** The Markdown on the clipboard, unless a formatted text from elsewhere is there as well. Code editors format everything. */
export function pastedMarkdown(clipboard: DataTransfer | null): string | undefined {
  const text = clipboard?.getData('text/plain') ?? '';
  const html = clipboard?.getData('text/html') ?? '';
  const isFormatted = html !== '' && !/vscode|monaco/i.test(html);
  return !isFormatted && looksLikeMarkdown(text) ? text : undefined;
}
