/*
 * Pins down two steps for pasted HTML: whether it carries formatting at all, and which Markdown it
 * becomes. Both tests are tables of inputs with exact results, so blanks, line ends and invisible
 * separators count too.
 */
import { expect, test } from 'vitest';
import { hasFormattedHtml, htmlToMarkdown } from './pasted-html';

// Pictures and plain spans do not count as formatting, nor does anything inside an element with
// data-markdown. Styles count by property and value: "line-through" does as a decoration, but not
// as a color.
test.each([
  ['<meta charset="utf-8"><br><img src="a"><span>b</span>', false],
  ['<b>a</b>', true],
  ['<div data-markdown=""><b>a</b></div>', false],
  ['<a href="b">a</a>', true],
  ['<span style="font-weight: 700">a</span>', true],
  ['<span style="font-weight: 1000">a</span>', false],
  ['<span style="text-decoration-line: underline line-through">a</span>', true],
  ['<span style="text-decoration: none; color: line-through">a</span>', false],
  [undefined, false],
])('%s is formatted: %s', (html, isFormatted) => {
  expect(hasFormattedHtml(html)).toBe(isFormatted);
});

// Blanks move out of the marks, and an empty list entry uses up no number. Table cells hold one
// line, so their blocks and lists are run together and "|" is escaped. A colspan of 9 adds just
// one column where the other rows have three, and a rowspan leaves an empty cell below. The input
// named "childNodes" hides the form's own property of that name, yet its text must still be found.
test.each([
  ['<p>The <b>gauge</b>\n   is <i> </i>up</p>', 'The **gauge** is up'],
  ['<p>a</p><p> </p><div>b<br>c</div>', 'a\n\nb  \nc'],
  [
    '<span style="font-weight:700; font-style:italic; text-decoration: line-through"> a </span>b',
    ' ***~~a~~*** b',
  ],
  ['<a href="https://a.b">https://a.b</a> <a href="c">d_e</a> <a>f</a>', 'https://a.b [d_e](c) f'],
  ['<ol><li>a</li><li> </li><li>b<ul><li>c</li><li>d</li></ul></li></ol>', '1. a\n2. b - c - d'],
  ['<h2>a</h2><pre>b *\n  <b>c</b>\n\n</pre>', '## a\n\n```\nb *\n  **c**\n```'],
  ['<blockquote><p>a</p>b <code>c`_d</code></blockquote><!-- e -->', '> a\n> b `c_d`'],
  [
    '<table><tr><th>Gauge</th><th>Level</th></tr><tr><td><p>No.</p><p>7</p></td><td>1|<br>2</td></tr><tr><td>8</td></tr></table>',
    '| Gauge | Level |  \n| --- | --- |  \n| No. \u20637 | 1\\| \u20632 |  \n| 8 | |',
  ],
  ['<table><tr><td>Tarn</td><td>1.4</td></tr></table>', '| Tarn | 1.4 |'],
  [
    '<table><tr><td>Sale</td><td><ol start="2"><li>Sign</li><li><p>Pay</p></li></ol></td></tr></table>',
    '| Sale | 2. Sign 3. Pay |',
  ],
  [
    '<table><tr><td><h3>Tarn</h3>Oak<ul><li>1<ul><li>4</li></ul></li></ul></td><td>m</td></tr></table>',
    '| Tarn Oak 1 4 | m |',
  ],
  [
    '<table><tr><th colspan="2">Unit</th><th colspan="9">Price</th></tr><tr><td rowspan="2">Length</td><td>m</td><td>1</td></tr><tr><td>ft</td><td>2</td></tr></table>',
    '| Unit | | Price |  \n| --- | --- | --- |  \n| Length | m | 1 |  \n| | ft | 2 |',
  ],
  ['<table><tr><td><table><tr><td>a</td></tr></table></td><td><b>b</b></td></tr></table>', 'a\n\n**b**'],
  ['2 * 3 #4 (five)', '2 * 3 #4 (five)'],
  ['<form><input name="childNodes">a</form>', 'a'],
  [' ', ''],
])('%s is pasted as %j', (html, text) => {
  expect(htmlToMarkdown(html)).toBe(text);
});
