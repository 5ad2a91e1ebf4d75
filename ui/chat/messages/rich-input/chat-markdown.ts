/**
 * ChatMarkdown, the one form in which chat texts travel: a line for each entry, with a small part of Markdown. Here it is
 * written from the rich editor and read back into it.
 */

import type { Node } from '@tiptap/pm/model';
import type { MarkedToken } from 'marked';
import { codeFence, MORE_THAN, type Run, splitEdges, TYPED_SIGNS } from '../../../core/rich-text';
import { looksLikeTarget } from '../../../core/text';
import { asText, shown } from '../../../core/text/plain-signs';
import { APART } from '../composer/send-text';
import { AS_GIVEN, parseSpans } from '../text/markdown';
import { emojiGlyphsToEditorHtml, escapeHtml } from './emoji-html';
import { type Line, linkMark, writeLines } from './lines';

/** What stands on both sides of a marked text, from the outside in. */
const DELIMITERS: Record<string, string> = { bold: '**', italic: '*', strike: '~~', code: '`' };

/** A link may be written by hand as well. */
const LINK = /\[([^\]\n]+)\]\(([^\s()]+)\)/g;

const plain = (text: string): Run => ({ text, marks: [] });

const signsOf = ({ marks }: Node): string[] =>
  Object.keys(DELIMITERS)
    .filter((name) => marks.some(({ type }) => type.name === name))
    .map((name) => DELIMITERS[name] as string);

/** A text with its marks; blanks at its ends stand outside of them. */
function runsOfText(node: Node): Run[] {
  const { text = '', marks } = node;
  const [before, words, after] = splitEdges(text);
  if (!words) return [plain(text)];
  const signs = signsOf(node);
  const link = marks.find(({ type }) => type.name === 'link');
  const inner: Run[] = [];
  let end = 0;
  for (const { 0: whole, 1: label = '', 2: href = '', index } of link ? [] : words.matchAll(LINK)) {
    if (!looksLikeTarget(href)) continue;
    inner.push({ text: words.slice(end, index), marks: signs });
    inner.push({ text: label, marks: [linkMark(href), ...signs] });
    end = index + whole.length;
  }
  inner.push({ text: words.slice(end), marks: link ? [linkMark(link.attrs.href), ...signs] : signs });
  return [plain(before), ...inner, plain(after)].filter((run) => run.text);
}

/** How a mention is written, given its attributes. */
export type MentionText = (mention: { id: string; label: string | null }) => string;

const byName: MentionText = ({ id, label }) => `@${label ?? id}`;

/** What would go on in a mention, of which nobody would be left: "@Owen Treharnes vakt" belongs to Owen. */
const GOES_ON = /^[.:-]?[\p{L}\p{N}_@]/u;
const LEADS_ON = /[\p{L}\p{N}_@./]$/u;

const besideMention = (node: Node | undefined): string =>
  node?.type.name === 'mention' ? '@' : (node?.text ?? '');

function runsOf(node: Node, at: number, line: readonly Node[], mentionText: MentionText): Run[] {
  switch (node.type.name) {
    case 'text':
      return runsOfText(node);
    case 'hardBreak':
      return [plain('\n')];
    case 'mention': {
      const before = LEADS_ON.test(besideMention(line[at - 1])) ? APART : '';
      const after = GOES_ON.test(besideMention(line[at + 1])) ? APART : '';
      const text = mentionText(node.attrs as Parameters<MentionText>[0]);
      return [{ text: before + text + after, marks: signsOf(node) }];
    }
    case 'emoji':
      return [{ text: node.attrs.glyph, marks: signsOf(node) }];
    default:
      return [];
  }
}

/** What is made of a block once, until it changes. */
function remembered<Made>(make: (block: Node) => Made): (block: Node) => Made {
  const known = new WeakMap<Node, Made>();
  return (block) => {
    const made = known.get(block) ?? make(block);
    known.set(block, made);
    return made;
  };
}

/** The texts of an entry as one, without blanks in front of it. A further line is indented. */
function itemRuns(item: Node, read: (block: Node) => Run[][]): Run[] {
  const texts = item.children.map((block) =>
    read(block).flatMap((line, at) => (at ? [plain('\n  '), ...line] : line)),
  );
  const runs = texts
    .filter((text) => text.some((run) => run.text.trim()))
    .flatMap((text, at) => (at ? [plain(' '), ...text] : text));
  const isBlank = (run: Run | undefined) => run !== undefined && !run.text.trim();
  while (isBlank(runs[0])) runs.shift();
  return runs;
}

