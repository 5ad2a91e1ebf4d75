/*
 * Checks which mentions are found in a text, in their order, and that look-alikes such as mail
 * addresses are passed over.
 */
import { expect, test } from 'vitest';
import { mentionsIn } from './mentions';

test.each([
  ['@101 and @all, please', [101, 'all']],
  ['(@101)', [101]],
  ['name@163.com, @2pm, https://maps.example/@101,12z, @everyone', []],
])('%s mentions %o', (text, expected) => {
  expect(mentionsIn(text).map(({ who }) => who)).toEqual(expected);
});
