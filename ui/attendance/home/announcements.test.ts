/*
 * Checks isNew on both sides of its limit and with unreadable times.
 */
import { expect, it } from 'vitest';
import { isNew } from './announcements';

// The limit is 9 March, 11:00 UTC; exactly 72 hours is too old.
it.each([
  ['2026-03-09 11:00:01', true],
  ['2026-03-09 11:00:00', false],
  ['2026-03-09T12:00:01+01:00', true],
  ['', false],
  ['lately', false],
])('an announcement of %j is new: %s', (created_at, expected) => {
  const announcement = { id: 1, title: '', description: '', time_ago: '', created_at };
  expect(isNew(announcement, Date.parse('2026-03-12T11:00:00Z'))).toBe(expected);
});
