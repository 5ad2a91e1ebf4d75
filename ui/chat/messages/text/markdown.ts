import { Lexer, type MarkedToken, Parser, Renderer, type Token, type Tokens } from 'marked';
import { looksLikeTarget } from '../../../core/text';
import { TextTokenizer } from '../../../core/text/markdown';
import { hideIndents, hideSigns, holdsPlainSigns, shown } from '../../../core/text/plain-signs';

const LINE = '(?:^|\\n)\\s{0,3}';

const MARKDOWN = new RegExp(
  [
    `${LINE}(?:#{1,6}|[-*+]|\\d+\\.|>)\\s`,
    '\\*\\*[^*\\n]+\\*\\*',
    '__[^_\\n]+__',
    '~~[^~\\n]+~~',
    '(?:^|[^*])\\*[^*\\n]+\\*(?:[^*]|$)',
    '(?:^|[^_])_[^_\\n]+_(?:[^_]|$)',
    '`[^`\\n]+`',
    '```',
    `${LINE}-{3,}\\s*(?:\\n|$)`,
    '\\[[^\\]]+\\]\\([^)]+\\)',
    `${LINE}\\|?\\s*:?-{2,}:?\\s*\\|`,
  ].join('|'),
);

/** Whether a text is worth parsing: most messages are plain. */
export const looksLikeMarkdown = (text: string): boolean => holdsPlainSigns(text) || MARKDOWN.test(text);

/**
 * Begins an entry that has a 1 like the one above it, as "1. February" below "1. January". Where nothing but the usual mark
 * stands, somebody has left the counting to their readers.
 */
export const AS_GIVEN = '1.  ';

