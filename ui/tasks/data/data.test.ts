/*
 * Holds the data functions of tasks to exact results: statuses and rights, due days and time
 * zones, the text of requests, and the notices that follow a changed status. Functions of time are
 * given a fixed moment, mostly `NOON`, so that the real date does not matter. The services run as
 * they are up to `fetch`, which is a mock: a test that sends something first sets the answer, and
 * `sent` then shows the last request. The display zone and the last project live in localStorage,
 * which is emptied after each test so that the next one starts without them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TIMEZONE_STORAGE_KEY } from '../../core/time';
import { toast } from '../../core/toast';
import { changeTaskStatus } from './change-status';
import { defaultNewTaskProject, keepLastProject } from './last-project';
import { projectService } from './project-service';
import type { Task } from './records';
import { taskService } from './service';
import { canEditTask, toUiStatus } from './status';
import {
  daysUntilDue,
  dueStateOf,
  onShownClocks,
  relativeTimeAgo,
  shortTaskDate,
  shownToday,
  toApiLocalDateTime,
  trashDaysLeft,
} from './times';

const fetchMock = vi.fn<typeof fetch>();
/**
 * The last request as method, path behind `/employee`, and parsed body. A request without a body
 * gives undefined in the third place, because `&&` stops there.
 */
const sent = () => {
  const [address, { method, body } = {}] = fetchMock.mock.lastCall ?? [];
  return [method, `${address}`.split('/employee')[1], body && JSON.parse(`${body}`)];
};

beforeEach(() => {
  vi.stubGlobal('fetch', fetchMock);
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
  // Only this gives the real `fetch` back; restoring mocks does not undo a stubbed global.
  vi.unstubAllGlobals();
  localStorage.clear();
});

test.each<[Partial<Task> | undefined, string]>([
  [{ status_key: 'done', status: 'pending' }, 'done'],
  [{ status: 'paused' }, 'inProgress'],
  [{ status: 'rejected' }, 'canceled'],
  [{ status_key: 'lost', status: 'stopped' }, 'canceled'],
  [{}, 'todo'],
  [undefined, 'todo'],
])('%j is %s', (task, status) => expect(toUiStatus(task)).toBe(status));

test('anyone who created a task may change it, unless the server says otherwise', () => {
  expect(
    [{ is_creator: true }, { employee_id: 101 }, { is_admin: true, can_edit: false }].map((task) =>
      canEditTask({ id: 1, ...task }),
    ),
  ).toEqual([true, false, false]);
});

/**
 * Months count from 0, so this is 12 March 2026, at noon on the machine's own clock and not in
 * UTC.
 */
const NOON = new Date(2026, 2, 12, 12).getTime();

// Days count here, not hours: 08:00 is past at noon and still 'today', while 23:59 of the day
// before is 'overdue'. A done task is not late even if the server says so, but a canceled one is.
// A time that cannot be read counts as 'later'.
test.each<[string, Partial<Task>, string]>([
  ['this morning', { end_time: '2026-03-12 08:00:00' }, 'today'],
  ['tomorrow', { end_time: '2026-03-13 23:59:00' }, 'tomorrow'],
  ['in two days', { end_time: '2026-03-14 00:00:00' }, 'later'],
  ['yesterday', { end_time: '2026-03-11 23:59:00' }, 'overdue'],
  ['yesterday, and done', { end_time: '2026-03-11 23:59:00', status_key: 'done', is_overdue: true }, 'later'],
  ['late by the server, and canceled', { status_key: 'canceled', is_overdue: true }, 'overdue'],
  ['no time', { end_time: 'soon' }, 'later'],
])('a task due %s', (_, task, state) => expect(dueStateOf({ id: 1, ...task }, NOON)).toBe(state));

test('a list shows the day on which a task is due where the employee is, as its page does', () => {
  // The zone is stored as JSON, so the inner quotes belong to the value.
  localStorage.setItem(TIMEZONE_STORAGE_KEY, '"Pacific/Honolulu"');
  // London is on UTC in mid-March, and Honolulu is ten hours behind: 08:30 on the 13th becomes
  // 22:30 on the 12th. The bare date below has no time to move and stays the 13th.
  const due = onShownClocks('2026-03-13 08:30:00', 'Europe/London');
  expect(shortTaskDate(due, NOON)).toBe('Mar 12');
  expect(shortTaskDate(onShownClocks('2026-03-13', 'UTC'), NOON)).toBe('Mar 13');
  // 09:00 UTC is 23:00 on the 12th in Honolulu. The present must be moved to the same clocks as
  // the due time, or the two days would not match.
  const now = Date.parse('2026-03-13T09:00Z');
  expect(dueStateOf({ id: 1, end_time: due }, shownToday(now))).toBe('today');
});

test('days are counted by the calendar, also where clocks change', () => {
  // Where clocks go forward in between, midnight to midnight is an hour short of 31 days, and
  // counting full 24 hours would give 30.
  expect(daysUntilDue('2026-04-12 00:10:00', NOON)).toBe(31);
});

