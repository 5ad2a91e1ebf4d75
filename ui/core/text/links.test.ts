/*
 * Checks where splitLinks cuts a text into plain pieces and links, and that it stays quick on long
 * input.
 */
import { expect, it } from 'vitest';
import { splitLinks } from './links';

it.each([
  ['Nothing to see.', ['Nothing to see.']],
  [
    'Read https://a.test/x?y=1, then rest.',
    ['Read ', 'https://a.test/x?y=1→https://a.test/x?y=1', ', then rest.'],
  ],
  [
    '[https://a.test/x_(y)], (see https://a.test/x).',
    ['[', 'https://a.test/x_(y)→https://a.test/x_(y)', '], (see ', 'https://a.test/x→https://a.test/x', ').'],
  ],
  ['見てhttps://a.test/x。次', ['見て', 'https://a.test/x→https://a.test/x', '。次']],
  ['At https://a.test/*.', ['At ', 'https://a.test/*→https://a.test/*', '.']],
  ['**https://a.test/**', ['**', 'https://a.test/→https://a.test/', '**']],
  ['(www.a.test)!', ['(', 'www.a.test→https://www.a.test', ')!']],
  ['Ask ines.h@a.test.', ['Ask ', 'ines.h@a.test→mailto:ines.h@a.test', '.']],
  ['WWW.A.test/@ines', ['WWW.A.test/@ines→https://WWW.A.test/@ines']],
  ['', []],
])('%j is split at its links', (text, pieces) => {
  // A link becomes its text, an arrow and its href, so a row also shows which pieces lead nowhere.
  const shown = splitLinks(text).map((piece) => (piece.href ? `${piece.text}→${piece.href}` : piece.text));
  expect(shown).toEqual(pieces);
});

// A mail address may begin only where a run of characters does. Were every letter a possible
// beginning, each would be searched to the end for an "@".
it('takes a long run of characters in its stride', () => {
  const text = 'a'.repeat(200_000);
  const start = performance.now();
  expect(splitLinks(text)).toEqual([{ text }]);
  expect(performance.now() - start).toBeLessThan(1000);
});
