import bidiFactory from 'bidi-js';
import { WITHOUT_BLANKS } from '../../core/words';
import { hasRightToLeft } from '../direction';

const bidi = bidiFactory();

/** The shapes of an Arabic letter: alone, after another letter, before one, between two. Letters with two join nothing after them. */
const SHAPES = new Map<string, string[]>();
/** Unicode keeps them in this order; the few that it keeps apart are left out. */
const SHAPED: [first: number, last: number][] = [
  [0xfb50, 0xfbb1],
  [0xfbd3, 0xfbe7],
  [0xfbfc, 0xfbff],
  [0xfe80, 0xfefc],
];
for (const [first, last] of SHAPED)
  for (let code = first; code <= last; code++) {
    const shape = String.fromCharCode(code);
    const letter = shape.normalize('NFKC');
    SHAPES.set(letter, [...(SHAPES.get(letter) ?? []), shape]);
  }

/** A letter with its marks; the two that are written as one count as one. */
const LETTERS = /\u0644[\u0622\u0623\u0625\u0627]\p{M}*|.\p{M}*/gsu;
/** Join on both sides without a shape of their own: the stretching line and the invisible joiner. */
const JOINERS = /^[\u0640\u200D]/;

const shapesOf = (letter = ''): string[] => SHAPES.get(letter.replace(/\p{M}+$/u, '')) ?? [];
const joinsNext = (letter = ''): boolean => JOINERS.test(letter) || shapesOf(letter).length === 4;
const joinsBefore = (letter = ''): boolean => JOINERS.test(letter) || shapesOf(letter).length > 1;

/** Gives Arabic letters the shapes that their neighbours ask for, as fonts in a PDF file do not do it. */
export function joinLetters(text: string): string {
  if (!hasRightToLeft(text)) return text;
  const letters = text.match(LETTERS) ?? [];
  return letters
    .map((letter, n) => {
      const shapes = shapesOf(letter);
      const isAfter = joinsNext(letters[n - 1]) && joinsBefore(letter);
      const isBefore = joinsNext(letter) && joinsBefore(letters[n + 1]);
      const shape = shapes[(isBefore ? 2 : 0) + (isAfter ? 1 : 0)];
      return shape ? shape + (/\p{M}+$/u.exec(letter)?.[0] ?? '') : letter;
    })
    .join('');
}

const graphemes = new Intl.Segmenter(undefined, { granularity: 'grapheme' });
const ONE_BYTE_EACH = /^[\x20-\x7E\xA0-\xFF]*$/;

/** What the reader sees as characters. */
export const charactersOf = (text: string): string[] =>
  ONE_BYTE_EACH.test(text) ? text.split('') : Array.from(graphemes.segment(text), ({ segment }) => segment);

/** The characters of a line from left to right, as they stand on paper. */
export function fromLeftToRight(line: string, rightToLeft: boolean): string[] {
  const characters = charactersOf(line);
  if (!rightToLeft && !hasRightToLeft(line)) return characters;
  const { levels } = bidi.getEmbeddingLevels(line, rightToLeft ? 'rtl' : 'ltr');
  let index = 0;
  const placed = characters.map((character) => {
    const level = levels[index] ?? 0;
    index += character.length;
    return { level, character: (level % 2 && bidi.getMirroredCharacter(character)) || character };
  });
  // From the deepest level up, whatever lies at least as deep is turned round.
  for (let level = Math.max(0, ...levels); level > 0; level--)
    for (let start = 0; start < placed.length; start++) {
      let end = start;
      while ((placed[end]?.level ?? 0) >= level) end++;
      if (end > start) placed.splice(start, end - start, ...placed.slice(start, end).reverse());
      start = end;
    }
  return placed.map(({ character }) => character);
}

const words = new Intl.Segmenter(undefined, { granularity: 'word' });

/** The parts of a text between which a line may end. Scripts without blanks end it after any word. */
export const breakableParts = (text: string): string[] =>
  (text.match(/\S+\s*/g) ?? []).flatMap((run) => {
    if (!WITHOUT_BLANKS.test(run)) return run;
    const parts: string[] = [];
    let part = '';
    let hasWord = false;
    for (const { segment, isWordLike } of words.segment(run)) {
      // Signs and blanks stay with a word.
      if (isWordLike && hasWord) {
        parts.push(part);
        part = '';
      }
      part += segment;
      hasWord ||= isWordLike === true;
    }
    return [...parts, part];
  });
