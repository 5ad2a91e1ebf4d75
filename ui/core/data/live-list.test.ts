/*
 * Runs a live list against a small server made of an array, on a fake clock. Each test opens its
 * own list through listOf, which has loaded the first page by the time it returns. Tests then
 * change the server's rows, the list or both, and let time pass so that requests and refreshes can
 * end. What they compare is the ids shown, in order, and what the list says is left to load.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../events';
import { sleep } from '../request';
import { liveList } from './live-list';

interface Row {
  id: number;
  read?: boolean;
}

const ANSWER_MS = 100;
/**
 * The async form also lets promises go on between timers, without which a chain of awaited steps
 * would stand still.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
/** As long as a refresh takes. */
const REFRESH_MS = 3000;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A server that holds rows, newest first, and a list of it with pages of three that is open somewhere. */
async function listOf(count: number) {
  let rows: Row[] = Array.from({ length: count }, (_, index) => ({ id: count - index }));
  const load = vi.fn(async (page: number, size: number) => {
    // The rows are read halfway through. What happens earlier is in the answer and is done to it
    // again; what happens later reaches it only through the list's own updates.
    await sleep(ANSWER_MS / 2);
    const items = rows.slice((page - 1) * size, page * size);
    const hasMore = rows.length > page * size;
    await sleep(ANSWER_MS / 2);
    return { items, hasMore };
  });
  const list = liveList<Row>(3, load);
  const close = list.open();
  const loadMore = async () => {
    void list.loadMore();
    await pass(ANSWER_MS);
  };
  await loadMore();
  return {
    load,
    list,
    close,
    loadMore,
    /** What happens at the server, and is heard of at once or never. */
    join(id: number, isHeard = true) {
      // The server's rows change in either case. Unheard, the list can learn of the entry only
      // from a later answer.
      rows = [{ id }, ...rows];
      if (isHeard) list.update((items) => [{ id }, ...items]);
    },
    remove(id: number) {
      rows = rows.filter((row) => row.id !== id);
      list.update((items) => items.filter((row) => row.id !== id));
    },
    ids: () => list.store.getState().items.map(({ id }) => id),
    rest: () => list.store.getState().rest,
  };
}

/**
 * Makes a new object even of a row that is read already, so a second mark of the same row still
 * counts as a change of it.
 */
const mark = (one: number) => (items: readonly Row[]) =>
  items.map((row) => (row.id === one ? { ...row, read: true } : row));
const refuse = () => Promise.reject(new Error());

test('pages follow each other without gap or repeat while entries join and go', async () => {
  const { loadMore, join, remove, ids, rest } = await listOf(8);
  join(9);
  // Four entries are known, so page 2 is requested: it holds 6, 5 and 4, and the 6 that is there
  // already is left out.
  await loadMore();
  expect(ids()).toEqual([9, 8, 7, 6, 5, 4]);
  remove(9);
  remove(8);
  await loadMore();
  await loadMore();
  expect([ids(), rest()]).toEqual([[7, 6, 5, 4, 3, 2, 1], 'none']);
});

test.each([1, 5])('the next page comes also while %i events come during each answer', async (events) => {
  const { list, join, ids } = await listOf(8);
  void list.loadMore();
  // With five events, 11 is the newest when the server reads page 2, which then holds 8, 7 and 6,
  // all known. The list must reload from the top, asking for 3 more entries, then 6.
  for (let id = 9; !ids().includes(4) && id < 100; id++) {
    join(id);
    await pass(ANSWER_MS / events);
  }
  const [newest = 0] = ids();
  expect(newest).toBeLessThan(40);
  expect(ids()).toEqual(Array.from({ length: ids().length }, (_, index) => newest - index));
});

test('what happens to an entry while its page is on its way is done to it as well', async () => {
  const { list, ids, remove } = await listOf(6);
  void list.loadMore();
  // Past the middle of the answer: the server has read 3, 2 and 1 and knows nothing of what
  // follows.
  await pass(ANSWER_MS * 0.6);
  list.update(mark(2));
  remove(1);
  await pass(ANSWER_MS);
  expect(ids()).toEqual([6, 5, 4, 3, 2]);
  expect(list.store.getState().items.at(-1)).toEqual({ id: 2, read: true });
});

