/*
 * Gives hiddenTarget the text and the address of a link, and expects the place it leads to where
 * the text seems to name another, or undefined where it misleads nobody. Even a text that equals
 * its address can mislead, by a name before an "@" or by letters of two alphabets.
 */
import { expect, it } from 'vitest';
import { hiddenTarget } from './link-target';

it.each([
  ['https://bank.test/login', 'https://evil.test', 'evil.test'],
  ['www.bank.test', 'https://bank.test.evil.test/', 'bank.test.evil.test'],
  ['bank.test', 'https://evil.test/bank.test', 'evil.test'],
  ['https://bank.test', 'https://bank.test@evil.test/', 'evil.test'],
  ['https://bank.test@evil.test/', 'https://bank.test@evil.test/', 'evil.test'],
  ['https://bank.test/login.html', 'https://evil.test', 'evil.test'],
  ['Sign in at bank.test, please', 'https://evil.test', 'evil.test'],
  ['b\u200bank.test', 'https://evil.test', 'evil.test'],
  ['\u202etset.knab', 'https://evil.test', 'evil.test'],
  ['bank\u2024test', 'https://evil.test', 'evil.test'],
  ['https://evil.test/bank.test', 'https://evil.test/bank.test', undefined],
  ['the docs/config.yaml of today', 'https://files.test', undefined],
  ['ines@bank.test', 'mailto:ines@evil.test', 'ines@evil.test'],
  ['ines@bank.test', 'mailto:ines@bank.test', undefined],
  ['https://www.bank.test/a', 'bank.test/b', undefined],
  ['www.a.testhttps://b.test', 'www.a.testhttps://b.test', undefined],
  ['Open the plan', 'https://evil.test', undefined],
  ['readme.md', 'https://files.test/readme.md', undefined],
  ['v1.2', 'https://files.test', undefined],
  ['https://b\u0430nk.test', 'https://b\u0430nk.test', 'xn--bnk-6cd.test'],
  [
    'https://bank.test\u2044a.evil.test',
    'https://bank.test\u2044a.evil.test',
    'bank.xn--testa-g33b.evil.test',
  ],
  ['https://münchen.test', 'https://münchen.test', undefined],
  ['https://банк.test', 'https://банк.test', undefined],
])('of a link with the text %j to %j is said: %s', (text, address, target) => {
  expect(hiddenTarget(text, address)).toBe(target);
});
