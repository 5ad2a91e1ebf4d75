/*
 * Tests what each action on a task sends, what the store shows meanwhile and which line the
 * history gets. A faked server collects the requests in `requests` and replies from `first`, then
 * from `answer`, while a fake clock decides when delayed work runs. Task 7 is put in the store
 * before each test, so `now` gives its present state. Label changes are held back for a while,
 * which is why their tests move the clock or call sendTaskLabels.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { queryClient } from '../../core/data/queries';
import { fire } from '../../core/events';
import { Refused, type SentRequest, serve } from '../../core/session/fixtures';
import { TIMEZONE_STORAGE_KEY } from '../../core/time';
import { toast } from '../../core/toast';
import { readTaskActivityLog } from '../activity/log';
import { sendTaskLabels } from '../data/board/label-changes';
import { taskTaken } from '../data/board/state';
import { applyChange, tasksStore } from '../data/board/store';
import type { Task } from '../data/records';
import { assign, labelTask, moveToProject, renameTask, setDates, setPriority } from './actions';

/**
 * The tests pick dates in UTC, so the start '2026-03-12 09:00:00' equals a picked
 * '2026-03-12T09:00' and counts as unchanged.
 */
const TASK: Task = {
  id: 7,
  identifier: 'RB-7',
  title: 'Gauge',
  description: 'Old',
  task_priority: 'high',
  project_id: 1,
  project_name: 'River board',
  start_time: '2026-03-12 09:00:00',
  end_time: '2026-03-13 17:00:00',
  labels: [{ id: 1, name: 'Bug', color: '#EF4444' }],
};
const MAP = { id: 2, name: 'Map', color: '#22C55E' };
const OWEN = { id: 103, name: 'Owen', image: '' };

let requests: SentRequest[];
/** How the server answers a change of the task, and what it says before that. */
let answer: unknown;
/**
 * Used up one by one by requests to /tasks/7, reading or writing, before `answer` applies. The
 * hooks don't empty it, so a test has to use up what it pushes.
 */
const first: unknown[] = [];
const refusal = new Refused(422, { status: false, message: 'Not now' });
const sent = () => requests.filter(({ method }) => method !== 'GET').map(({ body }) => body);
const now = () => tasksStore.getState().tasks.get(7) as Task;
/**
 * Joins the parts of an entry to one line. A value with a name, such as a label, gives that name,
 * any other gives itself: 'added label ' and MAP become 'added label Map'.
 */
const history = () =>
  readTaskActivityLog(7).map(({ parts }) =>
    parts.map((part) => Object.values(part).map((value) => value.name ?? value)).join(''),
  );

