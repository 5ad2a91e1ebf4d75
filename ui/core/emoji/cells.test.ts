/*
 * Checks what `findEmoji` returns, and in which order, for an empty search, for words and for
 * nonsense.
 */
import { expect, test } from 'vitest';
import { findEmoji } from './cells';

const cellsOf = (search: string, recent: string[] = []) =>
  findEmoji(search, recent).flatMap((row) => ('cells' in row ? row.cells : []));

test('everything stands in its section, what was used lately first', () => {
  const titles = findEmoji('', [':rivive_siren:', '❤️']).flatMap((row) => ('title' in row ? row.title : []));
  expect(titles.slice(0, 4)).toEqual(['Recent', 'Rivive', 'Smileys', 'People']);
  // The siren comes twice: as a recent emoji, and again as the first cell of its own section.
  const [siren, heart, first] = cellsOf('', [':rivive_siren:', '❤️']);
  expect([siren?.name, heart?.url, first?.name]).toEqual([
    'rivive_siren',
    '/assets/emoji/2764.svg',
    'rivive_siren',
  ]);
});

test.each([
  // Tears are found after every tea.
  ['tea', '🧋'],
  ['thumb up', '👍'],
  ['Hammer nail', '🔨'],
])('of what “%s” finds %s comes first', (search, emoji) => {
  // The variation selector is invisible and may or may not be part of an emoji, so it is left out
  // of the comparison.
  expect(cellsOf(search)[0]?.emoji.replace('\uFE0F', '')).toBe(emoji);
});

test('nothing is found for nonsense', () => {
  // Recent emoji have to match as well, and no title is left without cells.
  expect(findEmoji('xyzzy', ['👍'])).toEqual([]);
});
