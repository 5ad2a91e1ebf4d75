import type { Node } from '@tiptap/pm/model';
import { DOMParser } from '@tiptap/pm/model';
import { getSchema } from '@tiptap/react';
import { StarterKit } from '@tiptap/starter-kit';
import { describe, expect, it } from 'vitest';
import { randomFrom } from '../../core/text/random';
import { fromLooseMarkdown } from './loose';
import { randomDocument, randomMarkdown } from './random-documents';
import { descriptionMarkdownToHtml } from './read-markdown';
import { DESCRIPTION_KIT, DESCRIPTION_NODES } from './schema';
import { countCodePoints } from './too-long';
import { editorToMarkdown } from './write-markdown';

const schema = getSchema([StarterKit.configure(DESCRIPTION_KIT), ...DESCRIPTION_NODES]);

const page = document.createElement('div');
function load(markdown: string): Node {
  page.innerHTML = descriptionMarkdownToHtml(markdown);
  return DOMParser.fromSchema(schema).parse(page, { preserveWhitespace: true });
}

const wordsOf = (doc: Node): string => doc.textBetween(0, doc.content.size, ' ', ' ').replace(/\s+/g, '');

describe('what was saved is loaded and saved again character by character, without losing a word', () => {
  const expectToStay = (doc: Node) => {
    const saved = editorToMarkdown(doc);
    const loaded = load(saved);
    expect(wordsOf(loaded)).toBe(wordsOf(doc));
    expect(editorToMarkdown(loaded)).toBe(saved);
  };
  const hundreds = Array.from({ length: 10 }, (_, hundred) => hundred * 100);

  it.each(hundreds)('for a hundred random documents, from number %i on', (first) => {
    for (let seed = first; seed < first + 100; seed += 1)
      expectToStay(randomDocument(schema, randomFrom(seed * 7919)));
  });

  it.each(hundreds)('for a hundred texts from elsewhere, from number %i on', (first) => {
    for (let seed = first; seed < first + 100; seed += 1)
      expectToStay(load(randomMarkdown(randomFrom(seed * 104_729))));
  });

  it.each([
    'Two words  and  more blanks',
    '**one** *two* ~~three~~ `four` ***five*** `a`b',
    '**a**  \n**b**',
    '**a  \nb**  \n\\\nc',
    '2 * 3 * 4, snake_case_name, [x], <div>, &copy and #1',
    '\\_\\_init\\_\\_',
    '2024\\. A year',
    '- [x] done\n- [ ] open',
    '- a\n  - b\n    1. c\n- d',
    '- one\n\n  two\n- three',
    '10. a\n    - b\n11. c',
    '- a\n\n* b',
    '> a\n>\n> b',
    '```js\nconst a = `x`;\n\n\n\nb\n```',
    '- a\n  ```\n  x\n  \n  \ty\n  ```',
    '````\n```\n````',
    '``a`b``',
    '| a | b |\n| --- | --- |\n| `x\\|y` | **z** |',
    '**see [docs](https://a.test/x "Title") now**',
    'See https://a.test/x_y_z, or www.a.test.',
    '[a b](https://a.test/x%20y%29) [`c`](https://a.test/x_(y))',
    '# One *two*\n\n#### Four\n\n---\n\nC #',
    '**a***b* **a*b*** ~~a~~**b**',
    '**Note:**&#116;ext',
    'One **two *three*** *four*, [see **this**](https://a.test/x) **and that**',
  ])('for %j', (markdown) => {
    expect(editorToMarkdown(load(markdown))).toBe(markdown);
  });
});

it.each([
  ['  \n ', ''],
  ['**one**\n*two*', '**one** *two*'],
  ['##### Five', 'Five'],
  ['* a\n* b', '- a\n- b'],
  ['```lua title\nx\n\n```', '```lua\nx\n```'],
  ['| a |\n|---|\n| b | c |', '| a |\n| --- |\n| b |'],
  ['[x](javascript:alert(1))', 'x'],
  ['[https://a.test/*](https://a.test/*)', 'https://a.test/*'],
  ['![Plan](https://a.test/plan.png)', '[Plan](https://a.test/plan.png)'],
])('reads %j and writes %j', (markdown, written) => {
  expect(editorToMarkdown(load(markdown))).toBe(written);
});

