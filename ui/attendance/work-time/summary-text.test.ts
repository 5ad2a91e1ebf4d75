/*
 * Compares the exact markup made from small drafts, for single lines and for whole texts.
 */
import { expect, it } from 'vitest';
import { inlineMarkdownToHtml, markdownToSummaryHtml } from './summary-text';

// A star before a space, as in "2 * 3", opens nothing.
it.each([
  ['a **b c** d', 'a <strong>b c</strong> d'],
  ['*a* b *c d*', '<em>a</em> b <em>c d</em>'],
  ['**a** and *b*', '<strong>a</strong> and <em>b</em>'],
  ['<b onclick="x"> & 2 * 3', '&lt;b onclick="x"&gt; &amp; 2 * 3'],
])('writes %j as markup', (markdown, html) => {
  expect(inlineMarkdownToHtml(markdown)).toBe(html);
});

it('turns a draft into paragraphs and lists', () => {
  // The quote sign goes first, so both bullets join in one list. Numbered lines stay paragraphs.
  const draft = '> Done:\r\n> - Fixed **login**\n* *Wrote* tests\n\n1. Next\n• Last';
  expect(markdownToSummaryHtml(draft)).toBe(
    [
      '<p>Done:</p>',
      '<ul><li>Fixed <strong>login</strong></li><li><em>Wrote</em> tests</li></ul>',
      '<p><br></p>',
      '<p>1. Next</p>',
      '<ul><li>Last</li></ul>',
    ].join(''),
  );
});

it('keeps what stands below an entry there', () => {
  // Indents of 0, 2, 4, 2 and 0 put "lid" beside "pump", under Owen.
  expect(markdownToSummaryHtml('- Owen\n  - pump\n    - seal\n  - lid\n- Hana')).toBe(
    '<ul><li>Owen<ul><li>pump<ul><li>seal</li></ul></li><li>lid</li></ul></li><li>Hana</li></ul>',
  );
});
