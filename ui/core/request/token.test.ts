/*
 * Pins how a token's kind is told from its shape alone, and when a token counts as expired against
 * a fixed clock.
 */
import { expect, it } from 'vitest';
import { detectTokenFormat, isTokenExpired } from './token';

it.each([
  ['12|abc', 'sanctum'],
  ['12|', 'unknown'],
  ['12|a|b', 'unknown'],
  ['x|abc', 'unknown'],
  ['a.b.c', 'jwt'],
  ['', 'unknown'],
])('takes "%s" for %s', (token, format) => {
  expect(detectTokenFormat(token)).toBe(format);
});

const NOW = 1_700_000_000;
/**
 * Base64url without padding, as real tokens have it; the payload "???>>>" yields both "/" and "+",
 * so decoding must undo both replacements.
 */
const jwt = (payload: object) =>
  `e30.${btoa(JSON.stringify(payload)).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '')}.sig`;

// The margin is 60 s: an end at NOW + 30 lies below NOW + 60, one at NOW + 61 does not.
it.each([
  ['ends in 30 s', jwt({ exp: NOW + 30 }), true],
  ['ends in 61 s', jwt({ exp: NOW + 61 }), false],
  ['has no end', jwt({ name: '???>>>' }), false],
  ['cannot be read', 'a.%.c', false],
  ['is of another kind', '12|abc', false],
])('a token that %s', (_, token, expired) => {
  expect(isTokenExpired(token, NOW * 1000)).toBe(expired);
});