const QUOTE = /^(?: {0,3}>[^\n]*(?:\n|$))+/;
const LIST = /^(?:(?: {0,3}(?:[-*+]|\d{1,9}[.)])(?:[ \t][^\n]*)?|(?: {2}|\t)[^\n]*|[ \t]*)(?:\n|$))+/;
const FENCE = /^ {0,3}(`{3,})([^`\n]*)\n([\s\S]*?)(?:\1`*[ \t]*(?=\n|$)|$)/;

const CELL = '(?:\\\\.|[^|\\n\\\\])*';

/** What is a table up to the first line without columns, or the first words behind the last column. */
function rowsOf({ raw, header }: Tokens.Table): string {
  const row = new RegExp(`^[ \\t]*\\|?(?:${CELL}\\|){${header.length - 1}}${CELL}\\|?[ \\t]*`);
  const rows: string[] = [];
  for (const line of raw.trimEnd().split('\n')) {
    if (!line.includes('|')) break;
    const [cells = line] = row.exec(line) ?? [];
    rows.push(cells);
    if (cells !== line) break;
  }
  return rows.join('\n');
}

/** Scripts that write their words without blanks between them. */
const UNSPACED = '(?=[\\p{sc=Han}\\p{sc=Hira}\\p{sc=Kana}\\p{sc=Thai}])';
const IN_WORD = new RegExp(`(?!${UNSPACED})[\\p{L}\\p{N}_]$`, 'u');
/** Marked words, of which punctuation is the first or the last: the standard wants a blank beyond it. */
const TOUCHING = /^(\*\*|\*|~~)(?=\**[^\s*~])((?:(?!\1)[^\n]|\*(?=\*\*(?!\*)))+)(?<=\S)\1(?!\*)/;

/** Markdown as the assistant writes it, whose blocks may follow each other line by line. Whatever is typed shows. */
class MessageTokenizer extends TextTokenizer {
  /** A line of dashes is a rule, whatever stands above it. */
  override lheading() {
    return undefined;
  }
  /** The next line without a mark belongs to the quote or list no more. */
  override blockquote(text: string) {
    const [quote] = QUOTE.exec(text) ?? [];
    return quote ? super.blockquote(quote) : undefined;
  }
  override list(text: string) {
    const [list] = LIST.exec(text) ?? [];
    return list ? super.list(list) : undefined;
  }
  /** Nor to the table. The standard leaves out what stands behind its last column. */
  override table(text: string) {
    const table = super.table(text);
    const rows = table && rowsOf(table);
    return rows === table?.raw.trimEnd() ? table : super.table(rows ?? '');
  }
  /** The code may begin and end on the lines of its fences. */
  override fences(text: string): Tokens.Code | undefined {
    const [raw, , info = '', rest = ''] = FENCE.exec(text) ?? [];
    if (!raw) return super.fences(text);
    const isLanguage = /^[\w+#.-]*\s*$/.test(info);
    const code = isLanguage ? rest : `${info}\n${rest}`;
    return { type: 'code', raw, lang: isLanguage ? info.trim() : '', text: code.replace(/\n$/, '') };
  }
  /** A star between digits multiplies, as in "60*40*20 cm". */
  override emStrong(text: string, masked: string, before = ''): Tokens.Em | Tokens.Strong | undefined {
    if (/\d$/.test(before) && /^\*\d/.test(text)) return undefined;
    return super.emStrong(text, masked, before) ?? this.#touching(text, before);
  }
  override del(text: string, masked: string, before = ''): Tokens.Del | undefined {
    if (!text.startsWith('~~')) return undefined;
    return super.del(text, masked, before) ?? this.#touching(text, before);
  }

  #touching<Token extends Tokens.Em | Tokens.Strong | Tokens.Del>(text: string, before: string) {
    const [raw, sign, words = ''] = TOUCHING.exec(text) ?? [];
    // One star alone often is no mark, as in "(*p)*2".
    if (!raw || IN_WORD.test(before) || (sign === '*' && /[!-~]$/.test(before))) return undefined;
    const type = { '**': 'strong', '*': 'em', '~~': 'del' }[sign as '*'];
    return { type, raw, text: words, tokens: this.lexer.inlineTokens(words) } as Token;
  }
}

/** Markdown as people write it in a chat: a line that is indented is no code, and "1)" begins no list. */
class ChatTokenizer extends MessageTokenizer {
  override link(text: string) {
    const link = super.link(text);
    return link && looksLikeTarget(shown(link.href)) ? link : undefined;
  }
  override code() {
    return undefined;
  }
  /** The brackets around an address, as in "Owen <owen@tarnfield.com>", are part of the text. */
  override autolink() {
    return undefined;
  }
  /** Behind a fence that is the last line stands no code, and its words would be gone. */
  override fences(text: string) {
    return text.trimEnd().includes('\n') ? super.fences(text) : undefined;
  }
  override list(text: string) {
    return /^ {0,3}\d+\)/.test(text) ? undefined : super.list(text);
  }
  /** Any number begins a list below a text. In the standard only a 1 does, and formatting could reach from one into the other. */
  override paragraph(text: string) {
    const end = text.search(/\n {0,3}\d{1,2}\. /);
    const paragraph = super.paragraph(end < 0 ? text : text.slice(0, end + 1));
    const queued = this.lexer.inlineQueue.at(-1);
    if (paragraph && queued?.tokens === paragraph.tokens)
      queued.src = hideIndents(paragraph.raw.replace(/\n$/, ''));
    return paragraph;
  }
}

const GFM = { gfm: true, breaks: true };

/** The blocks of an answer of the assistant. */
export const parseAnswer = (text: string): MarkedToken[] =>
  new Lexer({ ...GFM, tokenizer: new MessageTokenizer() }).lex(text) as MarkedToken[];

/** Stands in what was copied as Markdown as well. */
export const COPIED_MARKDOWN = 'data-markdown';

const numberOf = ({ raw }: Tokens.ListItem): number => Number.parseInt(raw, 10);

/** The numbers that do not follow from the entry above. Who gives each a 1 means them to be counted. */
export function ownNumbers({ ordered, items }: Tokens.List): (number | undefined)[] {
  const isCounted =
    !ordered || items.every((item) => numberOf(item) === 1 && !item.raw.trimStart().startsWith(AS_GIVEN));
  return items.map((item, index) => {
    const before = items[index - 1];
    return isCounted || !before || numberOf(item) === numberOf(before) + 1 ? undefined : numberOf(item);
  });
}

class CopyRenderer extends Renderer {
  override list(list: Tokens.List): string {
    const numbers = ownNumbers(list);
    const entries = list.items.map((item, index) => {
      const number = numbers[index];
      return this.listitem(item).replace('<li', number === undefined ? '<li' : `<li value="${number}"`);
    });
    const [tag, start] = list.ordered ? ['ol', ` start="${list.start}"`] : ['ul', ''];
    return `<${tag}${start}>${entries.join('')}</${tag}>`;
  }
}

/** A backslash of a message is one, as in "C:\plans\_new". */
class MessageCopyRenderer extends CopyRenderer {
  override text(token: Tokens.Text | Tokens.Escape): string {
    return super.text(token.type === 'escape' ? { ...token, text: token.raw } : token);
  }
}

/** As programs for mails take it from the clipboard: they would show the marks of the text. */
const toHtml = (blocks: MarkedToken[], renderer = new CopyRenderer()): string =>
  `<div ${COPIED_MARKDOWN}>${Parser.parse(blocks, { renderer })}</div>`;

export const answerToHtml = (text: string): string => toHtml(parseAnswer(text));

const chat = () => new Lexer({ ...GFM, tokenizer: new ChatTokenizer() });

/** The blocks of a message. What they hold goes through `shown` before anyone reads it. */
export const parseMarkdown = (text: string): MarkedToken[] => chat().lex(hideSigns(text)) as MarkedToken[];

export const messageToHtml = (text: string): string =>
  shown(toHtml(parseMarkdown(text), new MessageCopyRenderer()));

/** The same for the text of one block. */
export const parseSpans = (text: string): MarkedToken[] =>
  chat().inlineTokens(hideIndents(hideSigns(text))) as MarkedToken[];

interface MarkdownNode {
  type?: string;
  text?: string;
  raw?: string;
  tokens?: object[];
}

/** The plain text of a token. A backslash shows, also in front of a sign. */
export function markdownNodeText({ type, text, raw = '', tokens }: MarkdownNode): string {
  return tokens ? tokens.map(markdownNodeText).join('') : ((type === 'escape' ? raw : text) ?? raw);
}

function blockWords(token: Token): string {
  if (token.type === 'list') return (token as Tokens.List).items.map(blockWords).join(' ');
  if (token.type === 'list_item' || token.type === 'blockquote') {
    const words = (token.tokens ?? []).map(blockWords).join(' ');
    // Without their marks, entries would run together, and numbers be gone.
    const [mark = ''] = (token.type === 'list_item' && /\S+/.exec(token.raw)) || [];
    return `${mark} ${words}`.trimStart();
  }
  if (token.type !== 'table') return markdownNodeText(token);
  const { header, rows } = token as Tokens.Table;
  return [header, ...rows].flat().map(markdownNodeText).join(' ');
}

/** The words of a message, without what formats them. */
export const wordsOf = (text: string): string =>
  looksLikeMarkdown(text) ? shown(parseMarkdown(text).map(blockWords).join(' ')) : text;
