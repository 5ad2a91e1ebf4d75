/*
 * Drives the whole task screen as an employee would, with clicks and keys, and compares the rows,
 * the address, the messages and the requests. A stubbed fetch answers reads from `server` and
 * hands every change to `sent`, which leaves `server` as it was. What colleagues do is played by
 * firing the push events directly. `server` is built anew before each test, so a test that needs
 * other tasks has to replace it before it calls `openAt`, which renders the screen and waits for
 * the rows.
 */
import { act, cleanup, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useEffect } from 'react';
import { BrowserRouter, useNavigate } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { chatOfTask } from '../../chat';
import { fire } from '../../core/events';
import { AuthContext } from '../../core/session/context';
import type { AuthContextValue } from '../../core/session/types';
import { toast } from '../../core/toast';
import { setRouter } from '../../core/window/navigation';
import { forgetTyped } from '../../core/window/typed-ahead';
import type { Task } from '../data/records';
import { taskDescriptions } from '../detail/unsaved-texts';
import { projectSummaries } from '../projects/changes';
import { Tasks } from '../TasksPage';
import { TaskChatBackgroundHandler } from '../task-chat/TaskChatBackgroundHandler';
import { closeTask } from './open-task';
import { ProjectPage } from './places';
// Loaded before the tests, whose time does not count then.
import '../task-chat/TaskPanel';

// The employee is 101 throughout, so a deletion by 103 counts as someone else's; useLiveTask
// ignores those that bear the employee's own id. The rest of the module stays real.
vi.mock('../../core/session', async (load) => ({
  ...(await load<object>()),
  getSessionEmployee: () => ({ id: 101, name: 'Ines' }),
}));

const LABELS = [{ id: 1, name: 'Bug', color: '#EF4444' }];

let server: Task[];
/** What was sent to change something, and how that is answered. */
const sent = vi.fn<(request: string, body: Partial<Task>) => Response>();

const inColumn = (key: string) => server.filter(({ status_key }) => status_key === key);
/**
 * A path that is not listed here gets an empty list. The board has just these three columns, so a
 * canceled task never comes with it, only with the tasks of project 41.
 */
function read(path: string): object {
  if (path.startsWith('tasks/board'))
    return { data: { todo: inColumn('todo'), in_progress: inColumn('in_progress'), done: inColumn('done') } };
  if (path.startsWith('task-labels')) return { data: { labels: LABELS } };
  if (path.startsWith('get-projects'))
    return { data: [{ project_id: 41, project_name: 'River' }], meta: { can_create_projects: true } };
  if (path === 'projects/mine') return { data: [{ project_id: 41, project_name: 'River' }] };
  // The total is two more than the five tasks that `server` starts with, which the overview of the
  // project has to mention.
  if (path.startsWith('projects/41/tasks')) return { data: { tasks: server, pagination: { total: 7 } } };
  if (path.startsWith('tasks/2/chat')) return { data: { group_id: 502, members: [] } };
  if (path === 'projects/41') return { data: { project_id: 41, project_name: 'River' } };
  const [, id] = /^tasks\/(\d+)$/.exec(path) ?? [];
  return { data: id ? server.find((task) => task.id === Number(id)) : [] };
}

/**
 * Hands the router's navigate to the code outside the components, such as closeTask and
 * changeQuery. It has to stand inside BrowserRouter, where useNavigate works.
 */
function Router(): null {
  const navigate = useNavigate();
  useEffect(() => setRouter({ navigate }), [navigate]);
  return null;
}

const session = { employee: { id: 101, name: 'Ines' }, workspaces: [] } as unknown as AuthContextValue;

async function openAt(address: string): Promise<void> {
  // The state goes too, so that no place in the history is left over from the test before.
  history.replaceState(null, '', address);
  render(
    <BrowserRouter>
      <AuthContext value={session}>
        <Router />
        <Tasks />
      </AuthContext>
    </BrowserRouter>,
  );
  // Goes on once a row is there, so `server` needs at least one task that the address shows.
  await screen.findAllByRole('button', { name: 'Select task' });
}

