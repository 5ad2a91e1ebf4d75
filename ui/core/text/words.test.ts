import { expect, it } from 'vitest';
import { findNamed, holdsWords, isolated } from './words';

it.each([
  ['Ines Halvorsen', 'Ines Halvorsen'],
  ['يوسف', '\u2068يوسف\u2069'],
  // Somebody's name must not turn the words that follow it.
  ['Owen\u202e', '\u2068Owen\u202e\u2069'],
  ['Owen\u2069\u202e', '\u2068Owen\u202e\u2069'],
])('the name %s stands in a sentence as %s', (name, written) => {
  expect(isolated(name)).toBe(written);
});

it.each([
  ['', ['Tomas Ek', 'Ana Tomé', 'Ottoline Marr', 'Tomé Silva']],
  // Whose first name begins so, then whose last name does, then whose name merely holds it.
  ['to', ['Tomas Ek', 'Tomé Silva', 'Ana Tomé', 'Ottoline Marr']],
  [' TOME ', ['Tomé Silva', 'Ana Tomé']],
  ['si to', ['Tomé Silva']],
  ['depot', ['Ana Tomé']],
])('%j finds %j', (search, names) => {
  const people = ['Tomas Ek', 'Ana Tomé', 'Ottoline Marr', 'Tomé Silva'];
  const othersOf = (name: string) => (name.startsWith('Ana') ? 'depot@tarnfield.com' : undefined);
  expect(findNamed(people, search, (name) => name, othersOf)).toEqual(names);
});

it.each([
  ["o'hara & sons", 'O’Hara & Søns'],
  ['"grey" 2-3', 'The “grey” folder, 2–3 pages'],
])('%j finds what a telephone or an office program has written: %s', (search, text) => {
  expect(holdsWords(text, search)).toBe(true);
});
