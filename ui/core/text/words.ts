/** What most texts consist of, which have to be found among thousands with every letter of a search. */
const PLAIN = /^[ -~\s]*$/;

/** Small letters without accents, and plain signs for those of telephones and office programs: by these texts are compared. */
export function plainLetters(text: string): string {
  const small = text.toLowerCase();
  if (PLAIN.test(small)) return small;
  const letters = small.normalize('NFD').replace(/\p{M}/gu, '');
  const signs = letters
    .replace(/[‘’ʼ]/g, "'")
    .replace(/[“”„]/g, '"')
    .replace(/[‐-―−]/g, '-');
  return signs.replaceAll('ı', 'i').replaceAll('ł', 'l').replaceAll('ø', 'o');
}

/** Whether a text holds every word of a search, in any order and without regard to accents. */
export function holdsWords(text: string, search: string): boolean {
  const letters = plainLetters(text);
  return plainLetters(search)
    .split(/\s+/)
    .every((word) => letters.includes(word));
}

/**
 * What holds every word of a search, in its name or in the other words for it: first what begins so, then where a later
 * word of the name does.
 */
export function findNamed<T>(
  items: readonly T[],
  search: string,
  nameOf: (item: T) => string,
  othersOf?: (item: T) => string | undefined,
): T[] {
  const sought = plainLetters(search).trim();
  if (!sought) return [...items];
  const rankOf = (name: string): number => {
    if (name.startsWith(sought)) return 0;
    return sought.split(/\s+/).every((word) => ` ${name}`.includes(` ${word}`)) ? 1 : 2;
  };
  return items
    .filter((item) => holdsWords(`${nameOf(item)} ${othersOf?.(item) ?? ''}`, sought))
    .map((item) => ({ item, rank: rankOf(plainLetters(nameOf(item))) }))
    .sort((one, other) => one.rank - other.rank)
    .map(({ item }) => item);
}

/** By these a name could end its own isolation. */
const ISOLATES = /[\u2066-\u2069]/g;
const TURNS_TEXT = /[\p{Bidi_Control}\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/u;

/**
 * A name for the middle of a sentence: one that is written from right to left would change the order of the words around
 * it. Markup has `bdi` for that.
 */
export const isolated = (name: string): string =>
  TURNS_TEXT.test(name) ? `\u2068${name.replace(ISOLATES, '')}\u2069` : name;
