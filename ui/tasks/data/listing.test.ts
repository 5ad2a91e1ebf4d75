/*
 * Runs the ordering, grouping, search and filter functions on fixed records and compares ids,
 * counts and booleans. Six small tasks serve ordering and grouping, one fuller task serves search
 * and filters.
 */
import { expect, test } from 'vitest';
import {
  groupTasksByPriority,
  matchesSearch,
  orderTasks,
  type TaskFilters,
  type TaskSortOption,
  taskMatchesFilters,
} from './listing';
import type { Task } from './records';

const tasks: Task[] = [
  { id: 1, task_priority: 'low', created_at: '2026-03-01 09:00:00', end_time: '2026-03-20 18:00:00' },
  { id: 2, created_at: '2026-03-05 09:00:00' },
  { id: 3, task_priority: 'high', created_at: '2026-03-02 09:00:00', end_time: '2026-03-12 18:00:00' },
  { id: 4, task_priority: 'low', created_at: '2026-03-03 09:00:00', unread_chat_count: 1 },
  { id: 5, created_at: '2026-03-04 09:00:00', unread_chat_count: 3 },
  { id: 6, task_priority: 'high', created_at: '2026-03-06 09:00:00' },
];

// Tasks 4 and 5 have unread messages and lead in each row. Only the default order compares the
// counts, 3 before 1. Ties keep the order of the input: by due date 2 stays before 6, as neither
// has an end.
test.each<[TaskSortOption | undefined, number[]]>([
  [undefined, [5, 4, 6, 3, 1, 2]],
  ['new_to_old', [5, 4, 6, 2, 3, 1]],
  ['old_to_new', [4, 5, 1, 3, 2, 6]],
  ['priority', [4, 5, 3, 6, 1, 2]],
  ['due_date', [4, 5, 3, 1, 2, 6]],
])('in the order %s', (option, ids) => {
  expect(orderTasks(tasks, option).map(({ id }) => id)).toEqual(ids);
});

test('groups stand from the most urgent to those without priority', () => {
  const groups = groupTasksByPriority(tasks).map(({ priority, tasks }) => [priority, tasks.length]);
  expect(groups).toEqual([
    ['high', 2],
    ['low', 2],
    ['none', 2],
  ]);
});

const task: Task = {
  id: 12,
  identifier: 'GF-118',
  title: 'Cold restart',
  description: 'İstanbul, ılık: Gäste',
  task_priority: 'high',
  project_id: 41,
  labels: [{ id: 21, name: 'Bug', color: '#EF4444' }],
};

// An empty search is contained in every text, so it matches. Both sides go through `plainLetters`,
// which lets plain letters find the Turkish ones.
test.each([
  ['', true],
  [' COLD ', true],
  ['gf-11', true],
  ['#12', true],
  ['warm', false],
  ['istanbul', true],
  ['ILIK', true],
  // As the files of a Mac are named.
  ['Ga\u0308ste', true],
])('a search for “%s”', (search, isFound) => expect(matchesSearch(task, search)).toBe(isFound));

// Kinds are joined by "and", values within a kind by "or": label 22 alone hides the task although
// its priority fits.
test.each<[Partial<TaskFilters>, boolean]>([
  [{}, true],
  [{ priorities: ['low', 'high'], labels: [21, 22] }, true],
  [{ priorities: ['high'], labels: [22] }, false],
  [{ projects: ['personal'] }, false],
  [{ projects: ['41'] }, true],
])('the filters %j', (filters, isShown) => {
  expect(taskMatchesFilters(task, { priorities: [], labels: [], projects: [], ...filters })).toBe(isShown);
});