interface Reader {
  /** The text of a block, line by line. */
  lines(block: Node): Run[][];
  item(item: Node): Run[];
}

function readerFor(mentionText: MentionText): Reader {
  const lines = remembered(({ children }) => {
    const found: Run[][] = [[]];
    for (const run of children.flatMap((node, at) => runsOf(node, at, children, mentionText))) {
      if (run.text === '\n') found.push([]);
      else found.at(-1)?.push(run);
    }
    return found;
  });
  return { lines, item: remembered((item) => itemRuns(item, lines)) };
}

const markOf = (list: Node, index: number): string =>
  list.type.name === 'bulletList' ? '- ' : `${(list.attrs.start ?? 1) + index}. `;

/** The last entries of a list may be empty still: they are no part of a message. One between others keeps its number. */
function itemsOf(list: Node, read: Reader): Line[] {
  const items: Line[] = list.children.map((item, index) => ({
    kind: 'item',
    mark: markOf(list, index),
    runs: read.item(item),
  }));
  const isWritten = ({ runs }: Line) => runs.length > 0;
  return list.type.name === 'bulletList'
    ? items.filter(isWritten)
    : items.slice(0, items.findLastIndex(isWritten) + 1);
}

function linesOf(block: Node, read: Reader): Line[] | string {
  switch (block.type.name) {
    case 'bulletList':
    case 'orderedList':
      return itemsOf(block, read);
    case 'blockquote':
      return block.children.flatMap(read.lines).map((runs) => ({ kind: 'quote', mark: '> ', runs }));
    case 'codeBlock': {
      const fence = codeFence(block.textContent);
      return `${fence}${block.attrs.language ?? ''}\n${block.textContent}\n${fence}`;
    }
    case 'heading':
      return read.lines(block).map((runs) => ({
        kind: 'heading',
        mark: runs.some(({ text }) => text.trim()) ? `${'#'.repeat(block.attrs.level ?? 1)} ` : '',
        runs,
      }));
    default:
      return read.lines(block).map((runs) => ({ kind: 'text', mark: '', runs }));
  }
}

const withNames = readerFor(byName);

/** What an editor holds, as ChatMarkdown. */
export function chatEditorToMarkdown({ state }: { state: { doc: Node } }, mentionText = byName): string {
  const read = mentionText === byName ? withNames : readerFor(mentionText);
  const written: string[] = [];
  let lines: Line[] = [];
  for (const block of state.doc.children) {
    const next = linesOf(block, read);
    if (typeof next !== 'string') {
      lines.push(...next);
      continue;
    }
    written.push(...writeLines(lines), next);
    lines = [];
  }
  return [...written, ...writeLines(lines)].join('\n');
}

/** The empty entries at the end of a text. Whoever has begun them goes on there when they come back. */
export function begunEntries({ state: { doc } }: { state: { doc: Node } }): string {
  const list = doc.lastChild;
  if (!list?.type.name.endsWith('List')) return '';
  const written = list.children.findLastIndex((item) => withNames.item(item).length > 0) + 1;
  const marks = list.children.slice(written).map((_, at) => markOf(list, written + at));
  const isBelow = doc.childCount > 1 || written > 0;
  return marks.map((mark, at) => (at > 0 || isBelow ? `\n${mark}` : mark)).join('');
}

const TAGS: Record<string, string> = { strong: 'strong', em: 'em', del: 's' };

/** Code holds no emoji. */
const literal = (text: string): string =>
  text.replace(/[^\p{L}\p{N}\s]/gu, (sign) => `&#${sign.codePointAt(0)};`);

function spanToHtml(token: MarkedToken): string {
  const inner = () => (token as { tokens: MarkedToken[] }).tokens.map(spanToHtml).join('');
  const tag = TAGS[token.type];
  if (tag) return `<${tag}>${inner()}</${tag}>`;
  if (token.type === 'codespan') return `<code>${literal(shown(token.text))}</code>`;
  if (token.type === 'link' && token.raw.startsWith('['))
    return `<a href="${literal(shown(token.href))}">${inner()}</a>`;
  return emojiGlyphsToEditorHtml(escapeHtml(shown(token.raw)));
}

/** The formatting of one line, as the editor reads it. */
export const chatInlineToEditorHtml = (line: string): string => parseSpans(line).map(spanToHtml).join('');

const paragraph = (html: string): string => `<p>${html}</p>`;

const itemsToHtml = (tag: string, items: string[]) =>
  `<${tag}>${items.map((item) => `<li>${paragraph(item)}</li>`).join('')}</${tag.split(' ')[0]}>`;

/** "2027. A new year" is a sentence, as where it is typed, and the field has no room for such a number beside a list. */
const NUMBER = /^(\d{1,2})\.\s+/;

