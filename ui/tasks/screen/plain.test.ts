/*
 * Checks the plain functions behind the task screen without rendering anything: addresses are read
 * and built, boxes are ticked, and rows are picked for drawing. The cases hand in literal values
 * and compare what comes back, so neither a DOM nor a server is needed.
 */
import { expect, test } from 'vitest';
import { placeGroups, rowsBetween } from './list/layout';
import { addressOf, readTasksRoute } from './route';
import { NOTHING_SELECTED, selectionAfter } from './selection';

test.each([
  ['/tasks', '', [undefined, 'tasks']],
  ['/tasks', '?project=0', [undefined, 'tasks']],
  ['/tasks', '?project=abc', [undefined, 'tasks']],
  ['/tasks', '?project=7', [7, 'tasks']],
  ['/projects/7', '', [7, 'overview']],
  ['/projects/7/', '', [7, 'overview']],
  ['/projects/7/tasks/', '', [7, 'tasks']],
  ['/projects/7', '?view=trash', [7, 'trash']],
])('%s%s shows %o', (pathname, query, shown) => {
  // Number('abc') is NaN and 0 is not above zero, so both give no project. A project in the path
  // is an overview unless the path ends in /tasks.
  const { project, shows } = readTasksRoute(pathname, query);
  expect([project, shows]).toEqual(shown);
});

test.each([
  ['/projects/7', '?search=pump&taskId=3', 8, '/projects/8?search=pump'],
  ['/projects/7/tasks', '', 8, '/projects/8/tasks'],
  ['/tasks', '?view=trash', 8, '/projects/8/tasks'],
  ['/projects/7', '', 'trash', '/tasks?view=trash'],
  ['/tasks', '?view=trash&project=7', 'mine', '/tasks'],
] as const)('from %s%s to %s leads %s', (pathname, search, scope, address) => {
  expect(addressOf(scope, { pathname, search })).toBe(address);
});

test('with Shift all from the last box to this one are ticked, unless the last one is hidden', () => {
  const order = [1, 2, 3, 4];
  const first = selectionAfter(NOTHING_SELECTED, 3, undefined);
  const range = selectionAfter(first, 1, order);
  expect([...range.ids].sort()).toEqual([1, 2, 3]);
  // The range ended at 1, which this order lacks, so only 2 itself changes: it was ticked and
  // goes.
  expect([...selectionAfter(range, 2, [2, 3, 4]).ids].sort()).toEqual([1, 3]);
});

test('only the rows in sight are drawn, and none of a closed group', () => {
  const group = (key: string, count: number) => ({
    key,
    title: key,
    icon: null,
    total: count,
    tasks: Array.from({ length: count }, (_, id) => ({ id })),
  });
  const groups = [group('a', 1000), group('none', 0), group('b', 5)];
  // The empty group gets no place at all, so the second one placed is 'b'.
  const [first, second] = placeGroups(groups, ['b']);
  expect(second).toMatchObject({ key: 'b', isCollapsed: true, height: 36 });
  if (!first || !second) throw new Error('Both are there');
  expect(rowsBetween(first, 400, 480).map(({ task }) => task.id)).toEqual([9, 10]);
  expect(rowsBetween(second, 0, 1e6)).toEqual([]);
});
