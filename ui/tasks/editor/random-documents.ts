/** Documents as nobody would think of, for the tests: the same ones for the same seed. */

import { Node, type Schema } from '@tiptap/pm/model';
import { pick, type Random, several } from '../../core/text/random';

/**
 * Text that could be taken for Markdown once it is written out. The blanks around addresses keep
 * neighbouring words from becoming part of them.
 */
const WORDS = [
  ...[
    'plan',
    'the week',
    'Größe',
    '🎉',
    'a_b_c',
    '2 * 3',
    'C #',
    '&copy',
    '.',
    ',',
    ':',
    '(',
    ')',
    '"',
    '!',
    '+',
  ],
  ...[
    '__init__',
    '*star',
    '**',
    '_',
    '~~',
    '~',
    '`',
    '```',
    '\\',
    '|',
    '](',
    '[x]',
    '[a](b)',
    '<b>',
    '&amp;',
    '&#35;',
  ],
  ...['2024. A year', '1)', '- dash', '# sign', '> quote', '---', '===', ' www.a.test ', ' ines@a.test '],
  ...[' https://a.test/a_b ', ' <https://a.test> '],
];
/**
 * Lines for code blocks. Three backticks or tildes look like the end of a fence there, and the
 * empty one gives blank lines.
 */
const CODE = ['', '  x', '\ty', '```', '~~~', '- a', 'b  ', '<b>&amp;', '`', '# c'];
const MARKS = ['bold', 'italic', 'strike', 'code'].map((type) => ({ type }));
const ADDRESSES = [
  'https://a.test/x',
  'https://a.test/a b)',
  '/tasks?x=1',
  'https://a.test/(x)_y',
  'mailto:a@b.test',
];

/**
 * The empty one lets words grow together: "**" and "*star" become "***star".
 */
const BLANKS = [' ', ' ', ' ', '  ', ''];

/**
 * The order of the calls to random is part of the result: one call more or less changes all that
 * follows for the same seed.
 */
function textOf(random: Random): object[] {
  return several(random, 4, () => {
    if (random() < 0.1) return { type: 'hardBreak', marks: random() < 0.5 ? MARKS.slice(0, 1) : [] };
    // Each mark is drawn by itself, so they can overlap, code included. The filter returns a new
    // array, so the link pushed below never ends up in MARKS.
    const marks: object[] = MARKS.filter(() => random() < 0.2);
    if (random() < 0.1) marks.push({ type: 'link', attrs: { href: pick(random, ADDRESSES) } });
    const words = several(random, 3, () => pick(random, WORDS) + pick(random, BLANKS));
    return { type: 'text', text: words.join(''), marks };
  });
}

const paragraph = (random: Random) => ({
  type: 'paragraph',
  content: random() < 0.1 ? [] : textOf(random),
});

/**
 * An item begins with a paragraph, and other blocks can only follow it. The depth was already
 * raised by blockOf.
 */
function listOf(random: Random, depth: number): object {
  const items = several(random, 3, () => ({
    type: 'listItem',
    content: [paragraph(random), ...(random() < 0.4 ? blocksOf(random, depth) : [])],
  }));
  const type = pick(random, ['bulletList', 'orderedList']);
  // From 9 a second item is number 10, whose marker is one character wider.
  return { type, attrs: type === 'orderedList' ? { start: pick(random, [1, 1, 3, 9]) } : {}, content: items };
}

function tableOf(random: Random): object {
  // Drawn once for the whole table, so that its rows have equally many cells.
  const width = pick(random, [1, 2, 3]);
  const rows = several(random, 3, () => ({
    type: 'tableRow',
    content: Array.from({ length: width }, () => ({ type: 'tableCell', content: [paragraph(random)] })),
  }));
  return { type: 'table', content: rows };
}

function blockOf(random: Random, depth: number): object {
  // Functions, so that only the picked kind is built and draws numbers. Their order matters: the
  // first four hold no other blocks.
  const kinds = [
    () => paragraph(random),
    () => ({ type: 'heading', attrs: { level: pick(random, [1, 2, 3, 4]) }, content: textOf(random) }),
    () => ({ type: 'horizontalRule' }),
    () => {
      const text = several(random, 5, () => pick(random, CODE)).join('\n');
      const attrs = { language: pick(random, [null, 'js', 'c++']) };
      // ProseMirror refuses a text node without text, so empty code has no content at all.
      return { type: 'codeBlock', attrs, content: text ? [{ type: 'text', text }] : [] };
    },
    () => tableOf(random),
    () => listOf(random, depth + 1),
    () => ({ type: 'blockquote', content: blocksOf(random, depth + 1) }),
  ];
  // This ends the recursion: lists and quotations pass on depth + 1, and from 3 on only the first
  // four kinds are left. A new kind that holds blocks belongs behind them.
  return pick(random, depth > 2 ? kinds.slice(0, 4) : kinds)();
}

const blocksOf = (random: Random, depth: number): object[] =>
  several(random, 3, () => blockOf(random, depth));

/**
 * The schema has to know each type and mark named above, or fromJSON throws.
 */
export const randomDocument = (schema: Schema, random: Random): Node =>
  Node.fromJSON(schema, { type: 'doc', content: blocksOf(random, 0) });

/**
 * Joined with nothing between them, so a sign such as "- " begins a list only where a line happens
 * to start, and a fence may stay open to the end.
 */
const PIECES = [
  ...[
    '\n',
    '\n',
    '\n\n',
    '    ',
    '  ',
    ' ',
    '\t',
    '- ',
    '* ',
    '1. ',
    '2) ',
    '> ',
    '# ',
    '---',
    '\n===\n',
    '- [x] ',
  ],
  ...[
    '```',
    '```js\n',
    '~~~\n',
    '| a | b |\n| --- | :-: |\n| c |',
    '|',
    '**',
    '*',
    '_',
    '__',
    '~~',
    '`',
    '``',
    '\\',
  ],
  ...[
    '[a](b "t")',
    '![p](q)',
    '[r][s]',
    '[s]: http://a.test',
    '<b>',
    '</b>',
    '<!-- c -->',
    '&amp;',
    'word',
    'two words',
  ],
];

/** Markdown as it comes from elsewhere, well formed or not. */
export const randomMarkdown = (random: Random): string =>
  several(random, 14, () => pick(random, PIECES)).join('');