test.each([
  [0, 'just now'],
  [45, '1min ago'],
  [59.4 * 60, '59min ago'],
  [23 * 3600, '23h ago'],
  [6 * 86_400, '6d ago'],
])('%d seconds ago', (seconds, text) => expect(relativeTimeAgo(NOON - seconds * 1000, NOON)).toBe(text));

test('a deleted task counts the days that are left', () => {
  // 25 hours are left, and a day that has begun counts whole. A date that is past or empty gives
  // 0, not a negative number or NaN.
  expect(trashDaysLeft('2026-03-13T13:00:00Z', Date.parse('2026-03-12T12:00:00Z'))).toBe(2);
  expect([trashDaysLeft('2026-03-01 00:00:00', NOON), trashDaysLeft('', NOON)]).toEqual([0, 0]);
});

test('a time chosen in the display zone is sent as one of the shift', () => {
  localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('Europe/London'));
  // 20:30 in London is 20:30 UTC, and Kolkata is 5:30 ahead, so the date moves on as well.
  expect(toApiLocalDateTime('2026-03-12T20:30', 'Asia/Kolkata')).toBe('2026-03-13 02:00:00');
  expect(toApiLocalDateTime('2026-03-12')).toBe('2026-03-12 00:00:00');
});

test('a change names only what it changes', async () => {
  // Makes a new Response for each call, since a body can be read only once.
  fetchMock.mockImplementation(async () => Response.json({ status: true, data: { task_id: 7 } }));
  const { task } = await taskService.createTask({
    title: 'Ropes',
    project_id: null,
    start_time: '2026-03-12T09:00',
  });
  // On creation a null project is left out; in the update below it is sent, because there it takes
  // the task out of its project.
  expect(sent()).toEqual(['POST', '/tasks/create', { title: 'Ropes', start_time: '2026-03-12 09:00:00' }]);
  expect(task.id).toBe(7);
  await taskService.updateTask(7, { project_id: null });
  expect(sent()).toEqual(['PUT', '/tasks/7', { project_id: null }]);
  expect((await taskService.getTask('A/B-7')).id).toBe(7);
  // The slash in the key is encoded, so that it stays one segment of the path.
  expect(sent()).toEqual(['GET', '/tasks/A%2FB-7', undefined]);
  await projectService.getProjectTasks(41, { page: 1, assignee: 'me', search: '' });
  expect(sent()).toEqual(['GET', '/projects/41/tasks?page=1&assignee=me', undefined]);
  fetchMock.mockImplementation(async () => Response.json({ status: true, data: { project_id: 41 } }));
  expect(await projectService.getProject(41)).toMatchObject({ members: [], teams: [], labels: [] });
});

test('a refusal is one, whatever its status code', async () => {
  // The status code is 200 here, so only `status: false` tells of the refusal.
  fetchMock.mockImplementation(async () => Response.json({ status: false, message: 'Name taken' }));
  await expect(projectService.createProject({ project_name: 'Gauge' })).rejects.toThrow('Name taken');
  await expect(taskService.removeTaskMember(1, 2)).rejects.toThrow('Name taken');
});

// 'already_running' is not worth a notice, so only the warning remains. A warning without a
// message gets the general sentence.
test.each([
  [{ action: 'not_checked_in', message: 'Check in.' }, [], [['info', 'Status changed', 'Check in.']]],
  [{ action: 'resumed', message: 'On.' }, [], [['success', 'Timer resumed', 'On.']]],
  [{ action: 'already_running', message: 'On.' }, ['Billed.'], [['warning', 'Reopened', 'Billed.']]],
  [undefined, [{}], [['warning', 'Reopened', 'This task is on a committed invoice.']]],
])('a changed status tells of the timer: %j, %j', async (timer, warnings, notices) => {
  const told: string[][] = [];
  for (const kind of ['info', 'success', 'warning'] as const)
    vi.spyOn(toast, kind).mockImplementation(
      (title: string, text = '') => void told.push([kind, title, text]),
    );
  fetchMock.mockImplementation(async () => Response.json({ status: true, data: { timer }, warnings }));
  // The two statuses must differ, or `changeTaskStatus` returns before it sends anything.
  await changeTaskStatus({ id: 1 }, 'todo', 'inProgress');
  expect(told).toEqual(notices);
});

test('a new task goes where the last one went, as long as that project takes it', () => {
  const projects = [{ project_id: 41 }, { project_id: 42, can_create_tasks: false }];
  const after = (project: number | null) => keepLastProject(project) && defaultNewTaskProject(projects);
  // Must come before the first `keepLastProject`, while nothing is stored.
  expect(defaultNewTaskProject(projects)).toBeUndefined();
  // 42 takes no new tasks and 43 is not in the list, so neither is offered. Null is a choice that
  // was kept, "no project", and differs from undefined, where nothing is known.
  expect([41, 42, 43, null].map(after)).toEqual([41, undefined, undefined, null]);
});
