/*
 * Runs a `PagedList` against a small server in memory while entries join, go and change between
 * and during its requests. Tests alter `rows`, which is the server's side, and the list
 * separately, so the two can disagree as they do in real use. The ids that the list ends up with
 * show gaps and doubles, and the calls of `ask` show how often and for what it asked.
 */
import { expect, test, vi } from 'vitest';
import { PagedList } from './paged-list';

interface Row {
  id: number;
  read?: boolean;
}

/** A server that holds rows, newest first, and a list of it with pages of three. */
function listOf(count: number) {
  const rows: Row[] = Array.from({ length: count }, (_, index) => ({ id: count - index }));
  // The slice is taken when `ask` is called, not when its promise is awaited, so an answer can be
  // out of date by the time it arrives.
  const ask = vi.fn(async (page: number, size: number) => ({
    items: rows.slice((page - 1) * size, page * size),
    hasMore: rows.length > page * size,
  }));
  const list = new PagedList<Row>({ size: 3, ask });
  return { rows, ask, list, ids: () => list.getState().items.map(({ id }) => id) };
}

test('pages follow each other without gap or double while entries join and go', async () => {
  const { rows, list, ids } = listOf(8);
  await list.loadMore();
  rows.unshift({ id: 9 });
  list.update((items) => [{ id: 9 }, ...items]);
  // Four entries are here, so page floor(4 / 3) + 1 = 2 is asked for. It brings 6, 5 and 4, and
  // the 6 is dropped as known.
  await list.loadMore();
  expect(ids()).toEqual([9, 8, 7, 6, 5, 4]);
  rows.splice(0, 2);
  list.update((items) => items.slice(2));
  await list.loadMore();
  await list.loadMore();
  expect(ids()).toEqual([7, 6, 5, 4, 3, 2, 1]);
  expect(list.getState().rest).toBe('none');
});

test('a page that holds only what is here already brings the whole list up to date', async () => {
  const { rows, list, ids } = listOf(7);
  await list.loadMore();
  rows.unshift({ id: 10 }, { id: 9 }, { id: 8 });
  // Page 2 now holds 7, 6 and 5, all known, while the server has more. The list therefore asks for
  // page 1 with 3 + 3 entries.
  await list.loadMore();
  expect(ids()).toEqual([10, 9, 8, 7, 6, 5]);
});

test('a page that fails is asked for again, and a list that was empty finds what came since', async () => {
  const { rows, ask, list, ids } = listOf(0);
  ask.mockRejectedValueOnce(new Error());
  await list.loadMore();
  expect(list.getState()).toEqual({ items: [], rest: 'failed' });
  await list.loadMore();
  expect(list.getState().rest).toBe('none');
  rows.push({ id: 1 });
  // An empty list asks anew here only because `rest` is "none"; otherwise `refresh` hands over to
  // `loadMore`.
  await list.refresh();
  expect(ids()).toEqual([1]);
  ask.mockRejectedValueOnce(new Error());
  await list.refresh();
  expect(list.getState()).toEqual({ items: [{ id: 1 }], rest: 'none' });
});

test('a change shows at once, outlives an answer that does not know of it, and goes when it is refused', async () => {
  const { rows, ask, list } = listOf(1);
  await list.loadMore();
  const mark = (read: boolean) => (items: readonly Row[]) => items.map((row) => ({ ...row, read }));
  const readOnes = () => list.getState().items.map(({ read }) => read);

  let resolve = () => {};
  const done = new Promise<void>((resolved) => {
    resolve = resolved;
  });
  // Its request goes out before the change below, so the answer lacks `read` and has to be thrown
  // away.
  const refreshing = list.refresh();
  const changing = list.change(mark(true), mark(false), done);
  expect(readOnes()).toEqual([true]);
  rows[0] = { id: 1, read: true };
  resolve();
  expect(await changing).toBe(true);
  await refreshing;
  // One call for the first page, one for the outdated answer and one after the change was through.
  expect(ask).toHaveBeenCalledTimes(3);
  expect(readOnes()).toEqual([true]);

  expect(await list.change(mark(false), mark(true), Promise.reject(new Error()))).toBe(false);
  expect(readOnes()).toEqual([true]);
});

test('a list that nobody looks at keeps its first page, however much joins, and has no gap afterwards', async () => {
  const { rows, ask, list, ids } = listOf(5);
  await list.refresh();
  const join = (id: number) => {
    rows.unshift({ id });
    list.add({ id });
  };
  const close = list.subscribe(() => {});
  await list.loadMore();
  join(6);
  expect(ids()).toEqual([6, 5, 4, 3, 2, 1]);
  // When the last listener goes, the list is cut to three entries and `rest` turns from "none" to
  // "waiting", or the entries cut off could not be loaded again.
  close();
  for (let id = 7; id <= 100; id++) join(id);
  expect(ids()).toEqual([100, 99, 98]);
  await list.refresh();
  expect(ask).toHaveBeenLastCalledWith(1, 3);

  const closeAgain = list.subscribe(() => {});
  await list.loadMore();
  const loading = list.loadMore();
  // Page 3 is under way when the list shrinks to three entries. The cut counts as a change, so
  // page 2 is asked for instead; adding page 3 would leave out 97, 96 and 95.
  closeAgain();
  await loading;
  expect(ids()).toEqual([100, 99, 98, 97, 96, 95]);
});
