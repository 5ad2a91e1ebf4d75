/*
 * Sends requests to a test company's server as several of its employees and checks the task
 * endpoints by what they answer, refuse and broadcast. A request goes through ask, which names the
 * employee by email; where events matter, told wraps it and returns what the deed added to the
 * server's list. Refusals are matched by a piece of the error's text, be it a status code or a few
 * words. Steps within a test build on one another, so their order matters.
 */
import { expect, test } from 'vitest';
import type { SentEvent } from '../../client';
import { INES, OWEN, testCompany } from '../../testing';

const server = testCompany();
const HANA = 'hana.sakamoto@tarnfield.com';
const GRETA = 'greta.olofsson@tarnfield.com';

// biome-ignore lint/suspicious/noExplicitAny: the tests say what they expect of an answer.
type Data = any;

const ask = (email: string, method: string, path: string, body?: object) =>
  server.controls.as<Data>(email, method, path, body);

/** What the server tells of a deed, without the counts of the bell. */
async function told(deed: () => Promise<unknown>): Promise<string[]> {
  // The list is expected to grow at its end, so its length beforehand marks where the new events
  // begin: with 7 before and 9 after, slice(7) leaves the last 2.
  const before = (await server.controls.events()).length;
  await deed();
  const events: SentEvent[] = (await server.controls.events()).slice(before);
  return events
    .filter(({ event }) => event !== 'cross_workspace_activity')
    .map(({ channel, event }) => `${channel} ${event}`);
}

test('a colleague moves a task, and the board shows it there', async () => {
  const board = async () => (await ask(INES, 'GET', '/tasks/board')).data;
  expect((await board()).in_progress).toContainEqual(expect.objectContaining({ identifier: 'SV-36' }));
  const move = (status: string) => ask(OWEN, 'POST', '/tasks/SV-36/status', { status });
  expect(await told(() => move('done'))).toEqual(['private-company_12 task.updated']);
  expect((await board()).done).toContainEqual(
    expect.objectContaining({ identifier: 'SV-36', status_key: 'done' }),
  );
  // Asking for the status that the task already has succeeds, yet nothing is written down or told.
  expect(await told(() => move('done'))).toEqual([]);
  await expect(move('lost')).rejects.toThrow('422');
});

test('a column comes page by page, beside the totals of all', async () => {
  const first = await ask(INES, 'GET', '/tasks/board?status=todo&per_page=5');
  expect(first.data).toMatchObject({ in_progress: [], done: [] });
  expect(first.pagination.todo).toMatchObject({ has_more: true, total: 8 });
  expect(first.counts).toEqual({ todo: 8, in_progress: 4, done: 3, rejected: 0 });
  const second = await ask(INES, 'GET', '/tasks/board?status=todo&per_page=5&page=2');
  expect(second.pagination.todo.has_more).toBe(false);
  const ids = [...first.data.todo, ...second.data.todo].map(({ id }: Data) => id);
  // Pages of 5 split the 8 tasks into 5 and 3; 8 different ids mean that the pages share no task
  // and skip none.
  expect(new Set(ids).size).toBe(8);
});

test('a new task reaches those who are to work on it, and nobody else can be given it', async () => {
  const create = (more: object) =>
    ask(INES, 'POST', '/tasks/create', { title: 'Dry the ropes', project_id: 43, ...more });
  // Project 43 does not let 102 have its tasks; project 45 is refused earlier, since Ines may not
  // even see it.
  await expect(create({ member_ids: [102] })).rejects.toThrow('Only members of this project');
  await expect(create({ project_id: 45 })).rejects.toThrow('not a member');
  await expect(create({ title: ' ' })).rejects.toThrow('422');
  await expect(
    create({ start_time: '2026-05-02 09:00:00', end_time: '2026-05-01 09:00:00' }),
  ).rejects.toThrow('422');

  let made: Data;
  const events = await told(async () => {
    made = (await create({ member_ids: [103], label_ids: [28], end_time: '2030-05-01 17:00' })).data;
  });
  expect(made).toMatchObject({
    identifier: 'SV-37',
    end_time: '2030-05-01 17:00:00',
    task_priority: null,
    labels: [{ name: 'Field work' }],
  });
  // Ines belongs to the task as its creator, but the personal notice goes to 103 alone. The order
  // counts too: the creation is told before the assignment.
  expect(events).toEqual([
    'private-task-assigned.12 TaskCreated',
    'private-task-assigned.12 TaskAssigned',
    'private-activity.103 new_activity',
  ]);
  expect((await ask(OWEN, 'GET', '/tasks/sv-37')).data).toMatchObject({
    id: made.id,
    my_status: 'not_started',
  });
});

