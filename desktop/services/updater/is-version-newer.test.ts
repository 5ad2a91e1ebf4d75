/*
 * Checks each pair of versions in both directions, so a comparison that always gives the same
 * answer fails too.
 */
import { expect, it } from 'vitest';
import { isVersionNewer } from './is-version-newer';

it.each([
  ['1.6.10', '1.6.9'],
  ['2.0', '1.9.9'],
  ['1.7.0-beta.1', '1.6.10'],
  ['1.7.0', '1.7.0-beta.1'],
  ['1.7.0-beta.10', '1.7.0-beta.9'],
  ['1.7.0-rc', '1.7.0-beta.1'],
])('%s is newer than %s, and not the other way round', (newer, older) => {
  expect(isVersionNewer(newer, older)).toBe(true);
  expect(isVersionNewer(older, newer)).toBe(false);
});

// A missing part counts as 0, and what follows a plus sign is ignored.
it.each([
  ['1.7', '1.7.0'],
  ['1.7.0-beta.1', '1.7.0-beta.1'],
  ['1.7.0+mac', '1.7.0+windows'],
])('%s is as new as %s', (one, other) => {
  expect([isVersionNewer(one, other), isVersionNewer(other, one)]).toEqual([false, false]);
});
