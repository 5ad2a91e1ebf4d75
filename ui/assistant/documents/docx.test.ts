/*
 * Checks the Word export at two depths. Most cases read the body's XML as a string through
 * `bodyOf`, which needs no packing. Those about the parts and the starting numbers of lists go
 * through `buildDocx` and unzip its result.
 */
import { strFromU8, unzipSync } from 'fflate';
import { expect, it } from 'vitest';
import { buildDocx, buildDocxBody } from './docx';
import { parseMarkdownBlocks } from './markdown';

/**
 * The title `Plan` appears only where the Markdown has none, so some cases begin with `# x` to
 * keep it out of the way.
 */
const bodyOf = (markdown: string) => buildDocxBody(parseMarkdownBlocks(markdown), 'Plan');

it('packs the parts of a Word document, each of them XML', async () => {
  // The two control characters are forbidden in XML even as references. Were they kept, the parser
  // below would report an error.
  const file = await buildDocx({
    title: 'Q3 <draft>\u0007',
    markdown: 'Costs & "more"\n\n```\na\u0001b\n```',
  });
  const parts = unzipSync(new Uint8Array(await file.arrayBuffer()));
  expect(Object.keys(parts)).toEqual([
    '[Content_Types].xml',
    '_rels/.rels',
    'word/_rels/document.xml.rels',
    'word/styles.xml',
    'word/numbering.xml',
    'word/document.xml',
  ]);
  for (const part of Object.values(parts)) {
    const read = new DOMParser().parseFromString(strFromU8(part), 'application/xml');
    expect(read.querySelector('parsererror')).toBeNull();
  }
  const text = strFromU8(parts['word/document.xml'] as Uint8Array);
  expect(text).toContain('Q3 &lt;draft&gt;</w:t>');
  expect(text).toContain('Costs &amp; &quot;more&quot;</w:t>');
  expect(text).toContain('>ab</w:t>');
});

it('adds a title where the text begins without one', () => {
  const title = '<w:pStyle w:val="Title"/>';
  expect(bodyOf('# Mine')).not.toContain('Plan');
  expect(bodyOf('# Mine')).toContain(title);
  // A heading of level 2 is no title, so `Plan` goes in front and the heading itself becomes
  // `Heading1`.
  expect(bodyOf('## Mine')).toMatch(new RegExp(`^<w:p><w:pPr>${title}.*Plan.*Heading1.*Mine`));
});

it('leaves the lines of an address where they are', () => {
  expect(bodyOf('Lane 3\nKessock')).toContain('Lane 3</w:t><w:br/><w:t xml:space="preserve">Kessock</w:t>');
});

it('numbers items, writes code line by line and marks the head of a table', () => {
  // Bullets share numbering 1, so the first numbered list has 2.
  expect(bodyOf('# x\n3. a\n  - b')).toMatch(
    /<w:ilvl w:val="0"\/><w:numId w:val="2"\/>.*<w:ilvl w:val="1"\/><w:numId w:val="1"\/>/,
  );
  expect(bodyOf('```\n\ta\nb\n```').match(/w:fill="F3F4F6"/g)).toHaveLength(2);
  expect(bodyOf('```\n\ta\n```')).toContain('<w:t xml:space="preserve">    a</w:t>');
  const table = bodyOf('| **a** | `b` |\n|--|--|\n| c |');
  // One bold mark for each of the two header cells: the one already bold in the text doesn't get a
  // second.
  expect(table.match(/<w:b\/>/g)).toHaveLength(2);
  expect(table.match(/<w:tr>/g)).toHaveLength(2);
});

// The digits are the numbering of each item in turn. In the first case `2. d` carries on after the
// code, as 2 is the number due. In the second, the repeated 1 stays in its list, while 12 and 14
// each begin another.
it.each([
  ['1. a\n2. b\n\nThen:\n\n1. c\n\n```\nx\n```\n\n2. d', '2233', '1 1'],
  ['1. a\n1. b\n12. May: c\n14. May: d', '2234', '1 12 14'],
])('begins each numbered list of %j with its own first number', async (markdown, lists, firstNumbers) => {
  expect(
    bodyOf(markdown)
      .match(/(?<=numId w:val=")\d/g)
      ?.join(''),
  ).toBe(lists);
  const parts = unzipSync(new Uint8Array(await (await buildDocx({ title: 'Plan', markdown })).arrayBuffer()));
  const numbering = strFromU8(parts['word/numbering.xml'] as Uint8Array);
  expect(numbering.match(/(?<=startOverride w:val=")\d+/g)?.join(' ')).toBe(firstNumbers);
});

it('turns paragraphs of Urdu to the right', () => {
  expect(bodyOf('# x\nیہ Word ہے')).toContain('<w:pPr><w:bidi/></w:pPr><w:r><w:rPr><w:rtl/></w:rPr>');
  expect(bodyOf('# x\nWord یہ')).not.toContain('bidi');
});
