/*
 * Pins down which forms of an answer the services understand and the one form they make of them.
 * `fetch` is replaced by a function that passes the path to `answer` and wraps what it returns in
 * a Response, so the services' own reading of it is what gets tested. One table pairs calls with
 * answers and their results; a second holds answers that must be refused. The tests after them
 * follow operations that need more than one request.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { projectService } from './project-service';
import { taskService } from './service';

const answer = vi.fn<(path: string) => unknown>();

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.stubGlobal('fetch', async (address: string) => {
    const body = answer(`${address}`.split('/employee')[1] ?? '');
    // A string goes out as it is, so 'OK' arrives as text that is not JSON. Stringified, it would
    // gain quotes and be valid JSON.
    return new Response(typeof body === 'string' ? body : JSON.stringify(body));
  });
});
afterEach(() => {
  // Drops the counted calls too, on which the test of the large pages relies, and any answers left
  // over from `mockReturnValueOnce`.
  answer.mockReset();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const OWEN = { employee_id: 103, name: 'Owen' };
const BUG = { id: 4, name: 'Bug', color: '#EF4444' };
const RIVER = { project_id: 41, project_name: 'River' };
/**
 * What a project gets for the lists that its answer lacks or gives as null.
 */
const NO_PROJECT = { members: [], member_ids: [], teams: [], labels: [] };

/**
 * Taken off their object, these functions are called without `this` and must not depend on it.
 */
const { getTask, getTaskBoard, getColumn, getOwnTasks, createTask, updateTask, setTaskStatus } = taskService;
const { getTaskMembers, getAssignableMembers, getTaskActivity, getTrash, getTaskLabels, createTaskLabel } =
  taskService;
const { getProject, getProjects, getMyProjects, getProjectTasks, getProjectActivity, createProject } =
  projectService;

/**
 * The rows about chats use this to show which field wins: `chat_group_id` goes before `group_id`,
 * and where it is null, `task_chat` is asked. A `tracker` without a `tracker_id` is no timer: its
 * chat is taken over and the rest dropped.
 */
const task = (fields: object) => () => ({ status: true, data: { id: 7, ...fields } });
const board = (fields: object, more?: object) => () => ({ status: true, data: fields, ...more });
/**
 * Adds no id, for answers that are lists or that name their id otherwise, such as `task_id`.
 */
const data = (fields: unknown) => () => ({ status: true, data: fields });

// Each row has a name, the call, the answer and the expected result. Ids that come as strings must
// leave as numbers, since '7' would not equal a known 7 when tasks are looked up. Defaults show as
// well: a trash that does not say how long it keeps tasks gets 30 days, and a project named once
// beside its tasks is written into each of them.
test.each<[string, () => Promise<unknown>, () => unknown, unknown]>([
  ['a task by task_id', () => getTask(7), data({ task_id: '7' }), { id: 7 }],
  [
    'the own progress',
    () => getTask(7),
    task({ my_status: 'paused' }),
    { id: 7, assignment_status: 'paused' },
  ],
  [
    'a former status',
    () => getTask(7),
    task({ status: 'completed' }),
    expect.objectContaining({ status_key: 'done' }),
  ],
  [
    'people by id',
    () => getTask(7),
    task({ assigned_members: [{ id: '103', name: 'Owen' }] }),
    { id: 7, assigned_members: [OWEN] },
  ],
  ['labels', () => getTask(7), task({ labels: [{ ...BUG, id: '4' }] }), { id: 7, labels: [BUG] }],
  [
    'a chat as chat_group_id',
    () => getTask(7),
    task({ chat_group_id: 55, group_id: 1 }),
    { id: 7, chat_group_id: 55 },
  ],
  [
    'a chat as tracker_chat_group_id',
    () => getTask(7),
    task({ tracker_chat_group_id: '55' }),
    { id: 7, chat_group_id: 55 },
  ],
  [
    'a chat in task_chat',
    () => getTask(7),
    task({ chat_group_id: null, task_chat: { group_id: 55 } }),
    { id: 7, chat_group_id: 55 },
  ],
  [
    'a chat in the tracker, which is no timer',
    () => getTask(7),
    task({ tracker: { chat_group_id: 55 } }),
    { id: 7, chat_group_id: 55 },
  ],
  [
    'a chat in the tracker of a timer',
    () => getTask(7),
    task({ tracker: { tracker_id: '3', is_paused: true, chat_group_id: 55 } }),
    { id: 7, chat_group_id: 55, tracker: { tracker_id: 3, is_paused: true } },
  ],
  ['a chat as group_id', () => getTask(7), task({ group_id: 55 }), { id: 7, chat_group_id: 55 }],

  [
    'a created task',
    () => createTask({ title: 'New' }),
    data({ task_id: 9, timer: { action: 'started' } }),
    { task: { id: 9 }, timer: { action: 'started' } },
  ],
  ['a changed task', () => updateTask(7, {}), data({ task_id: 7, title: 'New' }), { id: 7, title: 'New' }],
  ['a change without a record', () => updateTask(7, {}), () => ({ status: true }), {}],
  ['a status that is said in a word', () => setTaskStatus(7, 'done'), () => 'OK', {}],

  [
    'the board with its pages',
    () => getTaskBoard(),
    board({ todo: [{ id: 7, status_key: 'done' }] }, { pagination: { todo: { has_more: true, total: 57 } } }),
    { todo: { tasks: [{ id: 7, status_key: 'todo' }], total: 57, hasMore: true } },
  ],
  [
    'the board with its counts',
    () => getTaskBoard(),
    board({ todo: [], rejected: [{ id: 7 }] }, { pagination: { todo: {} }, counts: { todo: 57 } }),
    {
      todo: { tasks: [], total: 57, hasMore: false },
      canceled: { tasks: [{ id: 7, status_key: 'canceled' }], total: 1, hasMore: false },
    },
  ],

  [
    'the members of a task',
    () => getTaskMembers(7),
    data({ members: [{ id: 103, name: 'Owen' }] }),
    { members: [OWEN], assignable_members: [] },
  ],
  [
    'who can be assigned',
    () => getAssignableMembers(),
    data({ members: [OWEN], scope: 'project' }),
    { members: [OWEN], scope: 'project' },
  ],
  ['the history of a task', () => getTaskActivity(7), data({ activities: [{ id: 1 }] }), [{ id: 1 }]],
  [
    'the trash',
    () => getTrash(),
    data({ tasks: [{ id: '1', task_id: '7' }] }),
    { retention_days: 30, tasks: [{ id: 1, task_id: 7 }] },
  ],
  [
    'an empty trash',
    () => getTrash(),
    data({ retention_days: 7, tasks: null }),
    { retention_days: 7, tasks: [] },
  ],
  ['the labels', () => getTaskLabels(), data({ labels: [BUG] }), { labels: [BUG], palette: [] }],
  ['a created label', () => createTaskLabel('Bug', 'red'), data({ label: BUG }), BUG],
  ['a created label, bare', () => createTaskLabel('Bug', 'red'), data(BUG), BUG],

  [
    'the projects by id and name',
    () => getProjects(),
    data([{ id: '41', name: 'River' }]),
    { projects: [RIVER], canCreateProjects: true },
  ],
  ['the own projects', () => getMyProjects(), data([RIVER]), [RIVER]],
  ['a created project', () => createProject({ project_name: 'River' }), data(RIVER), RIVER],
  [
    'a project',
    () => getProject(41),
    data({ ...RIVER, members: [{ id: 103, name: 'Owen' }], teams: null, lead: OWEN }),
    { ...RIVER, ...NO_PROJECT, members: [OWEN], lead: OWEN },
  ],
  ['the history of a project', () => getProjectActivity(41), data({ activities: [] }), []],
  [
    'tasks whose project is named once',
    () => getProjectTasks(41, {}),
    data({ tasks: [{ id: 7 }], project: RIVER, pagination: { last_page: '2', total: 120 } }),
    { tasks: [{ id: 7, ...RIVER }], lastPage: 2, total: 120 },
  ],
])('reads %s', async (_, ask, said, expected) => {
  answer.mockImplementation(said);
  // `toEqual` overlooks keys whose value is undefined, but any other surplus field fails the row.
  expect(await ask()).toEqual(expected);
});