/** The titles in the list, from its top. */
const rows = () => screen.getAllByRole('button', { name: /^Task / }).map(({ textContent }) => textContent);
const row = (title: string) => screen.getByRole('button', { name: title });
/**
 * The title is only one button in its row; the element with data-key holds the box, the status and
 * the marks as well.
 */
const inRow = (title: string) => within(row(title).closest('[data-key]') as HTMLElement);
/**
 * Without its first letter the pattern would also fit a name like "Deselect task".
 */
const tick = (title: string) => inRow(title).getByRole('button', { name: /elect task/ });

beforeEach(() => {
  const priorities = ['high', 'high', 'moderate', 'low', undefined];
  // Task 1 is the newest, from the 9th, and Task 5 the oldest, from the 5th. Only Task 2 has a
  // label, and Task 5 has no priority.
  server = priorities.map((task_priority, place) => ({
    id: place + 1,
    title: `Task ${place + 1}`,
    status_key: 'todo',
    task_priority,
    labels: place === 1 ? LABELS : [],
    created_at: `2026-03-0${9 - place} 08:00:00`,
  }));
  vi.spyOn(console, 'error').mockImplementation(() => {});
  sent.mockReset().mockImplementation(() => Response.json({ status: true }));
  vi.stubGlobal('fetch', async (address: string, { method = 'GET', body }: RequestInit = {}) => {
    if (address.endsWith('/up')) return new Response(null, { status: 204 });
    // '/employee/' is ten characters long, so an address ending in /employee/tasks/1 becomes
    // 'tasks/1'.
    const path = address.slice(address.indexOf('/employee/') + 10);
    if (method === 'GET') return Response.json({ status: true, ...read(path) });
    // A change has to carry a JSON body: without one JSON.parse would get the word "undefined" and
    // throw.
    return sent(`${method} ${path}`, JSON.parse(`${body}`));
  });
});
afterEach(() => {
  // Unmounting comes first, so that the effects are cleaned up while the stubbed fetch still
  // stands.
  cleanup();
  fire('workspace:changed');
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  localStorage.clear();
});

test('keys lead from row to row, open one, and start a new task', async () => {
  await openAt('/tasks');
  expect(rows()).toEqual(['Task 1', 'Task 2', 'Task 3', 'Task 4', 'Task 5']);
  // No row has the focus yet: k has to land on Task 1, from where two j lead to Task 3.
  await userEvent.keyboard('kjj');
  expect(document.activeElement).toBe(row('Task 3'));
  // Closing this group hides Task 4, so the arrows pass from Task 3 straight to Task 5. They count
  // from the row whose box was clicked last.
  await userEvent.click(screen.getByRole('button', { name: /^Low/ }));
  await userEvent.click(tick('Task 3'));
  await userEvent.keyboard('{ArrowDown}{ArrowDown}');
  expect(document.activeElement).toBe(row('Task 5'));
  await userEvent.keyboard('{Enter}');
  expect(location.search).toBe('?taskId=5');
});

test('whose projects could not be loaded is not told that they belong to none, and has them on "Retry"', async () => {
  // Keeps the stub from beforeEach, which goes on answering everything but the employee's own
  // projects.
  const load = fetch;
  let isOut = true;
  vi.stubGlobal('fetch', async (address: string, options?: RequestInit) => {
    if (!address.endsWith('/projects/mine')) return load(address, options);
    if (isOut) return Response.json({}, { status: 404 });
    return Response.json({ data: [{ project_id: 41, project_name: 'Weirs' }] });
  });
  await openAt('/tasks');
  await userEvent.click(screen.getByRole('button', { name: 'My tasks' }));
  const retry = await screen.findByRole('button', { name: 'Retry' });
  expect(screen.queryByText(/not a member of any project/)).toBeNull();
  isOut = false;
  await userEvent.click(retry);
  await screen.findByRole('menuitemradio', { name: /Weirs/ });
});

