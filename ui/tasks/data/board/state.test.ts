/*
 * Checks how changes to the task state combine, using the real functions on small made-up answers
 * and without a server. Each case starts from the same loaded board, runs its changes in order,
 * and compares the ids and totals by column. The last two tests look at records shared between
 * lists and at unread counts.
 */
import { expect, test } from 'vitest';
import type { Task } from '../records';
import {
  boardTaken,
  type Change,
  COLUMNS,
  columnTaken,
  NO_TASKS,
  projectTaken,
  statusChanged,
  type TasksState,
  taskChanged,
  taskCreated,
  taskGone,
  tasksIn,
  tasksOfProject,
  unreadAtLeast,
  unreadTotal,
} from './state';

const task = (id: number, status_key: string, more: Partial<Task> = {}): Task => ({
  id,
  status_key,
  ...more,
});

/**
 * A total above the number of tasks makes an answer that holds only the beginning of a column.
 */
const column = (tasks: Task[], total = tasks.length) => ({ tasks, total, hasMore: total > tasks.length });
const answer = {
  todo: column([task(1, 'todo', { description: 'Long' }), task(2, 'todo', { unread_chat_count: 2 })], 7),
  inProgress: column([task(3, 'in_progress')]),
  done: column([]),
};

/**
 * The board is taken first, so every change meets tasks 1, 2 and 3 with totals 7, 1 and 0.
 */
const after = (...changes: Change[]) =>
  [boardTaken(answer), ...changes].reduce((state, change) => change(state), NO_TASKS);
/**
 * One string of ids per column, in display order; an empty column gives ''.
 */
const shown = (state: TasksState) =>
  COLUMNS.map((status) =>
    tasksIn(state, status)
      .map(({ id }) => id)
      .join(' '),
  );
const totals = ({ columns }: TasksState) => COLUMNS.map((status) => columns[status].total);

// Each row holds a name, the changes, the ids and the totals. Moving task 2 to inProgress turns 7
// and 1 into 6 and 2.
test.each<[string, Change[], string[], number[]]>([
  ['a status leads to the top of its column', [statusChanged(2, 'inProgress')], ['1', '2 3', ''], [6, 2, 0]],
  ['the same status changes nothing', [statusChanged(2, 'todo')], ['1 2', '3', ''], [7, 1, 0]],
  ['a canceled task leaves the columns', [statusChanged(3, 'canceled')], ['1 2', '', ''], [7, 0, 0]],
  [
    'and comes back to them',
    [statusChanged(3, 'canceled'), statusChanged(3, 'done')],
    ['1 2', '', '3'],
    [7, 0, 1],
  ],
  [
    'a new task comes first, once',
    [taskCreated(task(9, 'todo')), taskCreated(task(9, 'todo'))],
    ['9 1 2', '3', ''],
    [8, 1, 0],
  ],
  ['a deleted task goes', [taskGone(1), taskGone(1)], ['2', '3', ''], [6, 1, 0]],
  [
    'a task that is not known stays so',
    [taskChanged(5, { title: 'Who?' }), taskGone(5)],
    ['1 2', '3', ''],
    [7, 1, 0],
  ],
  [
    'the whole of a column takes the place of its beginning',
    [columnTaken('todo', [task(2, 'todo'), task(4, 'todo')])],
    ['2 4', '3', ''],
    [2, 1, 0],
  ],
  [
    'the beginning of a column leaves what follows it',
    [
      columnTaken('todo', [task(2, 'todo'), task(4, 'todo')]),
      boardTaken({ todo: column([task(8, 'todo'), task(2, 'todo')], 7), inProgress: column([]) }),
    ],
    ['8 2 4', '', ''],
    [7, 0, 0],
  ],
])('%s', (_, changes, columns, counts) => {
  const state = after(...changes);
  expect(shown(state)).toEqual(columns);
  expect(totals(state)).toEqual(counts);
});

test('every list shows the same record, and a short one takes nothing away from it', () => {
  const state = after(projectTaken({ project: 41 }, [task(1, 'todo', { title: 'New' }), task(6, 'done')], 2));
  // The title comes from the project's answer, while the description survives from the board's.
  expect(tasksIn(state, 'todo')[0]).toEqual(task(1, 'todo', { title: 'New', description: 'Long' }));
  const changed = taskChanged(1, { title: 'Newer' })(state);
  // Task 6 was given no title, hence the undefined.
  expect(tasksOfProject(changed, { project: 41 }).map(({ title }) => title)).toEqual(['Newer', undefined]);
  expect(tasksOfProject(taskGone(1)(changed), { project: 41 })).toHaveLength(1);
  // A row that did not change is the same object, and is not drawn again.
  expect(changed.tasks.get(2)).toBe(state.tasks.get(2));
});

test('a message counts once, whether the answer knew of it or not', () => {
  // Task 2 starts with 2 unread and rises to 3 once, task 1 goes from none to 1: 3 + 1 = 4.
  const state = after(unreadAtLeast(2, 3), unreadAtLeast(2, 3), unreadAtLeast(1, 1));
  expect(unreadTotal(state)).toBe(4);
});
