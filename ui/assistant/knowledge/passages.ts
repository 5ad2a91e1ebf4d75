import { WITHOUT_BLANKS } from '../core/words';
import type { KnowledgeDocument } from './documents';

/** A piece of a document that a search can find. */
export interface KnowledgePassage {
  docId: string;
  /** The document's. */
  title: string;
  text: string;
  /** How often each term stands in the title and the text. */
  terms: Map<string, number>;
  /** All terms, with repeats. */
  length: number;
}

export const KNOWLEDGE_PASSAGE_CHARS = 900;

export const KNOWLEDGE_STOP_WORDS = new Set(
  (
    'a an and are as at be by can do does for from has have how i in is it its me my of on or our should that the their ' +
    'them there this to was we what when where which who why will with you your'
  ).split(' '),
);

/** Takes the ending of an English plural away. */
export function stemSearchTerm(word: string): string {
  if (word.length <= 3) return word;
  if (word.endsWith('ies') && word.length > 4) return `${word.slice(0, -3)}y`;
  if (word.endsWith('sses')) return word.slice(0, -2);
  return /(?<![sui])s$/.test(word) ? word.slice(0, -1) : word;
}

/** Where nothing tells words apart, any two letters that follow each other can be looked for. */
const pairsOf = (letters: string): string[] =>
  Array.from({ length: letters.length - 1 }, (_, n) => letters.slice(n, n + 2));

export const tokenizeForSearch = (text: string): string[] =>
  (text.toLowerCase().match(/[\p{L}\p{M}\p{N}]+/gu) ?? [])
    .flatMap((word) => (WITHOUT_BLANKS.test(word) ? pairsOf(word) : word))
    .filter((word) => word.length > 1 && !KNOWLEDGE_STOP_WORDS.has(word))
    .map(stemSearchTerm);

const HEADING_MARKS = /^#{1,6}\s+/;
const LONGEST_HEADING = 80;

const isHeading = (paragraph: string): boolean =>
  HEADING_MARKS.test(paragraph) ||
  (paragraph.length < LONGEST_HEADING &&
    !/[.!?:,;。！？：，；؟،؛।]$/.test(paragraph) &&
    !paragraph.includes('\n'));

/** Pieces that end with a sentence, where there is none within the size between two words, else anywhere. */
const piecesOf = (paragraph: string, size: number): string[] =>
  paragraph.match(
    new RegExp(`[^]{1,${size}}(?:[.!?](?=\\s)|$)|[^]{1,${size}}(?=\\s)|[^]{1,${size}}`, 'gu'),
  ) ?? [];

export function chunkKnowledgeDocument(
  { id, title, text }: KnowledgeDocument,
  size = KNOWLEDGE_PASSAGE_CHARS,
): KnowledgePassage[] {
  const passages: KnowledgePassage[] = [];
  let heading = '';
  let open = '';

  const close = () => {
    const content = open.trim();
    open = '';
    if (!content) return;
    const whole = heading && !content.startsWith(heading) ? `${heading}\n${content}` : content;
    const found = tokenizeForSearch(`${title} ${whole}`);
    const terms = new Map<string, number>();
    for (const term of found) terms.set(term, (terms.get(term) ?? 0) + 1);
    passages.push({ docId: id, title, text: whole, terms, length: found.length });
  };

  for (const part of text.split(/\n\s*\n/)) {
    const paragraph = part.trim();
    if (!paragraph) continue;
    if (isHeading(paragraph)) {
      close();
      heading = paragraph.replace(HEADING_MARKS, '');
    }
    if (open.length + paragraph.length > size) close();
    if (paragraph.length <= size) {
      open += open ? `\n\n${paragraph}` : paragraph;
      continue;
    }
    for (const piece of piecesOf(paragraph, size)) {
      open = piece;
      close();
    }
  }
  close();
  return passages;
}