test('only what a request names is changed, and the history says it', async () => {
  // The label_ids replace the whole set, so naming Radio alone takes Bug and Firmware away; the
  // title, left out of the request, stays.
  const { data } = await ask(HANA, 'PUT', '/tasks/GF-118', { task_priority: 'low', label_ids: [31] });
  expect(data).toMatchObject({ title: 'Gauge stays silent after a cold restart', task_priority: 'low' });
  const { activities } = (await ask(INES, 'GET', '/tasks/901/activity?limit=1')).data;
  expect(activities).toMatchObject([
    {
      actor: { type: 'employee', name: 'Hana Sakamoto' },
      messages: ['set priority to Low', 'added label Radio', 'removed labels Bug, Firmware'],
    },
  ]);
  // Greta may not see the task, so she is stopped before the right to edit is looked at.
  await expect(ask(GRETA, 'PUT', '/tasks/901', { title: 'Mine' })).rejects.toThrow('not a member');
  // Everybody sees the tasks of an open project; those who do not work on them leave them as they are.
  expect((await ask(INES, 'GET', '/tasks/KT-3')).data).toMatchObject({ can_edit: false });
  await expect(ask(INES, 'PUT', '/tasks/KT-3', { title: 'Mine' })).rejects.toThrow('403');
});

test('a task that becomes personal is gone for everybody else', async () => {
  const events = await told(() => ask(INES, 'PUT', '/tasks/RB-236', { project_id: null }));
  // The channel is that of the project the task has left, or the colleagues' boards would not hear
  // that it is gone.
  expect(events).toContain('private-company_12 task.updated');
  expect((await ask(INES, 'GET', '/tasks/904')).data).toMatchObject({
    identifier: null,
    is_personal: true,
    assigned_members: [{ employee_id: 101 }],
  });
  // A 404 and not a 403, so that the answer does not give away that the task exists.
  await expect(ask('leila.farrokh@tarnfield.com', 'GET', '/tasks/904')).rejects.toThrow('404');
  expect(await told(() => ask(INES, 'PUT', '/tasks/904', { title: 'Secret' }))).toEqual([
    'private-user_101 task.updated',
  ]);
  // The task takes the next number of project 41 on entering it; its old RB-236 does not return.
  expect((await ask(INES, 'PUT', '/tasks/904', { project_id: 41 })).data.identifier).toBe('GF-122');
});

test('time is counted while a task is in progress and its assignee at work', async () => {
  const begin = async (id: string) =>
    (await ask(INES, 'POST', `/tasks/${id}/status`, { status: 'in_progress' })).data.timer.action;
  const isRunning = async (id: string) => (await ask(INES, 'GET', `/tasks/${id}`)).data.tracker.is_running;
  expect(await begin('GF-118')).toBe('not_checked_in');
  await ask(INES, 'POST', '/check-in');
  // Ines already has a timer on GF-118 but none on GF-112, hence resumed here and started there.
  expect(await begin('GF-118')).toBe('resumed');
  expect(await begin('GF-118')).toBe('already_running');
  expect(await begin('GF-112')).toBe('started');
  expect([await isRunning('GF-118'), await isRunning('GF-112')]).toEqual([false, true]);
  await ask(INES, 'POST', '/check-out');
  expect(await isRunning('GF-112')).toBe(false);
});

test('a deleted task waits in the trash and comes back whole', async () => {
  await expect(ask(OWEN, 'DELETE', '/tasks/GF-118')).rejects.toThrow('403');
  const events = await told(() => ask(INES, 'DELETE', '/tasks/GF-118'));
  // The members other than Ines hear of it, in the order in which the task lists them.
  expect(events).toEqual([
    'private-company_12 task.deleted',
    'private-activity.106 new_activity',
    'private-activity.105 new_activity',
  ]);
  await expect(ask(INES, 'GET', '/tasks/901')).rejects.toThrow('404');
  const [entry] = (await ask(INES, 'GET', '/tasks/trash')).data.tasks;
  expect(entry).toMatchObject({ task_id: 901, deleted_by: { id: 101 } });
  const restore = () => ask(INES, 'POST', `/tasks/trash/${entry.id}/restore`);
  expect((await restore()).data).toEqual({ task_id: 901, skipped_items: 0 });
  await expect(restore()).rejects.toThrow('404');
  expect((await ask(INES, 'GET', '/tasks/901')).data).toMatchObject({ unread_chat_count: 3 });
});