test.each([
  ['Back', () => history.back()],
  ['Closing it', closeTask],
])('%s leads from a task to its list, which stands in the history once', async (_, leave) => {
  await openAt('/tasks?search=task');
  const { idx } = history.state;
  // The second round shows that leaving the first task also cleared the place that openTask had
  // remembered.
  for (const title of ['Task 2', 'Task 3']) {
    await userEvent.click(row(title));
    expect(location.search).toBe(`?search=task&taskId=${title.at(-1)}`);
    await act(async () => leave());
    // history.back() takes effect later, so the address has to be waited for.
    await waitFor(() => expect(location.search).toBe('?search=task'));
    // Opening a task adds an entry, idx + 1, and leaving must step back to idx. If closing only
    // rewrote the address, the list would stand at idx and at idx + 1.
    expect(history.state.idx).toBe(idx);
  }
});

test('filters narrow the list together and say so', async () => {
  await openAt('/tasks');
  await userEvent.click(screen.getByRole('button', { name: 'Filter' }));
  await userEvent.click(screen.getByRole('menuitemcheckbox', { name: 'High' }));
  await userEvent.click(screen.getByRole('menuitemcheckbox', { name: 'Medium' }));
  // The labels come with a request of their own, so this entry may appear later than the
  // priorities.
  await userEvent.click(await screen.findByRole('menuitemcheckbox', { name: 'Bug' }));
  await userEvent.keyboard('{Escape}');
  // High or Medium leaves Tasks 1 to 3, and of these only Task 2 also has the label.
  expect(rows()).toEqual(['Task 2']);
  expect(screen.getByText('Showing 1 of 5 tasks')).toBeTruthy();
  await userEvent.click(screen.getByRole('button', { name: 'High' }));
  await userEvent.click(screen.getByRole('button', { name: 'Clear filters' }));
  expect(rows()).toHaveLength(5);
});

test('a task is struck out before it is done, once', async () => {
  await openAt('/tasks');
  // Only now, because openAt waits by the real clock. The clicks below are plain ones for the same
  // reason: userEvent waits on timers between its steps and would hang.
  vi.useFakeTimers();
  const done = inRow('Task 1').getByRole('button', { name: 'Mark as done' });
  act(() => done.click());
  // The second click falls into the delay and must not lead to a second request.
  act(() => done.click());
  expect(sent).not.toHaveBeenCalled();
  await act(() => vi.advanceTimersByTimeAsync(380));
  vi.useRealTimers();
  expect(sent.mock.calls).toEqual([['POST tasks/1/status', { status: 'done' }]]);
  expect(inRow('Task 1').getByRole('button', { name: 'Status: Done. Change status' })).toBeTruthy();
});

test('what was not saved after its page had closed is marked where the lists lead to it', async () => {
  await openAt('/tasks');
  // Both texts are written straight to their stores while no page of the task or the project is
  // open.
  taskDescriptions.write(1, 'Cold and dry', 'Cold');
  projectSummaries.write(41, 'Tarn to Ardle', 'Tarn');
  await inRow('Task 1').findByRole('img', { name: 'Not saved' });
  expect(inRow('Task 2').queryByRole('img', { name: 'Not saved' })).toBeNull();
  await userEvent.click(screen.getByRole('button', { name: 'My tasks' }));
  await userEvent.click(await screen.findByRole('menuitemradio', { name: /River.*Not saved/ }));
  await screen.findByRole('link', { name: 'Overview Not saved' });
});

