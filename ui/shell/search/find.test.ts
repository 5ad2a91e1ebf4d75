/*
 * Pins which people and tasks a query finds. Ids are compared as whole lists, so a wrong order
 * fails as surely as a wrong match.
 */
import { expect, test } from 'vitest';
import { findPeople, findTasks } from './find';

/**
 * Two of the four have no job_title, and the query 'null' must not find them through that gap.
 */
const TEAM = [
  { id: 1, name: 'Joost van der Meulen', job_title: 'Depot manager' },
  { id: 2, name: 'Mateus Barreto', job_title: 'Software engineer' },
  { id: 3, name: 'Zoé Ménard' },
  { id: 4, name: 'Tomasz Wrona' },
];

test.each([
  // Whose name begins so comes before whose name merely holds it.
  ['to', [4, 2]],
  ['meulen joost', [1]],
  ['software', [2]],
  ['zoe', [3]],
  ['null', []],
])('%j finds the people %j', (query, ids) => {
  expect(findPeople(TEAM, query).map(({ id }) => id)).toEqual(ids);
});

test('tasks are found whatever their status, by title and by what they are called by', () => {
  // No title holds a 7: one task matches through its id, the other through its identifier GF-7.
  const tasks = [
    { id: 7, title: 'Renew the first-aid certificate' },
    { id: 8, identifier: 'GF-7', title: 'Shorten the pairing light', status_key: 'done' },
  ];
  expect(findTasks(tasks, '7').map(({ task, status }) => [task.id, status])).toEqual([
    [7, 'todo'],
    [8, 'done'],
  ]);
});
