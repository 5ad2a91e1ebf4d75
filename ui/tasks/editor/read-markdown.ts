/** Descriptions are kept as Markdown. Here it is read. */

import { Lexer, type MarkedToken, type Token, type Tokens } from 'marked';
import { parseHtml, type Run } from '../../core/rich-text';
import { TextTokenizer, writtenAddress } from '../../core/text/markdown';

export function parseMarkdown(markdown: string): MarkedToken[] {
  const tokenizer = new TextTokenizer();
  const lexer = new Lexer({ gfm: true, tokenizer });
  // The box of an entry that can be ticked is text as well.
  tokenizer.rules = { ...tokenizer.rules, other: { ...tokenizer.rules.other, listIsTask: /(?!)/ } };
  return lexer.lex(markdown) as MarkedToken[];
}

/** What marks a text, by its sign, and the tag that the editor knows it by. */
const TAGS: Record<string, string> = { '**': 'strong', '*': 'em', '~~': 's', '`': 'code' };

/** The mark of a link holds its address and title. */
export const linkMark = (href: string, title?: string | null): string =>
  `(${JSON.stringify([writtenAddress(href), ...(title ? [title] : [])])}`;
export const isLinkMark = (mark: string): boolean => mark.startsWith('(');
export const linkOf = (mark: string): [href: string, title?: string] => JSON.parse(mark.slice(1));

/** Signs by their names: "&copy;". */
const decode = (text: string): string =>
  text.replace(/&[a-z][a-z\d]*;/gi, (name) => parseHtml(name).textContent ?? name);

/** A text as it was read. An address that is a link by itself says so. */
export interface ReadRun extends Run {
  isAddress?: boolean;
}

function runsOf(token: MarkedToken, marks: readonly string[]): ReadRun[] {
  const within = (mark: string, tokens: Token[] = []) =>
    tokens.flatMap((inner) => runsOf(inner as MarkedToken, marks.includes(mark) ? marks : [...marks, mark]));
  switch (token.type) {
    case 'strong':
      return within('**', token.tokens);
    case 'em':
      return within('*', token.tokens);
    case 'del':
      return within('~~', token.tokens);
    case 'codespan':
      return [{ text: token.text, marks: [...marks, '`'] }];
    case 'br':
      return [{ text: '\n', marks }];
    case 'link': {
      const mark = linkMark(decode(token.href), token.title);
      if (token.raw.startsWith('[')) return within(mark, token.tokens);
      return [{ text: token.text, marks: [...marks, mark], isAddress: true }];
    }
    // A picture is a link to it.
    case 'image':
      return [
        { text: token.text || token.href, marks: [...marks, linkMark(decode(token.href), token.title)] },
      ];
    case 'escape':
      return [{ text: token.text, marks }];
    default:
      if ('tokens' in token && token.tokens)
        return token.tokens.flatMap((inner) => runsOf(inner as MarkedToken, marks));
      // The lines of a text are one.
      return [
        { text: decode('text' in token ? token.text : token.raw).replace(/[ \t]*\n[ \t]*/g, ' '), marks },
      ];
  }
}

/** The text of a block, line by line. */
export function readRuns(tokens: Token[] = []): ReadRun[] {
  const runs = tokens.flatMap((token) => runsOf(token as MarkedToken, []));
  return runs.map((run, at) => {
    const startsLine = at === 0 || runs[at - 1]?.text === '\n';
    return startsLine && run.text !== '\n' ? { ...run, text: run.text.trimStart() } : run;
  });
}

const escapeHtml = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;');

function runToHtml({ text, marks }: Run): string {
  return marks.reduceRight(
    (inner, mark) => {
      if (!isLinkMark(mark)) return `<${TAGS[mark]}>${inner}</${TAGS[mark]}>`;
      const [href, title] = linkOf(mark);
      const titled = title ? ` title="${escapeHtml(title)}"` : '';
      return `<a href="${escapeHtml(href)}"${titled}>${inner}</a>`;
    },
    text === '\n' ? '<br>' : escapeHtml(text),
  );
}

const textBlock = (tag: string, tokens?: Token[]): string =>
  `<${tag}>${readRuns(tokens).map(runToHtml).join('')}</${tag}>`;

const rowToHtml = (cells: Tokens.TableCell[], tag: string): string =>
  `<tr>${cells.map(({ tokens }) => `<${tag}>${textBlock('p', tokens)}</${tag}>`).join('')}</tr>`;

function itemToHtml({ tokens }: Tokens.ListItem): string {
  const html = blocksToHtml(tokens);
  return html.startsWith('<p>') ? html : `<p></p>${html}`;
}

function blockToHtml(token: MarkedToken): string {
  switch (token.type) {
    case 'space':
      return '';
    case 'hr':
      return '<hr>';
    case 'heading':
      return textBlock(token.depth > 4 ? 'p' : `h${token.depth}`, token.tokens);
    case 'code': {
      const [language] = /^[^\s`]+/.exec(token.lang ?? '') ?? [];
      const name = language ? ` class="language-${escapeHtml(language)}"` : '';
      return `<pre><code${name}>${escapeHtml(token.text)}</code></pre>`;
    }
    case 'blockquote':
      return `<blockquote>${blocksToHtml(token.tokens)}</blockquote>`;
    case 'list': {
      const items = token.items.map((item) => `<li>${itemToHtml(item)}</li>`).join('');
      return token.ordered ? `<ol start="${token.start}">${items}</ol>` : `<ul>${items}</ul>`;
    }
    case 'table': {
      const rows = token.rows.map((row) => rowToHtml(row, 'td')).join('');
      return `<table>${rowToHtml(token.header, 'th')}${rows}</table>`;
    }
    default:
      return textBlock('p', [token]);
  }
}

const blocksToHtml = (tokens: Token[]): string =>
  tokens.map((token) => blockToHtml(token as MarkedToken)).join('');

/** Stands for a tab that follows an indentation: it belongs to code, where no blanks may take its place. */
const TAB = '\uFDD2';

/** The document that the editor shows for a description. */
export function descriptionMarkdownToHtml(markdown: string): string {
  if (!markdown.trim()) return '<p></p>';
  try {
    const source = markdown.replace(/(?<=^[ >]* \t*)\t/gm, TAB);
    return blocksToHtml(parseMarkdown(source)).replaceAll(TAB, '\t');
  } catch {
    return markdown
      .split('\n')
      .map((line) => `<p>${escapeHtml(line)}</p>`)
      .join('');
  }
}
