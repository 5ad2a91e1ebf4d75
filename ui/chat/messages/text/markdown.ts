import { Lexer, type MarkedToken, type Tokens } from 'marked';
import { TextTokenizer } from '../../../core/text/markdown';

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
export const looksLikeMarkdown = (text: string): boolean => MARKDOWN.test(text);

const QUOTE = /^(?: {0,3}>[^\n]*(?:\n|$))+/;
const LIST = /^(?:(?: {0,3}(?:[-*+]|\d{1,9}[.)])(?:[ \t][^\n]*)?|(?: {2}|\t)[^\n]*|[ \t]*)(?:\n|$))+/;
const FENCE = /^ {0,3}(`{3,})([^`\n]*)\n([\s\S]*?)(?:\1`*[ \t]*(?=\n|$)|$)/;

/** Markdown as people write it in a chat. Its blocks follow each other line by line, and what is typed always shows. */
class ChatTokenizer extends TextTokenizer {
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
  /** The code may begin and end on the lines of its fences. */
  override fences(text: string): Tokens.Code | undefined {
    const [raw, , info = '', rest = ''] = FENCE.exec(text) ?? [];
    if (!raw) return super.fences(text);
    const isLanguage = /^[\w+#.-]*\s*$/.test(info);
    const code = isLanguage ? rest : `${info}\n${rest}`;
    return { type: 'code', raw, lang: isLanguage ? info.trim() : '', text: code.replace(/\n$/, '') };
  }
  /** A star between digits multiplies, as in "60*40*20 cm". */
  override emStrong(text: string, masked: string, before = '') {
    return /\d$/.test(before) && /^\*\d/.test(text) ? undefined : super.emStrong(text, masked, before);
  }
  override del(text: string, masked: string, before?: string) {
    return text.startsWith('~~') ? super.del(text, masked, before) : undefined;
  }
}

const options = { gfm: true, breaks: true, tokenizer: new ChatTokenizer() };

export const parseMarkdown = (text: string): MarkedToken[] => new Lexer(options).lex(text) as MarkedToken[];

/** The plain text of a token. */
export function markdownNodeText(token: { text?: string; tokens?: object[] }): string {
  return token.tokens ? token.tokens.map(markdownNodeText).join('') : (token.text ?? '');
}
