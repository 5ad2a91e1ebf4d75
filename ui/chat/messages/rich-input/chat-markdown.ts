/**
 * ChatMarkdown, the one form in which chat texts travel: a line for each entry, with a small part of Markdown. Here it is
 * written from the rich editor and read back into it.
 */

import type { Node } from '@tiptap/pm/model';
import { type Run, splitEdges, writeRuns } from '../../../core/rich-text';
import { emojiGlyphsToEditorHtml, escapeHtml } from './emoji-html';

/** What stands on both sides of a marked text, from the outside in. */
const DELIMITERS: Record<string, string> = { bold: '**', italic: '*', strike: '~~', code: '`' };

const plain = (text: string): Run => ({ text, marks: [] });

/** A text with its marks; blanks at its ends stand outside of them. */
function runsOfText({ text = '', marks }: Node): Run[] {
  const [before, words, after] = splitEdges(text);
  if (!words) return [plain(text)];
  const isMarked = (name: string) => marks.some(({ type }) => type.name === name);
  const names = Object.keys(DELIMITERS).filter(isMarked);
  const runs = [
    plain(before),
    { text: words, marks: names.map((name) => DELIMITERS[name] as string) },
    plain(after),
  ].filter((run) => run.text);
  const link = marks.find(({ type }) => type.name === 'link');
  return link ? [plain(`[${writeRuns(runs)}](${link.attrs.href})`)] : runs;
}

/** How a mention is written, given its attributes. */
export type MentionText = (mention: { id: string; label: string | null }) => string;

const byName: MentionText = ({ id, label }) => `@${label ?? id}`;

function runsOf(node: Node, mentionText: MentionText): Run[] {
  switch (node.type.name) {
    case 'text':
      return runsOfText(node);
    case 'hardBreak':
      return [plain('\n')];
    case 'mention':
      return [plain(mentionText(node.attrs as Parameters<MentionText>[0]))];
    case 'emoji':
      return [plain(node.attrs.glyph)];
    default:
      return [];
  }
}

/** Writes what stands in one block. */
type Writer = (block: Node) => string;

function itemsOf(list: Node, write: Writer, markOf: (number: number) => string): string[] {
  const texts = list.children.map((item) =>
    item.children
      .map((block) => write(block).trim())
      .filter(Boolean)
      .join(' '),
  );
  return texts.filter(Boolean).map((text, index) => markOf(index + 1) + text);
}

function entriesOf(block: Node, write: Writer): string[] {
  switch (block.type.name) {
    case 'bulletList':
      return itemsOf(block, write, () => '- ');
    case 'orderedList':
      return itemsOf(block, write, (number) => `${number}. `);
    case 'blockquote':
      return block.children.flatMap((inner) => write(inner).split('\n')).map((line) => `> ${line}`);
    case 'codeBlock':
      return ['```', block.textContent, '```'];
    case 'heading':
      return [`${'#'.repeat(block.attrs.level ?? 1)} ${write(block)}`];
    default:
      return [write(block)];
  }
}

/** What an editor holds, as ChatMarkdown. */
export function chatEditorToMarkdown({ state }: { state: { doc: Node } }, mentionText = byName): string {
  const write: Writer = ({ children }) => writeRuns(children.flatMap((node) => runsOf(node, mentionText)));
  return state.doc.children.flatMap((block) => entriesOf(block, write)).join('\n');
}

/** Signs that stand for nothing but themselves, in text as in attributes. "&" is written so already. */
const literal = (text: string): string =>
  text.replace(/[^\p{L}\p{N}\s&#;]/gu, (sign) => `&#${sign.codePointAt(0)};`);

/**
 * The formatting of one line, as the editor reads it. Code and addresses hold no further marks, and a sign beside a blank is
 * none, as in "2 * 3 * 4", nor is a star between digits.
 */
export const chatInlineToEditorHtml = (line: string): string =>
  emojiGlyphsToEditorHtml(
    escapeHtml(line)
      .replace(/`([^`\n]+)`/g, (_, code) => `<code>${literal(code)}</code>`)
      .replace(/\[([^\]]+)\]\(([^)]+)\)/g, (_, text, target) => `<a href="${literal(target)}">${text}</a>`)
      .replace(/\*\*(?=\S)(.+?)(?<=\S)\*\*/g, '<strong>$1</strong>')
      .replace(/~~(?=\S)(.+?)(?<=\S)~~/g, '<s>$1</s>')
      .replace(/(?<!\*|\d(?=\*\d))\*(?=\S)([^*\n]+)(?<=\S)\*(?!\*)/g, '<em>$1</em>'),
  );

const paragraph = (html: string): string => `<p>${html}</p>`;

const itemsToHtml = (tag: string) => (items: string[]) =>
  `<${tag}>${items.map((item) => `<li>${paragraph(item)}</li>`).join('')}</${tag}>`;

/** Lines that belong together where they follow each other, with the mark that they lose. */
const GROUPS: readonly [mark: RegExp, toHtml: (lines: string[]) => string][] = [
  [/^-\s+/, itemsToHtml('ul')],
  [/^\d+\.\s+/, itemsToHtml('ol')],
  [/^>\s?/, (lines) => `<blockquote>${paragraph(lines.join('<br>'))}</blockquote>`],
];

/** Code as it was typed, between its fences: any other reading of its lines would change them. */
function fencedToHtml([fence = '', ...code]: string[]): string {
  const isClosed = /^```\s*$/.test(code.at(-1) ?? '');
  if (fence.trim() === '```' && isClosed && code.length > 1)
    return `<pre><code>${literal(escapeHtml(code.slice(0, -1).join('\n')))}</code></pre>`;
  return [fence, ...code].map((line) => paragraph(literal(escapeHtml(line)))).join('');
}

/** How many lines from `start` on are code with its fences. */
function fencedLines(lines: readonly string[], start: number): number {
  if (!/^```[^`]*$/.test(lines[start] ?? '')) return 0;
  const end = lines.findIndex((line, at) => at > start && /^```\s*$/.test(line));
  return end < 0 ? lines.length - start : end - start + 1;
}

/** The document that the editor shows for a ChatMarkdown text. */
export function chatMarkdownToEditorHtml(text: string | null | undefined): string {
  const lines = (text ?? '').split('\n');
  let html = '';
  for (let at = 0; at < lines.length; ) {
    const fenced = fencedLines(lines, at);
    const [mark, toHtml] = GROUPS.find(([start]) => start.test(lines[at] ?? '')) ?? [];
    if (fenced) {
      html += fencedToHtml(lines.slice(at, at + fenced));
      at += fenced;
    } else if (mark && toHtml) {
      const group: string[] = [];
      for (; mark.test(lines[at] ?? ''); at += 1)
        group.push(chatInlineToEditorHtml((lines[at] ?? '').replace(mark, '')));
      html += toHtml(group);
    } else {
      html += paragraph(chatInlineToEditorHtml(lines[at] ?? ''));
      at += 1;
    }
  }
  return html;
}
