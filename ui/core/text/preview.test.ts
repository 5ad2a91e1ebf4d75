/*
 * Checks how previewOf turns HTML into one line and where it cuts a long one.
 */
import { expect, it } from 'vitest';
import { previewOf } from './index';

const words = (length: number) => 'word '.repeat(40).slice(0, length);

// The cut goes back to a blank only behind position 84, which is 0.6 * 140: after 84 letters the
// next word is cut, after 85 it is dropped.
it.each([
  ['<p>Tea&nbsp;&amp;\n biscuits</p><p>at &lt;four&gt;</p>', 'Tea & biscuits at <four>'],
  ['In the <strong>kitchen</strong>, <br/>at <a href="/four">four</a>.', 'In the kitchen, at four.'],
  ['x'.repeat(140), 'x'.repeat(140)],
  ['x'.repeat(141), `${'x'.repeat(140)}…`],
  [`${words(149)}`, `${words(139)}…`],
  [`${'x'.repeat(84)} ${'y'.repeat(60)}`, `${'x'.repeat(84)} ${'y'.repeat(55)}…`],
  [`${'x'.repeat(85)} ${'y'.repeat(60)}`, `${'x'.repeat(85)}…`],
  [`${'x'.repeat(130)}, - ${'y'.repeat(20)}`, `${'x'.repeat(130)}…`],
])('%s begins with %s', (html, preview) => {
  expect(previewOf(html)).toBe(preview);
});