test('an entry that slips into the page before while the next one is on its way is not lost', async () => {
  const { list, remove, ids } = await listOf(9);
  void list.loadMore();
  await pass(1);
  // Page 2 now begins at 5, because 6 has moved up into page 1. Joined to 8 and 7 it leaves a gap,
  // which the refresh set off by this removal closes.
  remove(9);
  expect(ids()).toEqual([8, 7]);
  await pass(ANSWER_MS + REFRESH_MS);
  expect(ids()).toEqual([8, 7, 6, 5, 4]);
});

test('brings itself up to date where more has joined unheard than a page holds', async () => {
  const { join, loadMore, ids } = await listOf(4);
  // Page 2 becomes 5, 4 and 3. The new 5 stands before known entries, so the page does not fit,
  // and six entries are loaded from the top instead.
  for (let id = 5; id < 9; id++) join(id, false);
  await loadMore();
  await pass(ANSWER_MS);
  expect(ids()).toEqual([8, 7, 6, 5, 4, 3]);
});

test('a hundred calls to refresh are one request, after them', async () => {
  const { load, list, join, ids } = await listOf(4);
  for (let calls = 0; calls < 100; calls++) void list.refresh();
  join(5, false);
  await pass(REFRESH_MS);
  expect(ids()).toEqual([5, 4, 3]);
  // One request is the first page from listOf, the other the refresh.
  expect(load).toHaveBeenCalledTimes(2);
});

test('a page that fails is requested again, and a refresh that fails leaves all as it is', async () => {
  const { load, list, loadMore, ids, rest } = await listOf(4);
  // Only the next request fails; the one after it is answered from the rows again.
  load.mockRejectedValueOnce(new Error());
  await loadMore();
  expect(rest()).toBe('failed');
  await loadMore();
  load.mockRejectedValueOnce(new Error());
  void list.refresh();
  await pass(REFRESH_MS);
  expect([ids(), rest()]).toEqual([[4, 3, 2, 1], 'none']);
});

test('a change shows at once, outlives answers that do not know of it, and goes alone when it is refused', async () => {
  const { list, loadMore } = await listOf(5);
  const first = list.change(mark(5), () => sleep(1000).then(refuse));
  const second = list.change(mark(4), () => sleep(2000));
  const both = [{ id: 5, read: true }, { id: 4, read: true }, { id: 3 }];
  expect(list.store.getState().items).toEqual(both);
  // The answer comes after 100 ms, while both changes are still under way, and its rows carry no
  // read mark.
  await loadMore();
  expect(list.store.getState().items.slice(0, 3)).toEqual(both);
  await pass(2000);
  expect(await Promise.all([first, second])).toEqual([false, true]);
  expect(list.store.getState().items.slice(0, 3)).toEqual([{ id: 5 }, { id: 4, read: true }, { id: 3 }]);
});

test('changes of one entry are sent one after the other, those of different entries side by side', async () => {
  const { list } = await listOf(3);
  const log: string[] = [];
  const send = (name: string) => async () => {
    log.push(`${name} sent`);
    await sleep(name === 'of 2' ? 500 : 1000);
    log.push(`${name} answered`);
  };
  void list.change(mark(3), send('first of 3'));
  void list.change((items) => items.filter(({ id }) => id !== 3), send('second of 3'));
  void list.change(mark(2), send('of 2'));
  // This change alters no entry, so without 'all' there would be no ids by which it had to wait
  // for the others.
  void list.change((items) => items, send('of all'), 'all');
  await pass(4000);
  expect(log).toEqual([
    'first of 3 sent',
    'of 2 sent',
    'of 2 answered',
    'first of 3 answered',
    'second of 3 sent',
    'second of 3 answered',
    'of all sent',
    'of all answered',
  ]);
});

test('a change that waits for its turn is not sent in another workspace', async () => {
  const { list } = await listOf(3);
  const late = vi.fn(async () => {});
  void list.change(mark(3), () => sleep(1000));
  const change = list.change(mark(3), late);
  // The first change is still under way, so the second has not been sent yet.
  fire('workspace:changed');
  await pass(1000);
  expect(await change).toBe(false);
  expect(late).not.toHaveBeenCalled();
});

test('a list that nobody looks at keeps its first page, however much joins, and has no gap afterwards', async () => {
  const { list, close, join, loadMore, ids } = await listOf(5);
  await loadMore();
  // Closing cuts the list back to 5, 4 and 3 and sets its rest from none to waiting. Without that,
  // the later loadMore would return at once.
  close();
  for (let id = 6; id <= 100; id++) join(id);
  expect(ids()).toEqual([100, 99, 98]);
  list.open();
  await loadMore();
  expect(ids()).toEqual([100, 99, 98, 97, 96, 95]);
});
