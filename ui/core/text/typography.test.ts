/*
 * Checks that normalizeTypography takes out only the two direction overrides, keeps other unseen
 * signs, and gives an empty text for what is no string.
 */
import { expect, it } from 'vitest';
import { normalizeTypography } from './index';

it('sends a text as it was written, but for what turns its letters unseen', () => {
  const text = ' “Sales” ↓ 5% – it’s 10\u00a0kg…\r\nمی\u200cخواهم \u200fשלום 👩\u200d🚀 ';
  expect(normalizeTypography(text)).toBe(text);
  expect(normalizeTypography('invoice_\u202efdp.exe\u202d!')).toBe('invoice_fdp.exe!');
  expect([undefined, null, 42, ''].map(normalizeTypography)).toEqual(['', '', '', '']);
});
