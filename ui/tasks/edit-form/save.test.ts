/*
 * Runs `saveTaskForm` against the real store with a stubbed `fetch`, and checks which requests a
 * changed form leads to. Each test starts from the same task in the store, and `submit` compares
 * the form with that task even if the store has moved on since. The last cases check `faultsOf`
 * alone.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fire } from '../../core/events';
import { taskTaken } from '../data/board/state';
import { applyChange, tasksStore } from '../data/board/store';
import type { Task } from '../data/records';
import { faultsOf, formOf, saveTaskForm, type TaskForm } from './save';

const TASK: Task = {
  id: 7,
  title: 'Gauge',
  description: '# Plan\n\n| a |\n| --- |',
  project_id: 1,
  start_time: '2026-03-12 09:00:00',
  end_time: '2026-03-13 17:00:00',
  assigned_members: [{ employee_id: 103, name: 'Owen' }],
};
const PROJECTS = [{ project_id: 2, project_name: 'River board' }];

const sent: unknown[] = [];
/**
 * Read afresh at each call, so it includes what a colleague changed.
 */
const now = () => tasksStore.getState().tasks.get(7) as Task;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Records writes only, with the address cut down to what follows `/tasks/`; reads are answered
  // but not noted.
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit) => {
    if (method !== 'GET')
      sent.push([method, address.replace(/.*\/tasks\//, ''), body && JSON.parse(`${body}`)]);
    return Response.json({ status: true });
  });
  applyChange(taskTaken(TASK));
});
// Clears what the tests share, so that no text or request carries over into the next.
afterEach(() => {
  fire('workspace:changed');
  sent.length = 0;
  localStorage.clear();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

async function submit(changes: (form: TaskForm) => Partial<TaskForm>): Promise<void> {
  const before = formOf(TASK, 'UTC');
  saveTaskForm(now(), before, { ...before, ...changes(before) }, PROJECTS, 'UTC');
  // Moves no time on, but lets the pending promises and due timers run.
  await vi.advanceTimersByTimeAsync(0);
}

it('sends what was changed in the form alone', async () => {
  // An untouched form sends nothing.
  await submit(() => ({}));
  expect(sent).toEqual([]);
  await submit(({ start }) => ({
    title: 'Weir',
    description: 'Ask **Owen**',
    start: { ...start, clock: '10:30' },
    members: [{ id: 104, name: 'Hana', image: '' }],
    project: 2,
  }));
  expect(sent).toEqual([
    ['PUT', '7', { start_time: '2026-03-12 10:30:00' }],
    ['DELETE', '7/members/103', undefined],
    ['POST', '7/members', { employee_id: 104 }],
    ['PUT', '7', { project_id: 2 }],
    // Texts go after a look at what colleagues have written.
    ['PUT', '7', { title: 'Weir' }],
    ['PUT', '7', { description: 'Ask **Owen**' }],
  ]);
});

it('leaves alone what a colleague changed meanwhile', async () => {
  // The end differs from the form's now, but the form did not change it, so only the start is
  // sent.
  applyChange(taskTaken({ ...TASK, end_time: '2026-03-20 17:00:00' }));
  // A day without a clock is sent as midnight.
  await submit(() => ({ start: { day: '2026-03-11', clock: '' } }));
  expect(sent).toEqual([['PUT', '7', { start_time: '2026-03-11 00:00:00' }]]);
});

// Each row changes a valid form in one place. A title of blanks counts as missing, and 256
// characters are too many.
it.each<[Partial<TaskForm>, object]>([
  [{}, {}],
  [{ title: ' ' }, { title: 'Task title is required' }],
  [{ title: 'x'.repeat(256) }, { title: 'Title must be less than 255 characters' }],
  [{ due: { day: '2026-03-11', clock: '' } }, { due: 'End time must be after start time' }],
  [{ due: { day: '2026-03-12', clock: '08:00' } }, {}],
])('finds what is wrong with %o', (changes, faults) => {
  expect(faultsOf({ ...formOf(TASK, 'UTC'), ...changes })).toEqual(faults);
});
