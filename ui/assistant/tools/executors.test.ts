/*
 * Runs the reading and acting tools directly against a served set of answers, and checks what they
 * tell the model, which requests they send and what their undo sends. Each test first sets its
 * answers, which also starts a new record of requests, then runs tools and reads that record. The
 * clock, the employee's time zone and the shift's time zone are fixed before each test, so times
 * can be compared as exact text.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire, listen } from '../../core/events';
import { networkManager } from '../../core/network';
import {
  type Answers,
  INES,
  profile,
  Refused,
  type SentRequest,
  serve,
  signedIn,
} from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import { TIMEZONE_STORAGE_KEY } from '../../core/time';
import { toast } from '../../core/toast';
import { currentScope } from '../core/scope';
import type { ToolInput } from '../core/types';
import { actionTools } from './act';
import type { ToolName } from './catalogue';
import type { ToolExecutors } from './executor';
import { readTools } from './read';

/**
 * Replaced by each call of `answer`, so a test has to call it before it runs a tool or reads
 * `changes`.
 */
let sent: SentRequest[];
/**
 * Unless a test says otherwise the company has no employees; the test's own answers are spread
 * last and win.
 */
const answer = (answers: Answers) => {
  sent = serve({ '/company-employees': { data: [] }, ...answers });
};
/**
 * Goes past `runAssistantTool`, so ids are not turned into numbers and no approval is involved: a
 * tool gets the input exactly as the test wrote it.
 */
const run = (name: string, input: ToolInput = {}) => {
  const tool = ({ ...readTools, ...actionTools } as ToolExecutors)[name as ToolName];
  if (!tool) throw new Error(`There is no tool ${name}`);
  return tool(input, currentScope());
};
/**
 * Everything but the reads, in the order sent. An expected list therefore also proves that nothing
 * else was changed.
 */
const changes = () =>
  sent.filter(({ method }) => method !== 'GET').map(({ method, path, body }) => [method, path, body]);

