import { Tokenizer } from 'marked';

/** Markdown in which there is no other markup: tags and definitions of links are the text that somebody typed. */
export class TextTokenizer extends Tokenizer {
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
