import { expect, it } from 'vitest';
import { isolated } from './words';

it.each([
  ['Ines Halvorsen', 'Ines Halvorsen'],
  ['يوسف', '\u2068يوسف\u2069'],
  // Somebody's name must not turn the words that follow it.
  ['Owen\u202e', '\u2068Owen\u202e\u2069'],
  ['Owen\u2069\u202e', '\u2068Owen\u202e\u2069'],
])('the name %s stands in a sentence as %s', (name, written) => {
  expect(isolated(name)).toBe(written);
});
