import { Tokenizer, type Tokens } from 'marked';
import { trimAddress, WEB_ADDRESSES } from './links';

const ADDRESS = new RegExp(`^(?:${WEB_ADDRESSES.source})`, 'i');

/** So many quotes, lists or marks stand in each other at most; the marks of deeper ones are text. Each takes stack to read and to draw. */
const DEEPEST = 24;

/** Parts the lines of a cell, of which a table has one only. Whoever does not know it sees a blank. */
export const LINE_IN_CELL = ' \u2063';

/** Markdown in which there is no other markup: tags and definitions of links are the text that somebody typed. */
export class TextTokenizer extends Tokenizer {
  #depth = 0;

  #within<Read>(read: () => Read): Read | undefined {
    if (this.#depth === DEEPEST) return undefined;
    this.#depth += 1;
    try {
      return read();
    } finally {
      this.#depth -= 1;
    }
  }

  override blockquote(text: string) {
    return this.#within(() => super.blockquote(text));
  }
  override list(text: string) {
    return this.#within(() => super.list(text));
  }
  override emStrong(text: string, masked: string, before?: string) {
    return this.#within(() => super.emStrong(text, masked, before));
  }
  override del(text: string, masked: string, before?: string) {
    return this.#within(() => super.del(text, masked, before));
  }
  override link(text: string) {
    return this.#within(() => super.link(text));
  }
  override table(text: string) {
    const { inlineQueue } = this.lexer;
    const start = inlineQueue.length;
    const table = super.table(text);
    for (const cell of inlineQueue.slice(start)) cell.src = cell.src.replaceAll(LINE_IN_CELL, '  \n');
    return table;
  }
  /** A web address ends where its sentence goes on. A sign left at its end is no mark, as in "/logs/*". */
  override url(text: string): Tokens.Link | undefined {
    const [found] = ADDRESS.exec(text) ?? [];
    if (!found) return super.url(text);
    const raw = trimAddress(found);
    const link = super.url(raw);
    if (!link) return undefined;
    const href = link.href + raw.slice(link.raw.length);
    return { ...link, raw, href, text: raw, tokens: [{ type: 'text', raw, text: raw }] };
  }
  override html() {
    return undefined;
  }
  override tag() {
    return undefined;
  }
  override def() {
    return undefined;
  }
}

const percentEncoded = (sign: string): string =>
  `%${sign.charCodeAt(0).toString(16).toUpperCase().padStart(2, '0')}`;

/** An address without what would end it. A pair of brackets may stay. */
export const writtenAddress = (href: string): string =>
  href.replace(/(\([^\s()<>\\]*\))|[\s()<>\\|]/g, (sign, pair) => pair ?? percentEncoded(sign));