// These bodies all say `status: true` and come close to a known form, yet lack the part that is
// looked for. Read as empty, they would tell the employee that there are no tasks or projects
// where there may be some, so the call has to reject.
test.each<[string, () => Promise<unknown>, unknown]>([
  ['the board', () => getTaskBoard(), { status: true, data: { pending: [{ id: 7 }] } }],
  ['a task', () => getTask(7), { status: true, data: { uuid: 7 } }],
  ['the members of a task', () => getTaskMembers(7), { status: true, data: [OWEN] }],
  ['the history of a task', () => getTaskActivity(7), { status: true, data: { entries: [{ id: 1 }] } }],
  ['the trash', () => getTrash(), { status: true, trash: [] }],
  ['the projects', () => getMyProjects(), { status: true, data: { projects: [RIVER] } }],
  ['a project', () => getProject(41), { status: true, project: RIVER }],
  ['a project one deeper', () => getProject(41), { status: true, data: { project: RIVER } }],
  ['the tasks of a project', () => getProjectTasks(41, {}), { status: true, data: { items: [] } }],
])('fails where %s came in a form that nobody knows, and names it in the log', async (_, ask, body) => {
  answer.mockReturnValue(body);
  await expect(ask()).rejects.toMatchObject({ name: 'UnexpectedForm' });
  // The calls are searched as one text, so it does not matter which argument carries the message.
  expect(JSON.stringify(vi.mocked(console.error).mock.calls)).toContain('Unexpected form of the answer');
});

test('all own tasks come in large pages, once each', async () => {
  const ids = Array.from({ length: 120 }, (_, place) => ({ id: place + 1 }));
  answer.mockImplementation((path) => {
    const query = new URLSearchParams(path.split('?')[1]);
    // Without a query this gives the first 20, as the board does.
    const size = Number(query.get('per_page') ?? 20);
    // The end of the page: page 2 of 20 ends at 40 and takes the places 20 to 39. Past the last
    // task `slice` just returns fewer.
    const end = Number(query.get('page') ?? 1) * size;
    const todo = ids.slice(end - size, end);
    return {
      status: true,
      data: { todo, done: [] },
      pagination: { todo: { has_more: end < 120, total: 120 } },
    };
  });
  // The board's first 20 tasks come again in the large pages; counted twice, they would make 140.
  expect(await getOwnTasks()).toHaveLength(120);
  expect(await getColumn('todo')).toHaveLength(120);
  expect(answer.mock.calls[0]).toEqual(['/tasks/board']);
  expect(answer).toHaveBeenCalledTimes(5);
});

test('a project whose change was answered without it is asked for', async () => {
  // The first answer confirms the change without a record, the second is for the request that then
  // reads the project. `updateTask` differs: in the table above it gives an empty object for such
  // an answer.
  answer.mockReturnValueOnce({ status: true }).mockReturnValueOnce({ status: true, data: RIVER });
  expect(await projectService.updateProject(41, {})).toMatchObject(RIVER);
});
