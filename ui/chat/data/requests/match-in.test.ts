/*
 * Runs matchIn over a table of found messages, each with a query and the three pieces expected of
 * it: what stands before the match, the match as the text writes it, and the rest.
 */
import { expect, test } from 'vitest';
import { matchIn } from './match-in';

/**
 * "bracket" begins at 62, and 62 - 24 = 38 is a space, so the piece before it starts at 39, with
 * "at".
 */
const LONG = 'The post is straight, the water stands at 1.42 m, and the old bracket still fits.';

// The last row has no space in the 24 characters before the match, so there the cut falls inside
// the word.
test.each([
  [{ message: 'Amber is right.' }, 'AMBER', ['', 'Amber', ' is right.']],
  [{ message: LONG }, 'bracket', ['…at 1.42 m, and the old ', 'bracket', ' still fits.']],
  [{ message: LONG, search_highlight: 'post' }, 'posts', ['The ', 'post', LONG.slice(8)]],
  [{ message: LONG, search_highlight: { snippet: 'post' } }, 'posts', ['The ', 'post', LONG.slice(8)]],
  [
    { message: '@103 and @9 know', mentions_data: [{ employee: { id: 103, name: 'Owen' } }] },
    'know',
    ['@Owen and @mention ', 'know', ''],
  ],
  [{ message: 'It costs **1 490 kr** a day' }, 'costs 1 490', ['It ', 'costs 1 490', ' kr a day']],
  [{ message: 'Lunch @12:30' }, 'lunch', ['', 'Lunch', ' @12:30']],
  [{ message: undefined, file_name: 'crane-offer.pdf' }, 'crane', ['', 'crane', '-offer.pdf']],
  [{ message: 'Nothing alike' }, 'gauge', ['Nothing alike', '', '']],
  [
    { message: `${'a'.repeat(3000)}gauge ${'water '.repeat(300)}` },
    'gauge',
    [`…${'a'.repeat(24)}`, 'gauge', `${' water'.repeat(22)}…`],
  ],
])('%o is shown for %j with what matched', (result, query, line) => {
  expect(matchIn({ id: 1, ...result }, query)).toEqual(line);
});
