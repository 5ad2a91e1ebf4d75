/*
 * Tests the feed of one workspace against mocked requests and a fake clock. The setup loads
 * entries 3, 2 and 1, of which 1 is read, and an unread count of 9, so the numbers expected later
 * are steps away from 9. The tests then hand the feed events, counts and the employee's actions,
 * and compare the list and the count, in places both right after the call and once the requests
 * are answered.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Activity, activityRequests } from '../../chat';
import { ActivityFeed } from './feed';

const HERE = 12;
const ELSEWHERE = 31;

const activity = (id: number, is_read = false): Activity => ({
  id,
  title: `Activity ${id}`,
  is_read,
  created_at: '2026-03-12 11:00:00',
  data: { type: 'task_assigned' },
});

let feed: ActivityFeed;
/** How much is unread here. */
const unread = () => feed.unread.getState()[HERE];
/**
 * One string for each entry, in the order of the list: "3" is unread, "3 read" is read.
 */
const shown = () =>
  feed.list.store.getState().items.map(({ id, is_read }) => (is_read ? `${id} read` : `${id}`));

/** Longer than events are gathered and answered. */
const settled = () => vi.advanceTimersByTimeAsync(1000);

beforeEach(async () => {
  vi.useFakeTimers();
  vi.spyOn(activityRequests, 'getActivities').mockResolvedValue({
    items: [activity(3), activity(2), activity(1, true)],
    hasMore: false,
  });
  // More is unread than the first page shows.
  vi.spyOn(activityRequests, 'getUnreadActivityCount').mockResolvedValue({
    data: { unread_count: 9, workspaces: [{ workspace_id: ELSEWHERE, unread_count: 2 }] },
  });
  feed = new ActivityFeed(HERE);
  // Not awaited, so that the next line can move the fake clock while it runs; a timer inside it
  // would otherwise never fire.
  void feed.refresh();
  await settled();
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('something new joins once, however often it is told', () => {
  // Entry 4 is told twice but joins and counts once. Entry 5 is read already, so it joins without
  // counting: 9 + 1 = 10.
  for (const told of [activity(4), activity(4), activity(5, true)]) feed.receive(told);
  expect(shown()).toEqual(['5 read', '4', '3', '2', '1 read']);
  expect(unread()).toBe(10);
});

test('an entry without a text still tells of itself', () => {
  // The feed asks only whether the fields are there, not whether they hold anything, so this
  // passes as an entry and not as a mere hint to refresh.
  const empty = { id: 4, title: undefined, message: undefined, data: undefined, is_read: false };
  feed.receive(empty);
  feed.receive({ ...empty, id: 5, message: 'Cold restart' });
  const { items } = feed.list.store.getState();
  // Entry 5 came last and stands first. Its message has become the title and is not repeated below
  // it; entry 4 has neither and gets the fixed sentence.
  expect(items.slice(0, 2)).toMatchObject([
    { title: 'Cold restart', message: undefined, data: { type: '' } },
    { title: 'There is news for you' },
  ]);
});

test('news without an entry has the list asked for', async () => {
  vi.mocked(activityRequests.getActivities).mockResolvedValue({ items: [activity(4)], hasMore: false });
  // Without id, title and data there is nothing to add, so the feed refreshes, and the newly
  // mocked page takes the place of the old entries.
  feed.receive({ type: 'task_deleted' });
  await settled();
  expect(shown()).toEqual(['4']);
});

test('forty notices that are read on another device are two requests', async () => {
  // Forgets the calls of the setup, so that the counting starts here; the mocked answers stay.
  vi.clearAllMocks();
  // Forty counts, 20 ms apart, take 800 ms. Each one except the 9 that already stands here asks
  // for a refresh, and the feed has to gather these into one.
  for (let unread_count = 40; unread_count > 0; unread_count--) {
    feed.receiveCount({ workspace_id: HERE, unread_count });
    await vi.advanceTimersByTimeAsync(20);
  }
  await settled();
  expect(activityRequests.getActivities).toHaveBeenCalledOnce();
  expect(activityRequests.getUnreadActivityCount).toHaveBeenCalledOnce();
});

test('a count that was requested before something joined is requested again', async () => {
  let answer = (_: object) => {};
  vi.mocked(activityRequests.getUnreadActivityCount).mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        // Keeps the request open until the test answers it, so that entry 4 can arrive between the
        // question and the answer.
        answer = resolve;
      }),
  );
  void feed.refresh();
  await settled();
  feed.receive(activity(4));
  vi.mocked(activityRequests.getUnreadActivityCount).mockResolvedValue({ data: { unread_count: 11 } });
  // This 9 was asked for before entry 4 joined. Taking it over would lose that entry, so the feed
  // drops it and asks again: 10 stays until the second answer brings 11.
  answer({ data: { unread_count: 9 } });
  expect(unread()).toBe(10);
  await settled();
  expect(unread()).toBe(11);
});

