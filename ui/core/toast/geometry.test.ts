/*
 * Checks the layout of the toast stack as plain arithmetic, without rendering anything. Lists of
 * ids, newest first, go in together with a map of measured heights, and the tests compare the
 * places and the total height for the collapsed and the expanded state. The expectations are built
 * from the exported constants, so a changed gap or peek does not break them.
 */
import { expect, test } from 'vitest';
import {
  TOAST_STACK_GAP as GAP,
  layOutStack,
  TOAST_STACK_PEEK as PEEK,
  TOAST_STACK_SCALE_STEP as STEP,
  TOAST_DEFAULT_HEIGHT,
} from './geometry';

const open = (...ids: string[]) => ids.map((id) => ({ id, open: true }));
/**
 * The heights all differ, so a place that takes the height of the wrong toast shows up.
 */
const heights = new Map([
  ['d', 40],
  ['c', 60],
  ['b', 50],
  ['a', 70],
]);

test('the collapsed stack shows the newest toast whole and two edges behind it', () => {
  const { height, places } = layOutStack(open('d', 'c', 'b', 'a'), heights, false);
  // With a peek of 4 this is 48: the fourth toast is hidden and adds no edge.
  expect(height).toBe(40 + 2 * PEEK);
  expect(places).toEqual([
    { depth: 0, offset: 0, scale: 1, height: 40, behind: false, hidden: false },
    { depth: 1, offset: PEEK, scale: 1 - STEP, height: 40, behind: true, hidden: false },
    { depth: 2, offset: 2 * PEEK, scale: 1 - 2 * STEP, height: 40, behind: true, hidden: false },
    { depth: 3, offset: 2 * PEEK, scale: 1 - 3 * STEP, height: 40, behind: true, hidden: true },
  ]);
});

test('the expanded stack shows every toast at its own height, the newest highest', () => {
  const { height, places } = layOutStack(open('d', 'c', 'b', 'a'), heights, true);
  expect(height).toBe(40 + 60 + 50 + 70 + 3 * GAP);
  // With a gap of 8 the offsets are 0, 48, 116 and 174. The total above is 244, as no gap follows
  // the last card.
  expect(places.map((place) => place.offset)).toEqual([0, 40 + GAP, 100 + 2 * GAP, 150 + 3 * GAP]);
  expect(places.every((place) => place.scale === 1 && !place.behind && !place.hidden)).toBe(true);
});

test('a toast that leaves keeps a place and gives its room to the next one', () => {
  const toasts = [{ id: 'd', open: false }, ...open('c', 'b')];
  // The leaving toast does not count as in front, so "c" also has depth 0 and its 60 pixels become
  // the height of the front card.
  expect(layOutStack(toasts, heights, false)).toMatchObject({
    height: 60 + PEEK,
    places: [{ depth: 0 }, { depth: 0, height: 60, offset: 0 }, { depth: 1, height: 60 }],
  });
  expect(layOutStack(toasts, heights, true).height).toBe(60 + 50 + GAP);
});

test('no open toast leaves nothing to point at; one looks the same either way', () => {
  expect(layOutStack([{ id: 'a', open: false }], heights, true).height).toBe(0);
  const unmeasured = open('new');
  // A lone toast has neither edge nor gap: expanded it is 54 + 8 - 8, collapsed 54 + 4 * 0.
  expect(layOutStack(unmeasured, heights, true)).toEqual(layOutStack(unmeasured, heights, false));
  expect(layOutStack(unmeasured, heights, false).height).toBe(TOAST_DEFAULT_HEIGHT);
});