test('ticked tasks change together, and only the refused ones go back', async () => {
  const [saved, failed] = [vi.spyOn(toast, 'success'), vi.spyOn(toast, 'error')];
  // Refuses both kinds of change to task 4. Every other answer reports a started timer, so two
  // changed tasks bring two such reports.
  sent.mockImplementation((request) =>
    /\/4(\/status)?$/.test(request)
      ? Response.json({ message: 'Not yours' }, { status: 422 })
      : Response.json({ status: true, data: { timer: { action: 'started', message: request } } }),
  );
  await openAt('/tasks');
  // One user for these steps, because Shift has to stay down from one call to the next; direct
  // calls on userEvent each begin with no key held.
  const user = userEvent.setup();
  await user.click(tick('Task 2'));
  await user.keyboard('{Shift>}');
  await user.click(tick('Task 4'));
  await user.keyboard('{/Shift}');
  expect(screen.getByRole('toolbar').textContent).toContain('3 selected');
  await userEvent.click(screen.getByRole('button', { name: 'Priority' }));
  await userEvent.keyboard('1');
  // Of the three, Task 2 needs no change and Task 4 is refused, which leaves one.
  await vi.waitFor(() => expect(saved.mock.calls).toEqual([['Priority changed', '1 task updated.']]));
  // The second one is High already.
  expect(sent.mock.calls).toEqual([
    ['PUT tasks/3', { task_priority: 'high' }],
    ['PUT tasks/4', { task_priority: 'high' }],
  ]);
  // The tasks are still ticked after the first change, so the toolbar is there for a second one.
  await userEvent.click(screen.getByRole('button', { name: 'Status' }));
  await userEvent.keyboard('3');
  // Task 4 is refused again, while Tasks 2 and 3 both report a timer; only the message of Task 3
  // may be shown.
  await vi.waitFor(() => expect(failed).toHaveBeenCalledTimes(2));
  // There is one timer.
  expect(saved.mock.calls.slice(1)).toEqual([['Timer started', 'POST tasks/3/status']]);
  for (const call of failed.mock.calls) expect(call).toEqual(["1 couldn't be changed", '#4: Not yours']);
  await userEvent.keyboard('{Escape}');
  expect(screen.queryByRole('toolbar')).toBeNull();
});

test('a colleague takes the open task away, and others change what is seen', async () => {
  const told = vi.spyOn(toast, 'info');
  await openAt('/tasks?taskId=2');
  // This task is not the open one: its row goes, but the address stays and nothing is told.
  act(() => fire('pusher:task_deleted', { task_id: 1, deleted_by: { id: 103 } }));
  expect(rows()).toEqual(['Task 2', 'Task 3', 'Task 4', 'Task 5']);
  expect(location.search).toBe('?taskId=2');
  const by = { id: 103, name: 'Owen' };
  act(() => fire('pusher:task_deleted', { task_id: 2, task_title: 'Task 2', deleted_by: by }));
  expect(told.mock.calls).toEqual([['Task deleted', 'Task 2 was deleted by Owen.']]);
  // The task was opened by its address and not from the list, so closeTask takes taskId out of the
  // present entry instead of going back.
  expect([location.search, rows()[0]]).toEqual(['', 'Task 3']);
});

test('another task that is chosen takes the place of the open one before its address shows', async () => {
  await openAt('/tasks?taskId=2');
  const opened = () => screen.getByRole('article').getAttribute('aria-label');
  await waitFor(() => expect(opened()).toBe('Task 2'));
  act(() => fire('app:navigate-to-task', { taskId: 3 }));
  // The event changes no address. useNamedTask puts the chosen task ahead of it for as long as the
  // address still names Task 2.
  expect([opened(), location.search]).toEqual(['Task 3', '?taskId=2']);
  // Closing empties taskId, so the choice, made in place of Task 2, no longer holds; otherwise
  // Task 3 would stay open.
  act(closeTask);
  expect(screen.queryByRole('article')).toBeNull();
});

test('a task that a colleague deletes under a sentence closes after it', async () => {
  // Without this right the title could not be typed into.
  server = server.map((task) => ({ ...task, can_edit: true }));
  await openAt('/tasks?taskId=2');
  const page = within(await screen.findByRole('article'));
  await userEvent.click(page.getByLabelText('Title'));
  await userEvent.keyboard(' in green');
  // The deletion arrives in mid-sentence. useLiveTask closes through afterTyping, so the words
  // that follow still reach the title.
  act(() => fire('pusher:task_deleted', { task_id: 2, deleted_by: { id: 103 } }));
  await userEvent.keyboard(' and white');
  expect(location.search).toBe('?taskId=2');
  // The pause after typing may outlast the one second that waitFor allows by default.
  await waitFor(() => expect(location.search).toBe(''), { timeout: 5000 });
  // The task is gone, but the whole sentence has to be kept, with the part typed after the
  // deletion.
  expect(JSON.stringify({ ...localStorage })).toContain('Task 2 in green and white');
});