test('what is read, unread and deleted counts at once, and a refusal takes it back', async () => {
  const refuse = () => Promise.reject(new Error('Refused'));
  const mark = vi.spyOn(activityRequests, 'setActivitiesReadState').mockImplementation(refuse);
  // Only the first request succeeds. It leaves entry 3 read and the count at 8, the state to which
  // each refused step must return.
  mark.mockResolvedValueOnce({ ids: [3], notFoundIds: [], updatedCount: 1 });
  vi.spyOn(activityRequests, 'bulkDeleteActivities').mockImplementation(refuse);
  vi.spyOn(activityRequests, 'markAllActivitiesAsRead').mockImplementation(refuse);

  // After the first step 8 are unread, and 3 and 1 are read. Marking both as unread gives 10;
  // removing 3 and 2 takes off only the unread 2 and gives 7; reading all gives 0.
  const steps: [change: () => Promise<void>, atOnce: string[], count: number][] = [
    [() => feed.setRead([3, 1], true), ['3 read', '2', '1 read'], 8],
    [() => feed.setRead([3, 1], false), ['3', '2', '1'], 10],
    [() => feed.remove([3, 2]), ['1 read'], 7],
    [() => feed.markAllRead(), ['3 read', '2 read', '1 read'], 0],
  ];
  for (const [change, atOnce, count] of steps) {
    const changing = change();
    // Compared before the await, because a change has to show ahead of the server's answer.
    expect([shown(), unread()]).toEqual([atOnce, count]);
    await changing;
    expect([shown(), unread()]).toEqual([['3 read', '2', '1 read'], 8]);
  }
  // Only entries whose state changes are sent: 1 was read already, so the first request names 3
  // alone.
  expect(mark.mock.calls).toEqual([
    [[3], 'read', true],
    [[3, 1], 'unread', true],
  ]);
});

test('what is seen elsewhere is read here, and nothing else', async () => {
  const mark = vi.spyOn(activityRequests, 'setActivitiesReadState').mockImplementation(async (ids) => ({
    ids: [...ids],
    notFoundIds: [],
    updatedCount: ids.length,
  }));
  const about = (id: number, data: Partial<Activity['data']>) =>
    feed.receive({ ...activity(id), data: { type: '', ...data } });
  about(11, { message_id: 41, group_id: 501 });
  about(12, { message_id: 41, group_id: 501, thread_id: 5, reply_id: 46 });
  about(13, { message_id: 41, group_id: 501, thread_id: 5 });
  about(14, { message_id: 47, task_id: 118 });
  about(15, { task_id: 118 });
  about(16, { meeting_id: 9, event_id: 8 });
  about(17, { announcement_id: 77 });
  about(18, { group_id: 501 });
  const read = async (...subjects: string[]) => {
    mark.mockClear();
    await feed.noteSeen(subjects);
    return mark.mock.calls.flatMap(([ids]) => ids);
  };
  // Entry 12 also names message 41, but its reply comes first, and 13 lies in a thread, so 11
  // alone is about the message itself.
  expect(await read('message_41', 'message_40')).toEqual([11]);
  // Entry 11 is read by now, so no request is sent.
  expect(await read('message_41')).toEqual([]);
  // The ids follow the list, newest first, not the order of the subjects. Entry 14 names task 118
  // but is about message 47, so it stays unread.
  expect(await read('reply_46', 'task_118')).toEqual([15, 12]);
  // Entry 16 has two ids, and event 8 comes before meeting 9.
  expect(await read('event_8', 'announcement_77', 'group_501')).toEqual([18, 17, 16]);

  // Kept for later, though it is still on the screen.
  await feed.setRead([11], false);
  expect(await read('message_41')).toEqual([]);
});

test('another workspace’s count is taken over, and a strange one of this brings the list up to date', async () => {
  feed.receiveCount({ workspace_id: ELSEWHERE, unread_count: 3 });
  feed.receiveCount({ workspace_id: HERE, unread_count: 9 });
  expect(feed.unread.getState()[ELSEWHERE]).toBe(3);
  // Still the one request of the setup: the other workspace's count is just stored, and 9 equals
  // what stands here. Only the 8 below differs and causes a refresh.
  expect(activityRequests.getActivities).toHaveBeenCalledOnce();
  vi.mocked(activityRequests.getActivities).mockResolvedValue({ items: [activity(3, true)], hasMore: false });
  feed.receiveCount({ workspace_id: HERE, unread_count: 8 });
  await settled();
  expect(shown()).toEqual(['3 read']);
});
