/*
 * Checks the placement functions with plain numbers in a fixed window, without drawing anything.
 */
import { expect, test } from 'vitest';
import { placeEmojiPicker, placeMenuAtButton, placeMenuAtPointer, placeReactionList } from './placement';

const VIEW = { width: 1024, height: 700 };
const MENU = { width: 209, height: 300 };
/**
 * A square of 28 pixels, as a button or chip would measure.
 */
const at = (left: number, top: number) => ({ left, top, right: left + 28, bottom: top + 28 });

// In the second case 690 + 300 + 12 exceeds 700, so the menu opens upwards at 700 - 690 + 12 = 22.
test.each([
  [
    { x: 100, y: 100 },
    { top: 112, left: 100 },
  ],
  [
    { x: 1000, y: 690 },
    { bottom: 22, right: 24 },
  ],
])('a menu opened at %j goes where there is room', (pointer, style) => {
  expect(placeMenuAtPointer(pointer, MENU, VIEW).style).toEqual(style);
});

// With a boundary the edge is 1000 - 12 = 988, which leaves 36 to the window's right.
test.each([
  [at(900, 100), undefined, { top: 140, right: 96 }],
  [at(900, 600), undefined, { bottom: 112, right: 96 }],
  [at(900, 100), { right: 1000, inset: 12 }, { top: 140, right: 36 }],
])('a menu opened from its button', (button, boundary, style) => {
  expect(placeMenuAtButton(button, MENU, VIEW, boundary).style).toEqual(style);
});

// The last case has 272 above and 344 below; less the head of 103, the body gets 241.
test.each([
  ['above', at(800, 650), { side: 'top', bodyHeight: 300, top: 235, left: 496 }],
  ['below', at(20, 40), { side: 'bottom', bodyHeight: 300, top: 80, left: 8 }],
  [
    'where there is more room, smaller',
    at(800, 300),
    { side: 'bottom', bodyHeight: 241, top: 340, left: 496 },
  ],
])('the picker stands %s', (_, anchor, place) => {
  expect(placeEmojiPicker(anchor, VIEW)).toEqual(place);
});

test('the card of those who reacted stays within the list', () => {
  const card = { width: 178, height: 100 };
  expect(placeReactionList(at(20, 300), card, VIEW, { top: 60, bottom: 700 })).toEqual({
    bottom: 400,
    left: 20,
  });
  // Only 40 pixels remain above, too few for the card.
  expect(placeReactionList(at(900, 100), card, VIEW, { top: 60, bottom: 700 })).toEqual({
    top: 128,
    right: 96,
  });
});
