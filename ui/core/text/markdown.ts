import { Tokenizer } from 'marked';

/** So many quotes, lists or marks stand in each other at most; the marks of deeper ones are text. Each takes stack to read and to draw. */
const DEEPEST = 24;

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
