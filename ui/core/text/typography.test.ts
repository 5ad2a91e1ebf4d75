import { expect, it } from 'vitest';
import { normalizeTypography } from './index';

it.each([
  ['ready \u2014 go, pages 3\u20135, \u22124 \u00b0C', 'ready - go, pages 3-5, -4 \u00b0C'],
  ['\u201cIt\u2019s fine\u201d, 6\u2032 2\u2033', `"It's fine", 6' 2"`],
  ['a \u2192 b \u2194 c \u21d2 d \u2190 e \u2191\u2193', 'a -> b <-> c => d <- e ^v'],
  ['wait\u2026', 'wait...'],
  ['\u2022 10\u00a0kg \u00b7 1\u20442', '- 10 kg - 1/2'],
  ['\ufeffzero\u200bwidth\u200c', 'zerowidth'],
  ['\u{1f469}\u200d\u{1f680} stays', '\u{1f469}\u200d\u{1f680} stays'],
  [' two  blanks\r\nand a line ', ' two  blanks\r\nand a line '],
])('writes %j as %j', (typed, sent) => {
  expect(normalizeTypography(typed)).toBe(sent);
});

it('gives the empty text for what is not a text', () => {
  expect([undefined, null, 42, ''].map(normalizeTypography)).toEqual(['', '', '', '']);
});
