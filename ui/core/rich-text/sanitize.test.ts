/*
 * Pins the exact string that sanitizeSummaryHtml gives for each markup, so that a change in
 * escaping, in the order of attributes or in the handling of tags shows.
 */
import { expect, it } from 'vitest';
import { sanitizeSummaryHtml } from './sanitize';

// The HTML parser puts bare rows into a tbody. Behind a thead that tbody brings the line break
// before "M6"; its first row has no sibling in front and adds none, while the row of "M8" brings
// its own.
it.each([
  ['<ol start="31" type="a"><li>December</li></ol>', '<ol start="31"><li>December</li></ol>'],
  ['<p class="a" style="color:red" onclick="x()">Hi</p>', '<p class="a">Hi</p>'],
  [
    '<DIV><B>Loud</B><BR>5 &lt; 6 &amp; "so" 1/2</DIV>',
    '<div><b>Loud</b><br />5 &lt; 6 &amp; &quot;so&quot; 1&#x2F;2</div>',
  ],
  ['<p>Seen<img src=x onerror=alert(1)><script>alert(2)</script><!-- aside --></p>', '<p>Seenalert(2)</p>'],
  ['<table><tr><td>One</td></tr></table>', 'One'],
  [
    '<table><thead><tr><th>Item</th><th>Pieces</th></tr></thead><tr><th>M6</th><td>12</td></tr><tr><td>M8</td><td>3</td></tr></table>',
    'Item Pieces<br />M6 12<br />M8 3',
  ],
  ['<svg><a xlink:href="javascript:alert(1)"><text>Three</text></a></svg>', '<a>Three</a>'],
  [
    '<a href="https://a.test/" rel="opener" target="_blank">A</a>',
    '<a rel="noopener noreferrer" href="https:&#x2F;&#x2F;a.test&#x2F;" target="_blank">A</a>',
  ],
  ['<a href="#note" rel="help">B</a>', '<a href="#note" rel="help">B</a>'],
  ['<a href=" \u0001JavaScript:alert(1)">C</a>', '<a href="#">C</a>'],
  ['<a href="java\n\tscript:alert(1)">D</a>', '<a href="#">D</a>'],
  ['<a href="data:text/html,x">E</a>', '<a href="#">E</a>'],
  ['', ''],
  [null, ''],
])('%j becomes %j', (html, safe) => {
  expect(sanitizeSummaryHtml(html)).toBe(safe);
});
