import { afterEach, beforeEach, expect, it } from 'vitest';
import type { DesktopBridge } from '../../../bridge';
import { SESSION } from './keys';
import { local } from './local';
import { keyStream } from './seal';

const KEY = '0123456789abcdef'.repeat(4);
const signInWith = (storageKey: string) => {
  window.rivive = { storageKey } as DesktopBridge;
};

beforeEach(() => signInWith(KEY));
afterEach(() => {
  delete window.rivive;
  localStorage.clear();
});

it('makes the stream of the standard’s example', () => {
  const key = Uint32Array.from({ length: 8 }, (_, index) => 0x03020100 + index * 0x04040404);
  const [, block] = [0, 16].map((from) => [...keyStream(key, [0x09000000, 0x4a000000, 0], 2)].slice(from));
  expect(block?.map((word) => word.toString(16).padStart(8, '0')).join(' ')).toBe(
    'e4e7f110 15593bd1 1fdd0f50 c47120a3 c7f4d1c7 0368c033 9aaa2204 4e6cd4c3 466482d2 09aa9f07 05d7c214 a2028bd9 d19c12b5 b94e16de e883d0cb 4e3c50a2',
  );
});

it('keeps what opens the company so that only its session can read it', () => {
  for (const text of ['12|abc', '', '{"İnes": "🚀"}'.repeat(50)]) {
    signInWith(KEY);
    local.set(SESSION.authToken, text);
    expect(local.get(SESSION.authToken)).toBe(text);
    expect(localStorage.getItem(SESSION.authToken)).not.toContain('abc');
    signInWith(KEY.replaceAll('0', '1'));
    expect(local.get(SESSION.authToken)).toBeNull();
    delete window.rivive;
    expect(local.get(SESSION.authToken)).toBeNull();
  }
  localStorage.setItem(SESSION.authToken, '12|kept before');
  expect(local.get(SESSION.authToken)).toBe('12|kept before');
});
