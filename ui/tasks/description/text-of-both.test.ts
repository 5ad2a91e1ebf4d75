/*
 * Checks the merging of two edits that start from one earlier text. Each row holds mine, theirs
 * and the expected result, and one test body runs them all. Edits of different lines are both
 * kept, the same edit counts once, and differing edits of one line give undefined.
 */
import { expect, test } from 'vitest';
import { textOfBoth } from './text-of-both';

/**
 * Rows edit this with `replace`, which returns the text unchanged when nothing matches, so
 * rewording it can silently take a row's edit away.
 */
const ORDER = 'Card A6\n\n- names\n- date\n- paper\n\nPrice: 258';

// A row without a fifth entry starts from ORDER. Where both add at one place, theirs comes first:
// "Paid: 100", then my "Die: 6 days".
test.each([
  [
    'two paragraphs',
    ORDER.replace('A6', 'A5'),
    ORDER.replace('258', '306'),
    'Card A5\n\n- names\n- date\n- paper\n\nPrice: 306',
  ],
  [
    'two entries of a list',
    ORDER.replace('date', 'date: 17/4'),
    ORDER.replace('paper', 'paper: cotton'),
    'Card A6\n\n- names\n- date: 17/4\n- paper: cotton\n\nPrice: 258',
  ],
  [
    'a line that is new and one that is gone',
    `Urgent\n\n${ORDER}`,
    ORDER.replace('- names\n', ''),
    'Urgent\n\nCard A6\n\n- date\n- paper\n\nPrice: 258',
  ],
  [
    'two notes below',
    `${ORDER}\n\nDie: 6 days`,
    `${ORDER}\n\nPaid: 100`,
    `${ORDER}\n\nPaid: 100\n\nDie: 6 days`,
  ],
  [
    'the last line and a note below it',
    `${ORDER}\n\nDie: 6 days`,
    `${ORDER} + 5%`,
    `${ORDER} + 5%\n\nDie: 6 days`,
  ],
  [
    'the first line and a note above it',
    `Urgent\n\n${ORDER}`,
    ORDER.replace('A6', 'A5'),
    `Urgent\n\n${ORDER.replace('A6', 'A5')}`,
  ],
  ['another entry and a note below it', '- a\n- b', '- a\n\nNote', '- a\n- b\n\nNote', '- a'],
  ['the same', ORDER.replace('258', '306'), ORDER.replace('258', '306'), ORDER.replace('258', '306')],
  ['one line', ORDER.replace('258', '306'), ORDER.replace('258', '290'), undefined],
  [
    'one line, which is gone for one of them',
    ORDER.replace('- names\n', ''),
    ORDER.replace('names', 'names: 2'),
    undefined,
  ],
  [
    'the end, where one goes on with the other',
    `${ORDER}\n\nPaid: 100`,
    `${ORDER}\n\nPaid`,
    `${ORDER}\n\nPaid: 100`,
  ],
  [
    'between lines that are alike',
    'a\nb\nc\nd\n\n',
    'a\nc\nd\n\n\n\ne',
    'a\nb\nc\nd\n\n\n\ne',
    'a\n\nc\nd\n\n',
  ],
  ['an empty text', 'Mine', 'Theirs', undefined, ''],
])('two people have written %s', (_, mine, theirs, both, before = ORDER) => {
  expect(textOfBoth(before, mine, theirs)).toBe(both);
});