/** Another window of hers has it as well. */
const writeDraft = (place: string, text: string) =>
  act(async () => {
    // 101 is the employee from the mocked session.
    const key = `rivive_unsent_draft_undefined_101_${place}`;
    const newValue = JSON.stringify({ text, attachments: [] });
    // A browser sends this event only to the other windows, so it is made by hand here.
    // localStorage itself is not written.
    window.dispatchEvent(new StorageEvent('storage', { key, newValue, storageArea: localStorage }));
  });

test('a task is marked in the list while a comment or a reply waits half-written in its chat', async () => {
  // Gives Task 2 the chat group 502, which both places below name.
  server = server.map((task) => ({ ...task, chat_group_id: 500 + task.id }));
  await openAt('/tasks');
  for (const place of ['g:502', 't:9:g:502']) {
    await writeDraft(place, 'The plates are re');
    expect(inRow('Task 2').getByTitle('Draft')).toBeTruthy();
    // An emptied draft takes the mark away, so the second round starts without one.
    await writeDraft(place, '');
    expect(screen.queryByTitle('Draft')).toBeNull();
  }
});

test('a task whose form waits half-written is marked in the list, and opens in it', async () => {
  // openTask leads into a half-written form only if the employee may edit the task.
  server = server.map((task) => ({ ...task, can_edit: true }));
  await openAt('/tasks?taskId=2');
  await userEvent.click(await screen.findByRole('button', { name: 'Edit in form' }));
  await userEvent.type(await screen.findByLabelText(/^Task Title/), ' in oak');
  act(closeTask);
  expect(inRow('Task 2').getByTitle('Draft')).toBeTruthy();
  expect(screen.getAllByTitle('Draft')).toHaveLength(1);
  // Opening it from the list finds the form still kept and sets `editing`, so the form appears
  // without a click on its button.
  await userEvent.click(row('Task 2'));
  expect(await screen.findByLabelText(/^Task Title/)).toHaveProperty('value', 'Task 2 in oak');
});

test.each([
  ['that is open', '/tasks?taskId=2', 'By Friday'],
  ['that was left', '/tasks', 'By Monday'],
])(
  'what was being written about a task %s can still be used once a colleague has deleted that',
  async (_, address, text) => {
    const copied = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
    await openAt(address);
    // At /tasks no task is open, so useLiveTask does not listen for the deletion and the offer
    // can't come from there.
    render(<TaskChatBackgroundHandler />, {
      wrapper: ({ children }) => <AuthContext value={session}>{children}</AuthContext>,
    });
    // Asks for the chat first, whose answer names group 502, so that the draft written next can be
    // told to belong to Task 2.
    await chatOfTask(2);
    await writeDraft('g:502', text);
    act(() => fire('pusher:task_deleted', { task_id: 2, deleted_by: { id: 103 } }));
    const copy = await screen.findByRole('button', { name: 'Copy' });
    // It was meant to part two words.
    await userEvent.keyboard(' ');
    // Space presses a button that has the focus, so this would fail if "Copy" took the key from
    // someone still typing.
    expect(copied).not.toHaveBeenCalled();
    await userEvent.click(copy);
    await waitFor(() => expect(copied.mock.calls).toEqual([[text]]));
    expect(screen.queryByRole('alertdialog')).toBeNull();
    // The next test writes elsewhere.
    forgetTyped();
  },
);

