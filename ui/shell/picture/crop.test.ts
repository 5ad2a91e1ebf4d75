/*
 * Checks the crop's arithmetic on a picture whose largest square leaves 100 pixels of play
 * sideways and none up or down.
 */
import { expect, test } from 'vitest';
import { middleCrop, moveCrop, zoomCrop, zoomOf } from './crop';

const SIZE = { width: 400, height: 300 };

test('the square begins in the middle and stays inside the picture', () => {
  const crop = middleCrop(SIZE);
  expect(crop).toEqual({ x: 50, y: 0, side: 300 });
  expect(moveCrop(crop, 30, 30, SIZE)).toEqual({ x: 80, y: 0, side: 300 });
  expect(moveCrop(crop, -400, 0, SIZE)).toEqual({ x: 0, y: 0, side: 300 });
});

test('it closes in on its centre, and opens as far as the edges let it', () => {
  const near = zoomCrop(middleCrop(SIZE), 2, SIZE);
  expect(near).toEqual({ x: 125, y: 75, side: 150 });
  expect(zoomOf(near, SIZE)).toBe(2);
  const atCorner = moveCrop(near, 400, 400, SIZE);
  // About the centre (325, 225) the square would begin at (175, 75); the edges push it back.
  expect(zoomCrop(atCorner, 1, SIZE)).toEqual({ x: 100, y: 0, side: 300 });
  expect(zoomCrop(near, 100, SIZE).side).toBe(75);
});