beforeEach(() => {
  // The expected lines depend on this year: a due date in 2026 is told as 'Mar 14', one in the
  // next year as 'Jan 4, 2027'.
  vi.useFakeTimers({ now: new Date('2026-03-12T12:00Z') });
  localStorage.setItem(TIMEZONE_STORAGE_KEY, '"UTC"');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  answer = { status: true };
  requests = serve({ '/tasks/7': () => first.shift() ?? answer, '/tasks/7/members': () => answer });
  applyChange(taskTaken(TASK));
});
afterEach(() => {
  // Fired before the mocks and the fake clock are taken down, so that what listens to it still
  // runs under them.
  fire('workspace:changed');
  localStorage.clear();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

// The rows for the due date pass the start as it was, and the body must hold `end_time` alone.
test.each<[string, (task: Task) => unknown, object, string]>([
  ['title', (task) => renameTask(task, ' Weir '), { title: 'Weir' }, 'renamed the task to “Weir”'],
  ['priority', (task) => setPriority(task, 'low'), { task_priority: 'low' }, 'set priority to low'],
  ['project', (task) => moveToProject(task, null, []), { project_id: null }, 'made it a personal task'],
  [
    'due date',
    (task) => setDates(task, { start: '2026-03-12T09:00', due: '2026-03-14T17:00' }, 'UTC'),
    { end_time: '2026-03-14 17:00:00' },
    'set due date to Mar 14',
  ],
  [
    'due date to one of another year',
    (task) => setDates(task, { start: '2026-03-12T09:00', due: '2027-01-04T17:00' }, 'UTC'),
    { end_time: '2027-01-04 17:00:00' },
    'set due date to Jan 4, 2027',
  ],
  [
    'dates',
    (task) => setDates(task, { start: '', due: '' }, 'UTC'),
    { start_time: null, end_time: null },
    'cleared the start date and cleared the due date',
  ],
])('a change of the %s sends that alone and is told in the history', async (_, change, body, line) => {
  change(now());
  // Zero milliseconds are enough to let the pending promises run: the save ends, and only then is
  // the history written.
  await vi.advanceTimersByTimeAsync(0);
  expect(sent()).toEqual([body]);
  expect(history()).toEqual([line]);
});

test('what is as it was is not sent', async () => {
  const task = now();
  // renameTask itself drops only the blank title. 'Gauge ' goes on trimmed to 'Gauge', which
  // equals the title before, and is held back further on.
  renameTask(task, '  ');
  renameTask(task, 'Gauge ');
  setPriority(task, 'high');
  setPriority(task, null);
  await moveToProject(task, 1, []);
  setDates(task, { start: '2026-03-12T09:00', due: '2026-03-13T17:00' }, 'UTC');
  await vi.advanceTimersByTimeAsync(0);
  expect(sent()).toEqual([]);
});

test('labels that follow each other are one request, which leaves those of colleagues alone, also for a refusal', async () => {
  // Label 2 isn't on the task yet, so its name and color have to come from this list.
  queryClient.setQueryData(['task labels'], { labels: [MAP], palette: [] });
  const theirs = { id: 3, name: 'Field', color: '#22C55E' };
  const present = { status: true, data: { ...TASK, labels: [...(TASK.labels ?? []), theirs] } };
  // Both replies tell of the colleague's label 3, which the page doesn't know of. Taking off 1 and
  // adding 2 therefore sends [3, 2] and not [2].
  first.push(present, present);
  labelTask(now(), [1, 2]);
  labelTask(now(), [2]);
  renameTask(now(), 'Weir');
  expect(now().labels).toEqual([MAP]);
  await vi.advanceTimersByTimeAsync(700);
  // After 700 ms the labels still wait for further changes, and the title behind them hasn't gone
  // out either.
  expect(sent()).toEqual([]);
  sendTaskLabels(7);
  await vi.advanceTimersByTimeAsync(0);
  expect(sent()).toEqual([{ label_ids: [3, 2] }, { title: 'Weir' }]);
  // Two calls, from [1] to [1, 2] and then to [2], are told as one change.
  expect(history()[0]).toBe('added label Map and removed label Bug');

  const told = vi.spyOn(toast, 'error').mockImplementation(() => {});
  answer = refusal;
  first.push({ status: true, data: now() });
  labelTask(now(), []);
  labelTask(now(), [2, 1]);
  await vi.advanceTimersByTimeAsync(800);
  // Neither the emptied list nor Bug stays after the refusal: the task shows what it had before
  // both calls.
  expect(now().labels).toEqual([theirs, MAP]);
  expect(told.mock.calls).toEqual([["Couldn't save labels", 'Not now']]);
  // These are the lines of the labels and the title from above; the refused change adds none.
  expect(history()).toHaveLength(2);
});

// The server ends up with label 3 alone. In the first row the added label 2 is missing there, so
// [3, 2] is sent. In the second row the employee has gone back to [1], so 2 is not added again,
// and 1 isn't either, since it was not the employee who added it.
test.each([
  ['is sent once more', [], [3, 2]],
  ['stays away where the employee takes it off again', [1], [3]],
])('a label that a colleague has overwritten in the same instant %s', async (_, next, label_ids) => {
  queryClient.setQueryData(['task labels'], { labels: [MAP], palette: [] });
  const theirs = { status: true, data: { ...TASK, labels: [{ id: 3, name: 'Field', color: '#22C55E' }] } };
  first.push({ status: true, data: TASK }, { status: true });
  labelTask(now(), [1, 2]);
  await vi.advanceTimersByTimeAsync(800);
  // From here on the server tells of Field alone, as if a colleague's list had replaced the one
  // just sent.
  answer = theirs;
  if (next.length > 0) labelTask(now(), next);
  await vi.advanceTimersByTimeAsync(5000);
  expect(sent()).toEqual([{ label_ids: [1, 2] }, { label_ids }]);
});

test('a refused assignee goes alone', async () => {
  vi.spyOn(toast, 'error').mockImplementation(() => {});
  const first = assign(now(), OWEN, true);
  await first;
  expect(history()).toEqual(['assigned Owen']);
  answer = refusal;
  const second = assign(now(), { ...OWEN, id: 104 }, true);
  // The second person is shown before the server answers. The refusal then takes away 104 and
  // leaves 103, who was accepted earlier.
  expect(now().assigned_members).toHaveLength(2);
  await second;
  expect(now().assigned_members?.map(({ employee_id }) => employee_id)).toEqual([103]);
});