// Only `Date` is faked, so timers and promises go on as usual. The moment is 11:20 in New York and
// 16:20 in Oslo; the shift of 16:00–23:30 in Oslo is 11:00 AM–6:30 PM for the employee.
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-12T15:20:00Z') });
  vi.spyOn(console, 'error').mockReturnValue();
  const shift = { start_time: '16:00', end_time: '23:30', time_zone: 'Europe/Oslo', pivot: { shift_id: 12 } };
  createSession().setAuth(signedIn(1, { profileData: profile(1, { shifts: [shift] }) }));
  localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('America/New_York'));
});
afterEach(() => {
  fire('workspace:changed');
  localStorage.clear();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

// Task 2 is due on March 20, after the fixed day of March 12, and still counts as overdue: the
// server's `isExpired` decides, not the date. Task 3 carries the flag too, but it is done, so it
// adds to the count of done tasks and not to the overdue ones.
test('tasks come with what is overdue first, and only those that were asked for', async () => {
  const task = (id: number, end_time: string, more = {}) => ({ id, title: `T${id}`, end_time, ...more });
  const todo = [task(1, '2026-03-13 10:00:00'), task(2, '2026-03-20 10:00:00', { isExpired: true })];
  answer({ '/tasks/board': { data: { todo, done: [task(3, '', { isExpired: true })] } } });
  const { text, summary } = await run('get_my_tasks');
  expect(summary).toBe('2 tasks · 1 overdue');
  expect(text).toContain('Task counts: 0 in progress, 2 to do, 1 done. Showing: open.');
  expect(text.split('\n').slice(-2)).toEqual([
    '  - "T2" — OVERDUE, was due Fri, Mar 20  [task id 2]',
    '  - "T1" — due Fri, Mar 13  [task id 1]',
  ]);
});

// Check-in times are in the shift's zone, so 16:10 is compared with 16:00 and not with 11:00. At
// 05:00 the difference is 11 hours before this shift, not 13 hours after the start of the day
// before.
test.each([
  ['16:10', ' — 10m after the shift start'],
  ['15:40', ' — 20m before the shift start'],
  ['16:00', ' — exactly on time'],
  ['05:00', ' — 11h 0m before the shift start'],
])('anyone who checked in at %s did so%s', async (check_in, difference) => {
  answer({ '/current-summary': { data: { is_checkedout: false, check_in, active_time: '20m' } } });
  const { text, summary } = await run('get_my_shift');
  expect(text).toContain(`${difference}. (Any grace period`);
  expect(text).toContain("Shift: 11:00 AM–6:30 PM (the team's shift is 16:00–23:30 in");
  expect(summary).toBe('In shift · ends in 7h 10m');
});

// The twelve chats have 10 to 21 unread messages. The eight fullest have 14 to 21, which adds up
// to the 140 in the summary; the other four must not be counted or read.
test('catching up reads the eight fullest chats, and fifteen messages of each at most', async () => {
  const groups = Array.from({ length: 12 }, (_, n) => ({ id: n + 1, name: `c${n}`, unread_count: n + 10 }));
  answer({
    '/chat/contacts': { data: { groups, contacts: [] } },
    '/chat/group/messages/12': { data: { messages: [{ id: 1, message: 'Ice!' }] } },
  });
  const { text, summary } = await run('catch_up');
  expect(summary).toBe('140 unread in 8 chats');
  expect(text).toContain('#c11 — 21 unread:\n  Someone (): Ice!  [message id 1]');
  // Takes the chat's id out of each path. The set counts chats and not requests, so asking twice
  // for one chat would not matter.
  const chats = sent.flatMap(({ path }) => /group\/messages\/(\d+)/.exec(path)?.[1] ?? []);
  expect(new Set(chats).size).toBe(8);
});

test('the list of chats says what was said last as people read it', async () => {
  const hana = { id: 4, name: 'Hana', last_message: '@9, 2\u2060*3 *isn’t* 5' };
  answer({
    '/chat/contacts': { data: { groups: [], contacts: [hana] } },
    '/company-employees': { data: [{ id: 9, name: 'Omar Reyes' }] },
  });
  expect((await run('list_chats')).text).toContain('Hana — last: "@Omar Reyes, 2*3 *isn’t* 5"');
});

// The rows sit under a key that no tool expects. A tool that took this for an empty list would
// make the model say that there are no messages, so each has to fail instead.
test.each<[string, ToolInput?]>([
  ['list_chats'],
  ['catch_up'],
  ['read_chat', { channel_id: 12 }],
  ['search_chat', { query: 'ice' }],
  ['read_task_chat', { task_id: 7 }],
  ['list_task_chats'],
  ['get_announcements'],
])(
  '%s says of an answer in a strange form that it cannot be read, not that there is nothing',
  async (tool, input) => {
    const strange = { data: { rows: [{ id: 1, message: 'Ice!' }] } };
    const paths = ['contacts', 'group/messages/12', 'search'].map((path) => `/chat/${path}`);
    const others = ['/tasks/7/chat/messages', '/task-chats', '/announcements'];
    answer(Object.fromEntries([...paths, ...others].map((path) => [path, strange])));
    await expect(run(tool, input)).rejects.toThrow('Couldn’t read');
  },
);

// A 401 would normally matter to the whole app. Here neither a toast nor the event
// `auth:unauthorized` may come from a tool that reads, whether the network is there or not.
test.each([
  ['refuses', true],
  ['cannot be reached', false],
])(
  'where the company %s, a tool that reads tells the model alone, and ends no session',
  async (_, isOnline) => {
    const refused = new Refused(401, { message: 'Not for you.' });
    // The proxy gives the same refusal for whatever path is looked up, so tools added to
    // `readTools` are covered without naming their paths.
    sent = serve(new Proxy({}, { get: () => refused }));
    vi.spyOn(networkManager, 'isOnline', 'get').mockReturnValue(isOnline);
    const told = vi.spyOn(toast, 'error').mockReturnValue();
    const ended = vi.fn();
    const stop = listen('auth:unauthorized', ended);
    // One input with the ids and the query that the tools ask for between them, so that the same
    // object can go to each tool.
    const input = { task_id: 7, project_id: 4, channel_id: 12, query: 'ice' };
    // Collects the names rather than stopping at the first, so a failed run shows each tool that
    // made itself heard. The mocks are cleared after each tool, else one would be blamed for the
    // one before.
    const failing: string[] = [];
    for (const tool of Object.keys(readTools)) {
      await run(tool, input).catch(() => {});
      if (told.mock.calls.length + ended.mock.calls.length > 0) failing.push(tool);
      told.mockClear();
      ended.mockClear();
    }
    stop();
    expect(failing).toEqual([]);
  },
);

// The description has 5,000 characters before its last line, and that line must still arrive, else
// a rewrite by the model would lose it. Of two equal messages one keeps its line breaks and the
// other is put on one line. Each message has the id of its sender, which tells the two apart in
// the text.
test('what the model writes anew to change a part of it, it has read as it was written', async () => {
  const description = 'Step\n'.repeat(1000);
  const message = '**Plan**\n- key\n- code';
  const messages = [INES, { id: 8, name: 'Owen' }].map((sender) => ({ id: sender.id, message, sender }));
  answer({
    '/tasks/5': { data: { id: 5, title: 'Move', description: `${description}Lock the door` } },
    '/tasks/5/chat/messages': { data: { messages } },
  });
  const { text } = await run('get_task_details', { task_id: 5 });
  expect(text).toContain(`${description}Lock the door`);
  expect(text).toContain(`[message id 3] Ines Halvorsen (): ${message}`);
  expect(text).toContain('[message id 8] Owen (): **Plan** - key - code');
});

// The `#` has to be encoded as `%23`, since a bare one would start the fragment of the address.
// `7/clear` is refused before it can lead to another path.
test('a task is found by its number as people write it', async () => {
  answer({ '/tasks/%237/chat/messages': { data: { messages: [] } } });
  expect((await run('read_task_chat', { task_id: '#7' })).summary).toBe('No messages');
  await expect(run('read_task_chat', { task_id: '7/clear' })).rejects.toThrow('There is no such id.');
});

// The turn ends while the request is under way. The stub throws only if the signal that it was
// given follows the turn's signal; otherwise it answers with an empty list.
test('what a tool reads ends with its turn', async () => {
  const turn = new AbortController();
  vi.stubGlobal('fetch', async (_: string, { signal }: RequestInit) => {
    turn.abort();
    signal?.throwIfAborted();
    return Response.json({ data: { contacts: [] } });
  });
  await expect(readTools.list_chats({}, { ...currentScope(), signal: turn.signal })).rejects.toThrow();
});

// Each row holds the tool, its input, the server's answers, the changes expected from the run and
// its undo together, and what the undo says. The served answers do not change with what is sent.
// So in the row with `description_before` the undo still reads `Theirs` where `Ours` was written,
// takes it for a later edit and puts back the key alone. The meeting at 17:00 in New York is sent
// as 23:00 in Oslo, the shift's zone.
test.each<[string, ToolInput, Answers, unknown[][], string | undefined]>([
  [
    'create_task',
    { title: 'Call', end_time: '2026-09-25', priority: 'urgent', member_ids: [3], status: 'todo' },
    { '/tasks/board': { data: { todo: [] } }, '/tasks/create': { data: { id: 7 } }, '/tasks/7': {} },
    [
      ['POST', '/tasks/create', { title: 'Call', end_time: '2026-09-26 00:00:00', task_priority: 'high' }],
      ['DELETE', '/tasks/7', undefined],
    ],
    "Deleted it (it's in the trash if you need it back).",
  ],
  [
    'set_task_status',
    { task_id: 7, status: 'done' },
    { '/tasks/7': { data: { id: 7, status_key: 'in_progress' } }, '/tasks/7/status': {} },
    [
      ['POST', '/tasks/7/status', { status: 'done' }],
      ['POST', '/tasks/7/status', { status: 'in_progress' }],
    ],
    'Set it back to In progress.',
  ],
  [
    'set_task_status',
    { task_id: 7, status: 'done' },
    { '/tasks/7': { data: { id: 7, status_key: 'done' } }, '/tasks/7/status': {} },
    [['POST', '/tasks/7/status', { status: 'done' }]],
    undefined,
  ],
  [
    'update_project',
    { project_id: 4, key: 'NEW', status: 'done' },
    { '/projects/4': { data: { id: 4, project_key: 'OLD', status_key: 'archived' } } },
    [
      ['PUT', '/projects/4', { key: 'NEW', status: 'done' }],
      ['PUT', '/projects/4', { key: 'OLD', status: 'in_progress' }],
    ],
    'Put the project back the way it was.',
  ],
  [
    'update_project',
    { project_id: 4, key: 'NEW', description: 'Ours', description_before: 'Theirs' },
    { '/projects/4': { data: { id: 4, project_key: 'OLD', description: 'Theirs' } } },
    [
      ['PUT', '/projects/4', { key: 'NEW', description: 'Ours' }],
      ['PUT', '/projects/4', { key: 'OLD' }],
    ],
    'Left what somebody has written there since.',
  ],
  [
    'create_meeting',
    { title: 'Tea', date_time: '2026-09-25 17:00', participant_ids: [3] },
    { '/meetings': { data: { id: 9 } }, '/meetings/9': {} },
    [
      [
        'POST',
        '/meetings',
        expect.objectContaining({ scheduled_at: '2026-09-25 23:00:00', timezone: 'Europe/Oslo' }),
      ],
      ['DELETE', '/meetings/9', undefined],
    ],
    'Meeting cancelled.',
  ],
  [
    'reply_in_thread',
    { message_id: 5, message: 'Yes — “now”' },
    {
      '/chat/messages/5/thread': { data: { thread: { id: 8 } } },
      '/chat/threads/8/replies': { data: { replies: [] } },
      '/chat/threads/8/reply': { data: { reply: { id: 9, thread_id: 8 } } },
    },
    [['POST', '/chat/threads/8/reply', { message: 'Yes — “now”' }]],
    undefined,
  ],
])('%s of %j asks the server, and takes it back', async (name, input, answers, expected, undone) => {
  answer(answers);
  const { undo } = await run(name, input);
  // A tool without an undo gives `undefined` here, which is what the last column holds for it, as
  // for a status that was already set.
  expect(await undo?.run()).toBe(undone);
  // Read after the undo, so the list holds the change first and then what took it back.
  expect(changes()).toEqual(expected);
});

// The server says `At 9` throughout. Only the run that names this text as the one before may
// write; `At 8` and a missing text are both refused, and the count staying at 1 shows that nothing
// was sent for them.
test.each<[string, ToolInput]>([
  ['update_task', { task_id: 7 }],
  ['update_project', { project_id: 7 }],
])('%s replaces the description that it was approved for, and no newer one', async (name, input) => {
  const now = { data: { id: 7, description: 'At 9' } };
  answer({ '/tasks/7': now, '/projects/7': now });
  const change = { ...input, description: 'At 10' };
  await run(name, { ...change, description_before: 'At 9' });
  expect(changes()).toHaveLength(1);
  for (const before of ['At 8', undefined])
    await expect(run(name, { ...change, description_before: before })).rejects.toThrow('somebody has edited');
  expect(changes()).toHaveLength(1);
});

test('where no answer came nobody says that it failed, and what is asked for again is made once', async () => {
  const made = { id: 9, title: 'Tea', scheduled_at: '2026-09-25T21:00:00Z' };
  answer({
    '/meetings': () => {
      // The request under way is already the last one in `sent`, so one handler can lose the
      // answer to the POST and still list the meeting for a GET.
      if (sent.at(-1)?.method === 'POST') throw new TypeError('Failed to fetch');
      return { data: [made] };
    },
  });
  const tea = { title: 'Tea', date_time: '2026-09-25 17:00' };
  await expect(run('create_meeting', tea)).rejects.toThrow('it is not known whether this was done');
  // The second run finds the meeting in the list, as 21:00 UTC is 5:00 PM in New York, and reports
  // it as scheduled without a second POST.
  expect((await run('create_meeting', tea)).summary).toBe('Scheduled · Fri, Sep 25, 5:00 PM');
  expect(changes()).toHaveLength(1);
});

// Equal titles alone must not make the second task pass for a repeat of the first: both are sent,
// and each result names its own id. The two spaces added before the line break keep it a break in
// Markdown.
test('two tasks of one title that are approved together are two', async () => {
  let id = 10;
  answer({ '/tasks/board': { data: { todo: [] } }, '/tasks/create': () => ({ data: { id: ++id } }) });
  const report = { title: 'Write the report', description: 'Week 39\nBy Friday' };
  const made = await Promise.all(
    [report, { ...report, description: 'Week 40' }].map((input) => run('create_task', input)),
  );
  expect(changes().map(([, , body]) => (body as typeof report).description)).toEqual([
    'Week 39  \nBy Friday',
    'Week 40',
  ]);
  expect(made.map(({ text }) => text)).toEqual([
    expect.stringContaining('[task id 11]'),
    expect.stringContaining('[task id 12]'),
  ]);
});

// Only the Markdown becomes markup; `<b>` and `&` were typed as text and are escaped. The shift's
// id comes from `pivot` in the profile and is sent as text.
test('the daily summary is kept as the text that it is', async () => {
  answer({ '/write-summary': { success: true } });
  await run('save_daily_summary', { summary: 'Fixed **it** for <b> & co.' });
  expect(sent.find(({ path }) => path === '/write-summary')?.body).toMatchObject({
    shift_id: '12',
    summary_text: '<p>Fixed <strong>it</strong> for &lt;b&gt; &amp; co.</p>',
  });
});

// Without `summary_before` the saved text counts as one that the employee has not seen, so nothing
// is sent. With the same text named, the write goes through.
test('a daily summary replaces the one that the card has shown, and none that was saved since', async () => {
  answer({
    '/get-today-summary': { success: true, data: { summary_text: '<p>Mine</p>' } },
    '/write-summary': { success: true },
  });
  const input = { summary: 'Fixed it.' };
  await expect(run('save_daily_summary', input)).rejects.toThrow('saved another daily summary');
  expect(changes()).toEqual([]);
  await run('save_daily_summary', { ...input, summary_before: '<p>Mine</p>' });
  expect(changes()).toHaveLength(1);
});

// The clock stands still and the three share one moment, so nothing about time tells them apart.
// Removing the second must leave the first and the third in place.
test('three reminders of one moment are three, and one of them can go', async () => {
  answer({});
  const made = await Promise.all(
    [1, 2, 3].map((n) => run('set_reminder', { text: `R${n}`, at: '2026-03-12 12:00' })),
  );
  expect(await made[1]?.undo?.run()).toBe('Reminder removed.');
  const { text } = await run('list_reminders');
  expect(text.match(/"R\d"/g)).toEqual(['"R1"', '"R3"']);
});
