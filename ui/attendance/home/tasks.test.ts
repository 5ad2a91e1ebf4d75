/*
 * Checks how tasks are judged late, put in order and dated, at a fixed moment and with a fixed
 * time zone in storage.
 */
import { beforeEach, expect, it } from 'vitest';
import { TIMEZONE_STORAGE_KEY } from '../../core/time';
import { dueText, latestTaskEntries, selectLatestTasks } from './tasks';

/**
 * In Kolkata, five and a half hours ahead, this is 16:54, so a task due at 16:53 is late and one
 * due at 16:55 is not.
 */
const NOW = Date.parse('2026-03-12T11:24:00Z');

beforeEach(() => localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('Europe/London')));

it('calls a task late by its due time on the clocks of the shift, or when the server says so, until it is done', () => {
  const entries = latestTaskEntries(
    [
      { id: 1, status_key: 'in_progress', end_time: '2026-03-12T12:23:00+01:00' },
      { id: 2, end_time: '2026-03-12 16:53:00' },
      { id: 3, end_time: '2026-03-12 16:55:00' },
      { id: 4, isExpired: true },
      { id: 5, end_time: 'soon' },
      { id: 6, status_key: 'done', is_overdue: true, end_time: '2026-03-01 18:00:00' },
      { id: 7, status_key: 'canceled' },
    ],
    'Asia/Kolkata',
    NOW,
  );
  expect(entries.map((entry) => [entry.task.id, entry.status, entry.overdue])).toEqual([
    [1, 'inProgress', true],
    [2, 'todo', true],
    [3, 'todo', false],
    [4, 'todo', true],
    [5, 'todo', false],
    [6, 'done', false],
  ]);
  const dated = (day: string) => expect.stringContaining(day);
  // dueText measures from the real clock, not from NOW, and may add a year, so just the day number
  // is matched.
  expect(entries.map(dueText)).toEqual([dated('12'), dated('12'), dated('12'), 'Overdue', '—', dated('1')]);
});

it('puts the task that was opened last before those that were created last', () => {
  const created = (id: number, created_at?: string, status_key = 'todo') => ({ id, created_at, status_key });
  const entries = latestTaskEntries(
    [
      created(1, '2026-03-01 09:00:00'),
      created(2),
      created(3, '2026-03-10 09:00:00'),
      created(4, '2026-03-11 09:00:00'),
      created(5, '2026-03-12 09:00:00', 'done'),
    ],
    'Europe/London',
    NOW,
  );
  // Opened on 10 March at 10:00, task 1 ranks above task 3, created an hour earlier, and below
  // task 4 of 11 March. The project with id 2 must not lift task 2, which has no time at all and
  // drops out of the three shown.
  const item = { title: '', sub: '', at: Date.parse('2026-03-10T10:00:00Z') };
  const { openCount, latest } = selectLatestTasks(entries, [
    { ...item, kind: 'task', id: '1' },
    { ...item, kind: 'project', id: '2' },
  ]);
  expect(openCount).toBe(4);
  expect(latest.map(({ task }) => task.id)).toEqual([4, 1, 3]);
});
