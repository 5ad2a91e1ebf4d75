/** Descriptions are kept as Markdown. Here it is read into the editor and written back. */

import type { Node } from '@tiptap/pm/model';

/** An emoji counts as one. */
export const countCodePoints = (text: string): number => [...text].length;

const escapeHtml = (text: string): string => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

export const descriptionMarkdownToHtml = (markdown: string): string =>
  markdown
    .trim()
    .split(/\n{2,}/)
    .map((paragraph) => `<p>${escapeHtml(paragraph).replaceAll('\n', '<br>')}</p>`)
    .join('');

export const editorToMarkdown = (doc: Node): string =>
  doc.children
    .map((block) => block.textBetween(0, block.content.size, '', '\n').trim())
    .filter(Boolean)
    .join('\n\n');