const text = (words: string, ...marks: string[]) => ({
  type: 'text',
  text: words,
  marks: marks.map((type) => ({ type })),
});
const paragraph = (...content: object[]) => ({ type: 'paragraph', content });
const cell = (...content: object[]) => ({ type: 'tableCell', content });
const wordCell = (word: string, attrs: object = {}) => ({ ...cell(paragraph(text(word))), attrs });

it.each([
  ['blanks outside of marks', paragraph(text('a'), text(' b ', 'bold'), text('c')), 'a **b** c'],
  [
    'each line of a heading as one',
    { type: 'heading', attrs: { level: 2 }, content: [text('a'), { type: 'hardBreak' }, text('b')] },
    '## a\n\n## b',
  ],
  ['no break at the end', paragraph(text('a'), { type: 'hardBreak' }), 'a'],
  [
    'rows as wide as the widest, and the lines of a cell',
    {
      type: 'table',
      content: [
        { type: 'tableRow', content: [cell(paragraph(text('a|b')))] },
        {
          type: 'tableRow',
          content: [
            cell(paragraph(text('c'), { type: 'hardBreak' }, text('d')), paragraph(text('e')), {
              type: 'codeBlock',
              content: [text('f\ng')],
            }),
            cell(paragraph()),
          ],
        },
      ],
    },
    '| a\\|b |   |\n| --- | --- |\n| c \u2063d \u2063e \u2063f \u2063g |   |',
  ],
  [
    'the numbers of steps in a cell',
    {
      type: 'table',
      content: [
        {
          type: 'tableRow',
          content: [
            cell({
              type: 'orderedList',
              attrs: { start: 2 },
              content: ['Sign', 'Pay'].map((step) => ({
                type: 'listItem',
                content: [paragraph(text(step, 'bold'))],
              })),
            }),
          ],
        },
      ],
    },
    '| 2. **Sign** \u20633. **Pay** |\n| --- |',
  ],
  [
    'each cell in its column, also behind and below merged ones',
    {
      type: 'table',
      content: [
        [wordCell('Unit', { colspan: 2 }), wordCell('Price')],
        [wordCell('Length', { rowspan: 2 }), wordCell('m'), wordCell('1')],
        [wordCell('ft'), wordCell('2')],
      ].map((content) => ({ type: 'tableRow', content })),
    },
    '| Unit |   | Price |\n| --- | --- | --- |\n| Length | m | 1 |\n|   | ft | 2 |',
  ],
])('writes %s', (_, block, written) => {
  expect(editorToMarkdown(schema.nodeFromJSON({ type: 'doc', content: [paragraph(), block] }))).toBe(written);
});

describe('what the assistant writes is read as it looks', () => {
  it.each([
    ['Mon: Lea\n+49 761\n\n1. key\n2. code', 'Mon: Lea\n+49 761\nkey\ncode'],
    ['Go on with\n2. wire\n3. test', 'Go on with\nwire\ntest'],
    ['60*40*20 in \\\\files\\plans', '60*40*20 in \\\\files\\plans'],
    ['```\n2*3\n\\\\files\n```\n`2*3`\n# b\nc', '2*3\n\\\\files\n2*3\nb\nc'],
  ])('%j', (written, shown) => {
    const doc = load(fromLooseMarkdown(written));
    expect(doc.textBetween(0, doc.content.size, '\n', '\n')).toBe(shown);
  });

  it('also where it repeats what stood there', () => {
    for (let seed = 0; seed < 300; seed += 1) {
      const saved = editorToMarkdown(randomDocument(schema, randomFrom(seed * 7919)));
      expect(editorToMarkdown(load(fromLooseMarkdown(saved)))).toBe(saved);
    }
  });
});

it('counts an emoji as one', () => expect(countCodePoints('a🎉')).toBe(2));
