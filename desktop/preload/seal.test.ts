/*
 * Checks that sealed text is unreadable without its key, and that text without the mark comes back
 * as it is.
 */
import { expect, it } from 'vitest';
import { sealWith } from './seal';

const KEY = '0123456789abcdef'.repeat(4);

it('keeps a text so that only the same key opens it', () => {
  const [session, next] = [sealWith(KEY), sealWith(KEY.replaceAll('0', '1'))];
  // The empty text must not be mistaken for a failure, and the long one needs more than one part.
  for (const text of ['12|secretly', '', '{"İnes secretly": "🚀"}'.repeat(5000)]) {
    const sealed = session.seal(text);
    expect(sealed).not.toContain('secretly');
    // Cut to 20 letters, it has 13 bytes after the mark, less than the nonce of 24.
    expect([session.unseal(sealed), next.unseal(sealed), next.unseal(sealed.slice(0, 20))]).toEqual([
      text,
      null,
      null,
    ]);
  }
});

it('returns a text that was kept before there was a key', () => {
  expect(sealWith(KEY).unseal('12|kept before')).toBe('12|kept before');
});
