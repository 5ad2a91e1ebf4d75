/*
 * Checks the Markdown reader in three steps: marks within a line, the division into blocks, and
 * the tabs of code.
 */
import { expect, it } from 'vitest';
import { linesOfCode, parseMarkdownBlocks, parseMarkdownInline } from './markdown';

/**
 * The runs expected of text without marks: a single one, even for empty text.
 */
const plain = (text: string) => [{ text }];

// Marks between figures or inside a name stay text. An escaped sign loses its backslash and
// becomes a run of its own, while the double backslash before `office` is kept.
it.each([
  ['', plain('')],
  [
    '**a** and *b* and `c` [site](x) ![plan](y)',
    [
      { text: 'a', bold: true },
      { text: ' and ' },
      { text: 'b', italic: true },
      { text: ' and ' },
      { text: 'c', code: true },
      { text: ' ' },
      { text: 'site (x)' },
      { text: ' ' },
      { text: 'plan (y)' },
    ],
  ],
  ['__a__ _b_', [{ text: 'a', bold: true }, { text: ' ' }, { text: 'b', italic: true }]],
  ['see file_name_v2.txt, 60*40*20 and 2 * 3 * 4', plain('see file_name_v2.txt, 60*40*20 and 2 * 3 * 4')],
  ['3\\*45 at \\\\office', [{ text: '3' }, { text: '*' }, { text: '45 at \\\\office' }]],
])('reads the forms of text in %j', (text, runs) => {
  expect(parseMarkdownInline(text)).toEqual(runs);
});

const inlines = plain('a');

// A tab counts as two blanks and two blanks make a level, so `\t  - a` is at level 2; ten blanks
// would give 5 but stop at 3. A fence that never closes takes the rest of the text, and a row
// without a separator below it remains a paragraph.
it.each([
  [
    '## a\r\nb\r\n c',
    [
      { type: 'heading', level: 2, inlines },
      { type: 'paragraph', inlines: plain('b\nc') },
    ],
  ],
  ['#a', [{ type: 'paragraph', inlines: plain('#a') }]],
  ['Tower Lane 3  \nKessock\\\na', [{ type: 'paragraph', inlines: plain('Tower Lane 3\nKessock\na') }]],
  ['a\n---', [{ type: 'paragraph', inlines }, { type: 'rule' }]],
  ['\t  - a', [{ type: 'bullet', level: 2, inlines }]],
  ['          3) a', [{ type: 'number', level: 3, n: 3, inlines }]],
  ['```ts\n\tx\n\n# y', [{ type: 'code', text: '\tx\n\n# y' }]],
  [
    '```\nx\n```\na',
    [
      { type: 'code', text: 'x' },
      { type: 'paragraph', inlines },
    ],
  ],
  ['```a```\nb', [{ type: 'paragraph', inlines: [{ text: 'a', code: true }, { text: '\nb' }] }]],
  ['| a |\nb', [{ type: 'paragraph', inlines: plain('| a |\nb') }]],
  [
    '| a | b |\n|:--|--|\n| a |\n- a',
    [
      { type: 'table', header: [inlines, plain('b')], rows: [[inlines]] },
      { type: 'bullet', level: 0, inlines },
    ],
  ],
  ['| a \\| b<br>c |\n|--|', [{ type: 'table', header: [plain('a | b\nc')], rows: [] }]],
])('reads the blocks of %j', (markdown, blocks) => {
  expect(parseMarkdownBlocks(markdown)).toEqual(blocks);
});

it('keeps the indentation of code where there are no tabs', () => {
  // Tabs reach to the next multiple of four: after `    y`, five characters long, three blanks
  // lead to column 8.
  expect(linesOfCode('\tx\n  \ty\tz')).toEqual(['    x', '    y   z']);
});
