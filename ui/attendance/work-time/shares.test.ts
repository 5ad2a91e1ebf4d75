/*
 * Follows percentages through sharesOf and ringOf to degrees.
 */
import { expect, test } from 'vitest';
import { ringOf, sharesOf } from './shares';

test('in the ring a small share is a dot, for which the large ones make room', () => {
  const shares = sharesOf({
    present_percentage: 97,
    break_percentage: 1,
    late_percentage: 0,
    absent_percentage: 2,
  });
  // Three gaps leave 336 degrees, two dots leave 314 of them; Late, at 0, takes no gap.
  const ring = ringOf(shares, 8, 11).map(({ label, from, length }) => [label, from, length]);
  expect(ring).toEqual([
    ['Present', 4, 314],
    ['Break', 326, 11],
    ['Absent', 345, 11],
  ]);
});
