import { TYPED_SIGNS } from '../../../core/rich-text';
import { asText, holdsPlainSigns } from '../../../core/text/plain-signs';
import { AS_GIVEN } from '../text/markdown';

/**
 * What keeps its signs: code, addresses and underscores within words. The second group is a sign that formats nothing, and so is
 * the "+" of a sum, the ">" of "> 5 kg" and the "#" of "# 7".
 */
const SIGNS = new RegExp(
  [
    '^`{3}[^]*?(?:^`{3,}[^\\S\\n]*$|(?![^]))',
    '(?:https?://|www\\.)\\S+',
    '(?<=[\\p{L}\\p{N}])_(?=[\\p{L}\\p{N}])',
    TYPED_SIGNS.source,
    '(?<=^\\s*)(?:\\+(?=\\s)|>(?=\\s?\\d|\\S)|#(?=\\s\\d))',
  ].join('|'),
  'gmu',
);

/** The words of a text. A sign in front of a line belongs to the first one. */
const wordsIn = (text: string) => [...text.matchAll(/(?:^[+>#][^\S\n]+)?\S+/gm)];

/** Entries that readers count, unless somebody has given both the same number. */
const ONES = /^(1\. .*\n)1\. (?=\S)/m;

function sharedStart(signs: readonly string[], others: readonly string[]): number {
  const at = signs.findIndex((sign, index) => sign !== others[index]);
  return at < 0 ? signs.length : at;
}

/**
 * Whoever edits a message sees its marks. What formats nothing in the new part of it is text, as in "__init__.py", and what was
 * written behind the end of code stands below it.
 */
export function writeEdit(text: string, before: string): string {
  const [signs, others] = [text.split(''), before.split('')];
  const start = sharedStart(signs, others);
  const end = text.length - sharedStart(signs.toReversed(), others.toReversed());
  const [kept, added] = [text.slice(0, start), text.slice(start)];
  const fences = kept.match(/^`{3,}/gm) ?? [];
  if (fences.length % 2 === 0 && /^`{3,}$/.test(kept.split('\n').at(-1) ?? '') && /^[^\n`]*\S/.test(added))
    return writeEdit(`${kept}\n${added.trimStart()}`, before);
  // Between two changes stands what was written before, and means what it meant.
  const known = new Set(wordsIn(before).map(([word]) => word));
  const words = wordsIn(text).filter(([word]) => !known.has(word));
  const isNew = (at: number) =>
    at >= start &&
    at < end &&
    !holdsPlainSigns(text.charAt(at - 1)) &&
    words.some(({ index, 0: word }) => at >= index && at < index + word.length);
  const written = text.replace(SIGNS, (found, _, sign, at) =>
    (sign || /^[+>#]$/.test(found)) && isNew(at) ? asText(found) : found,
  );
  return ONES.test(before) ? written : written.replace(ONES, `$1${AS_GIVEN}`);
}
