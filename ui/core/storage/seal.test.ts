/*
 * Checks through `local` that the session token is stored encrypted under the desktop's storage
 * key, and reads as absent once that key is changed or gone.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { DesktopBridge } from '../../../bridge';
import { SESSION } from './keys';
import { local } from './local';

/**
 * 64 hex digits make the 32 bytes that XChaCha20-Poly1305 takes as its key.
 */
const KEY = '0123456789abcdef'.repeat(4);
const signInWith = (storageKey: string) => {
  window.rivive = { storageKey } as DesktopBridge;
};

beforeEach(() => signInWith(KEY));
afterEach(() => {
  delete window.rivive;
  localStorage.clear();
});

it('keeps what opens the company so that only its session can read it', () => {
  for (const text of ['12|abc', '', '{"İnes": "🚀"}'.repeat(50)]) {
    signInWith(KEY);
    local.set(SESSION.authToken, text);
    expect(local.get(SESSION.authToken)).toBe(text);
    expect(localStorage.getItem(SESSION.authToken)).not.toContain('abc');
    // The cipher authenticates what it decrypts, so a wrong key fails and gives null instead of
    // garbled text.
    signInWith(KEY.replaceAll('0', '1'));
    expect(local.get(SESSION.authToken)).toBeNull();
    delete window.rivive;
    expect(local.get(SESSION.authToken)).toBeNull();
  }
  // A value without the sealed prefix is returned as it is, so a token stored unencrypted stays
  // readable.
  localStorage.setItem(SESSION.authToken, '12|kept before');
  expect(local.get(SESSION.authToken)).toBe('12|kept before');
});
