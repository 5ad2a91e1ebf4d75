/*
 * Checks the log of a task's actions and the lines that `timelineOf` makes of it and of the
 * server's entries. The log is read from and written to `localStorage`, while the timeline gets
 * its whole history as arguments.
 */
import { expect, test } from 'vitest';
import type { TaskActivityEntry } from '../data/records';
import { appendTaskActivity, readTaskActivityLog } from './log';
import { timelineOf } from './timeline';

const INES = { id: 101, name: 'Ines', image: '' };
const OWEN = { employee_id: 103, name: 'Owen', profile_image: 'owen.png', is_creator: true };
const AT = '2026-03-12 08:00:00';
/**
 * Keeps name, time and parts of each item; key and picture are left out.
 */
const told = (...args: Parameters<typeof timelineOf>) =>
  timelineOf(...args).map(({ name, at, parts }) => [name, at && new Date(at).toISOString(), ...parts]);

test('a task keeps its last 60 actions in each workspace', () => {
  // With 61 entries the first drops out, and the texts 2 to 61 remain, hence `n + 2` from index 0.
  for (let n = 1; n <= 61; n++) appendTaskActivity(7, INES, [{ text: `${n}` }]);
  // An action without parts must not push out another entry.
  appendTaskActivity(7, INES, []);
  expect(readTaskActivityLog(7).map(({ parts }) => parts)).toEqual(
    Array.from({ length: 60 }, (_, n) => [{ text: `${n + 2}` }]),
  );
  // The company is part of the storage key, so task 7 has no log here.
  localStorage.setItem('current_workspace', '{"company":{"id":12}}');
  expect(readTaskActivityLog(7)).toEqual([]);
  localStorage.setItem('rivive.task.activity.v1:12:7', '{"broken"');
  expect(readTaskActivityLog(7)).toEqual([]);
});

test('the server tells the history, each action by itself, down to the creation', () => {
  const entry = (id: number, fields: Partial<TaskActivityEntry>) => ({ id, created_at: AT, ...fields });
  // A message is split at ` and ` only before a known verb: `set` begins a new line, `budget` does
  // not. The empty message yields none.
  const entries = [
    entry(3, { actor: { name: 'Owen' }, message: 'changed status to Done and set priority to High' }),
    entry(2, { actor: { type: 'system' }, message: 'changed the plan and budget' }),
    entry(1, { messages: ['added a label', ''] }),
  ];
  const at = '2026-03-12T08:00:00.000Z';
  const task = { id: 7, created_at: '2026-03-01 09:00:00' };
  const history = { entries, log: [], members: [OWEN] };
  expect(told(task, history)).toEqual([
    ['Owen', at, { text: 'changed status to Done' }],
    ['Owen', at, { text: 'set priority to High' }],
    ['Rivive', at, { text: 'changed the plan and budget' }],
    ['Someone', at, { text: 'added a label' }],
    ['Owen', '2026-03-01T09:00:00.000Z', { text: 'created the task' }],
  ]);
  expect(timelineOf(task, history)[0]?.image).toBe('owen.png');
  // The server's own creation entry replaces the line derived from `created_at`, so there are
  // still five.
  const created = [...entries, entry(0, { action: 'created', messages: ['created the task'] })];
  expect(told(task, { ...history, entries: created })).toHaveLength(5);
});

test('without the server the own actions stand there, the latest first', () => {
  const log = [1, 2].map((at) => ({ id: `${at}`, at, actor: INES, parts: [{ text: `${at}` }] }));
  const texts = (task: object, members = [OWEN]) =>
    timelineOf({ id: 7, ...task }, { entries: [], log, members }).map(({ name, parts }) => [name, ...parts]);
  const own = [
    ['Ines', { text: '2' }],
    ['Ines', { text: '1' }],
  ];
  const creation = { text: 'created the task' };
  // A creator without a time suffices for the creation line, as does a time without a creator;
  // with neither there is none.
  expect(texts({})).toEqual([...own, ['Owen', creation]]);
  expect(texts({ created_at: AT }, [])).toEqual([...own, ['Someone', creation]]);
  expect(texts({}, [])).toEqual(own);
});