test('a project shows what was canceled, and an empty list its next step', async () => {
  // The board leaves canceled tasks out, so these two show in the project while the employee's own
  // list is empty.
  server = server.slice(0, 2).map((task) => ({ ...task, status_key: 'canceled', project_id: 41 }));
  await openAt('/projects/41/tasks');
  expect(rows()).toEqual(['Task 1', 'Task 2']);
  await userEvent.click(tick('Task 1'));
  await userEvent.click(screen.getByRole('tab', { name: /To do/ }));
  // The ticked task is hidden by the tab but stays ticked; only going to another list, below,
  // drops the selection.
  expect(screen.getByRole('toolbar')).toBeTruthy();
  expect(screen.getByText('No tasks in this project yet')).toBeTruthy();
  await userEvent.click(screen.getByRole('link', { name: 'My tasks' }));
  expect(await screen.findByText("You're all caught up")).toBeTruthy();
  expect(screen.queryByRole('toolbar')).toBeNull();
});

test('the overview of a project tells the progress of all its tasks, whatever is filtered', async () => {
  // Loads the page beforehand, so that this does not use up the time for which the text below is
  // waited for.
  await ProjectPage.load();
  await openAt('/projects/41/tasks');
  await userEvent.click(screen.getByRole('button', { name: 'Filter' }));
  await userEvent.click(screen.getByRole('menuitemcheckbox', { name: 'High' }));
  await userEvent.keyboard('{Escape}');
  expect(rows()).toHaveLength(2);
  await userEvent.click(screen.getByRole('link', { name: 'Overview' }));
  // All five tasks count although the filter shows two. The server speaks of seven, which leaves
  // two that were not sent.
  expect(await screen.findByText('0% · 0 of 5 done · 2 more not counted')).toBeTruthy();
});

test('whoever saves a task over a half-written project is led to it', async () => {
  server = server.map((task) => ({ ...task, can_edit: true }));
  await openAt('/tasks?taskId=1');
  // The order matters: the second button stands in the form that the first one opens.
  for (const name of ['Edit in form', 'Create new project'])
    await userEvent.click(await screen.findByRole('button', { name }));
  const field = screen.getByLabelText(/^Project Name/);
  await userEvent.type(field, 'Harbour');
  // Takes the focus out of the project's name, so that finding it there at the end proves that
  // saving led back.
  screen.getByLabelText(/^Task Title/).focus();
  await userEvent.click(screen.getByRole('button', { name: 'Update Task' }));
  await screen.findByText('Create the new project first, or cancel it.');
  expect(document.activeElement).toBe(field);
});

test('a project that was begun in the form of a task goes on there when that opens again', async () => {
  server = server.map((task) => ({ ...task, can_edit: true }));
  await openAt('/tasks?taskId=1');
  for (const name of ['Edit in form', 'Create new project'])
    await userEvent.click(await screen.findByRole('button', { name }));
  await userEvent.type(screen.getByLabelText(/^Project Name/), 'Harbour');
  // Unmounts everything without closing the form. Stored texts remain, because localStorage is
  // cleared only after the test.
  cleanup();
  await openAt('/tasks?taskId=1');
  await userEvent.click(await screen.findByRole('button', { name: 'Edit in form' }));
  // Typed without a click: the name has to have the focus already, with the cursor behind
  // "Harbour".
  await userEvent.keyboard(' wall');
  expect(await screen.findByLabelText(/^Project Name/)).toHaveProperty('value', 'Harbour wall');
});

test('Tab leads from the title in the form of a task to the description, and back over its tools', async () => {
  server = server.map((task) => ({ ...task, can_edit: true }));
  await openAt('/tasks?taskId=1');
  await userEvent.click(await screen.findByRole('button', { name: 'Edit in form' }));
  const form = within(await screen.findByRole('dialog', { name: 'Edit Task' }));
  await userEvent.click(form.getByLabelText(/^Task Title/));
  await userEvent.tab();
  expect(document.activeElement).toBe(form.getByRole('textbox', { name: 'Description' }));
  // Going back does stop at the tools, first at the last of them, although Tab passed over them on
  // the way forward.
  await userEvent.tab({ shift: true });
  expect(document.activeElement).toBe(form.getByRole('button', { name: 'Inline code' }));
});