/** Whether a numbered line belongs to the list of so many above it: it has the next number, or all have a 1 to be counted. */
function countsOn(lines: readonly string[], at: number, count: number, isPasted: boolean): boolean {
  const numberAt = (line: number) => Number(NUMBER.exec(lines[line] ?? '')?.[1]);
  if (numberAt(at) === numberAt(at - count) + count) return true;
  const areOnes = numberAt(at) === 1 && numberAt(at - 1) === 1 && !numberAt(at - count - 1);
  return areOnes && !isPasted && !lines[at]?.startsWith(AS_GIVEN);
}

interface Group {
  mark: RegExp;
  toHtml(lines: string[], first: string): string;
  goesOn?: typeof countsOn;
}

/** Lines that belong together where they follow each other, with the mark that they lose. */
const GROUPS: readonly Group[] = [
  { mark: /^-\s+/, toHtml: (items) => itemsToHtml('ul', items) },
  {
    mark: NUMBER,
    toHtml: (items, first) => itemsToHtml(`ol start="${Number.parseInt(first, 10)}"`, items),
    goesOn: countsOn,
  },
  { mark: /^>\s?/, toHtml: (lines) => `<blockquote>${paragraph(lines.join('<br>'))}</blockquote>` },
];

const FENCE = /^(`{3,})([\w+#.-]*)\s*$/;

/** Code as it was typed, between its fences: any other reading of its lines would change them. */
function fencedToHtml([fence = '', ...code]: string[]): string {
  const [, ticks = '', language] = FENCE.exec(fence) ?? [];
  const isClosed = code.length > 1 && code.at(-1)?.trimEnd() === ticks;
  if (ticks && isClosed) {
    const named = language ? ` class="language-${literal(language)}"` : '';
    return `<pre><code${named}>${literal(code.slice(0, -1).join('\n'))}</code></pre>`;
  }
  return [fence, ...code].map((line) => paragraph(literal(line))).join('');
}

/** How many lines from `start` on are code with its fences. */
function fencedLines(lines: readonly string[], start: number): number {
  const [ticks] = /^`{3,}(?=[^`]*$)/.exec(lines[start] ?? '') ?? [];
  if (!ticks) return 0;
  const end = lines.findIndex((line, at) => at > start && line.trimEnd() === ticks);
  return end < 0 ? lines.length - start : end - start + 1;
}

const NO_QUOTE = new RegExp(`^(?:>\\S|${MORE_THAN})`);

/** Of a text from elsewhere, formatted words are meant. A sign that only could format something is not. */
const pastedInlineToHtml = (line: string): string =>
  chatInlineToEditorHtml(line.replace(TYPED_SIGNS, (found, _, sign) => (sign ? asText(sign) : found)));

/**
 * The document that the editor shows for a ChatMarkdown text. In one from elsewhere "#" begins a comment, "> 5 kg" is no quote,
 * and where it goes on in a line that was begun, "3. May" is no entry of a list.
 */
export function chatMarkdownToEditorHtml(
  text: string | null | undefined,
  isPasted = false,
  isInLine = false,
): string {
  const toHtml = isPasted ? pastedInlineToHtml : chatInlineToEditorHtml;
  const lines = (text ?? '').split('\n');
  let html = '';
  for (let at = 0; at < lines.length; ) {
    const line = lines[at] ?? '';
    const fenced = fencedLines(lines, at);
    const isText = isPasted && /^>/.test(line) && NO_QUOTE.test(lines.slice(at).join('\n'));
    const group = (at > 0 || !isInLine) && !isText && GROUPS.find(({ mark }) => mark.test(line));
    if (fenced) {
      html += fencedToHtml(lines.slice(at, at + fenced));
      at += fenced;
    } else if (group) {
      const { mark, goesOn } = group;
      const texts: string[] = [];
      do {
        if (texts.length > 0 && goesOn && !goesOn(lines, at, texts.length, isPasted)) break;
        texts.push(toHtml((lines[at] ?? '').replace(mark, '')));
        at += 1;
      } while (mark.test(lines[at] ?? ''));
      html += group.toHtml(texts, line);
    } else {
      const [, marks, heading = ''] = (!isPasted && /^(#{1,3})\s+(.*)$/.exec(line)) || [];
      html += marks ? `<h${marks.length}>${toHtml(heading)}</h${marks.length}>` : paragraph(toHtml(line));
      at += 1;
    }
  }
  // The next words stand below pasted code.
  return isPasted && html.endsWith('</pre>') ? html + paragraph('') : html;
}
