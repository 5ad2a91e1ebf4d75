/*
 * Checks the list of recently opened items against real local storage, with a clock that is set by
 * hand: its order, its limit, its duplicates and that each workspace has its own.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { pushRecentItem, readRecentItems } from './recents';

afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

it('remembers what was opened in this workspace, each once, the latest first and no more than twelve', () => {
  vi.useFakeTimers({ now: 1000 });
  for (let id = 1; id <= 13; id++) pushRecentItem({ kind: 'task', id, title: `Task ${id}`, sub: `GF-${id}` });
  pushRecentItem({ kind: 'channel', id: 5, title: 'general', sub: 'Channel' });
  // Without a title this is ignored; otherwise it would replace task 5 with a blank entry.
  pushRecentItem({ kind: 'task', id: 5, title: '', sub: '' });
  vi.setSystemTime(2000);
  pushRecentItem({ kind: 'task', id: '5', title: 'Task 5', sub: 'GF-5' });
  const [latest, ...others] = readRecentItems();
  expect(latest).toEqual({ kind: 'task', id: '5', title: 'Task 5', sub: 'GF-5', at: 2000 });
  // Of 13 tasks the limit drops 1, and the channel then pushes out 2. Task 5 moves to the front,
  // its number and text ids being equal once stored, while channel 5 stays because its kind
  // differs.
  expect(others.map(({ id }) => id)).toEqual(['5', '13', '12', '11', '10', '9', '8', '7', '6', '4', '3']);
  localStorage.setItem('current_workspace', '{"company":{"id":2}}');
  expect(readRecentItems()).toEqual([]);
});
