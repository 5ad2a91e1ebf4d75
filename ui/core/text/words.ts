/** Small letters without accents, by which texts are compared. */
export const plainLetters = (text: string): string =>
  text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/** Whether a text holds every word of a search, in any order and without regard to accents. */
export function holdsWords(text: string, search: string): boolean {
  const letters = plainLetters(text);
  return plainLetters(search)
    .split(/\s+/)
    .every((word) => letters.includes(word));
}
