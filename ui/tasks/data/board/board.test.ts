/*
 * Drives the board's store through its functions and events against a server kept in this file. A
 * GET answers with columns built from server, and every other request goes to change, which
 * accepts, refuses or loses the answer as a test sets it. Accepting does not alter server: a test
 * does that itself and loads again to see how the store joins the list with its own changes. Time
 * is faked, so waits of seconds pass at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../../core/events';
import { toast } from '../../../core/toast';
import { projectService } from '../project-service';
import type { Task } from '../records';
import { createTask, moveTaskStatus, saveTaskFields } from './changes';
import type { SentTask } from './create-once';
import { loadBoard, loadRestOf, openBoard } from './loading';
import { tasksIn } from './state';
import { tasksStore } from './store';
import { followTaskChats } from './unread';

// The employee at the screen is 101; events by 103 come from somebody else. The rest of the
// session module stays real.
vi.mock('../../../core/session', async (load) => ({
  ...(await load<object>()),
  getSessionEmployee: () => ({ id: 101 }),
}));

/** The server's tasks, and how it answers a change: by default it accepts. */
let server: Task[];
/**
 * Method and path of each request in order. Tests empty it to look only at what follows.
 */
const asked: string[] = [];
const change = vi.fn<(path: string, body: Partial<Task>) => Response | Promise<Response>>();

/**
 * Built anew for each GET, so replacing server is enough to change the next answer.
 */
const board = () => ({
  status: true,
  data: Object.fromEntries(
    ['todo', 'in_progress', 'done'].map((key) => [
      key,
      server.filter(({ status_key }) => status_key === key),
    ]),
  ),
});
const refusal = () => Response.json({ status: false, message: 'Not now' }, { status: 422 });
const titles = () => tasksIn(tasksStore.getState(), 'todo').map(({ title }) => title);
/**
 * The cast hides a missing task: for an id that is not in the store, reading a field throws.
 */
const taskNow = (id: number) => tasksStore.getState().tasks.get(id) as Task;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  server = [1, 2, 3].map((id) => ({ id, title: `Task ${id}`, status_key: 'todo', unread_chat_count: 0 }));
  // The default answer. A mockImplementationOnce in a test goes before it for a single call.
  change.mockImplementation(() => Response.json({ status: true }));
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit) => {
    // The 7 is the length of '/tasks/', so an address ending in /tasks/1/status gives '1/status'.
    const path = address.slice(address.indexOf('/tasks/') + 7);
    asked.push(`${method} ${path}`);
    // A request without a body arrives as an empty object, so that change can take fields out of
    // it.
    return method === 'GET' ? Response.json(board()) : change(path, JSON.parse(`${body ?? '{}'}`));
  });
});
afterEach(() => {
  // Fired while fetch and the timers are still replaced, and before asked is emptied, so that a
  // request it makes at once is not counted in the next test.
  fire('workspace:changed');
  asked.length = 0;
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('a refused change goes alone, with the reason', async () => {
  const told = vi.spyOn(toast, 'error').mockImplementation(() => {});
  await loadBoard();
  // Refuses by title, so that of the two changes to task 1 only one fails.
  change.mockImplementation((_, { title }) =>
    title === 'Bad' ? refusal() : Response.json({ status: true }),
  );
  const saves = [
    saveTaskFields(1, { title: 'Bad' }, { title: 'Bad' }),
    saveTaskFields(1, { description: 'Kept' }, { description: 'Kept' }),
    saveTaskFields(2, { title: 'Good' }, { title: 'Good' }),
  ];
  // No answer has been awaited yet: the store shows all changes at once, even the one to be
  // refused.
  expect(titles()).toEqual(['Bad', 'Good', 'Task 3']);
  expect(await Promise.all(saves)).toEqual([false, true, true]);
  expect(titles()).toEqual(['Task 1', 'Good', 'Task 3']);
  expect(taskNow(1).description).toBe('Kept');
  expect(told.mock.calls).toEqual([["Couldn't save", 'Not now']]);
});

test('the changes of one task are sent in their order, beside those of others', async () => {
  await loadBoard();
  // Keeps the first answer open until accept is called below; the promise sets it when the request
  // is made.
  let accept = (_: Response) => {};
  change.mockImplementationOnce(() => new Promise((answer) => (accept = answer)));
  asked.length = 0;
  const saves = [
    moveTaskStatus(taskNow(1), 'inProgress'),
    moveTaskStatus(taskNow(1), 'done'),
    moveTaskStatus(taskNow(2), 'done'),
  ];
  // Ends although the first change of task 1 still waits for its answer.
  await saves[2];
  expect(asked).toEqual(['POST 1/status', 'POST 2/status']);
  // The last status chosen is shown, while its request is still held back behind the first.
  expect(taskNow(1).status_key).toBe('done');
  accept(Response.json({ status: true }));
  expect(await Promise.all(saves)).toEqual([true, true, true]);
  expect(asked.at(-1)).toBe('POST 1/status');
});

test('a status whose answer was lost is what the server says, whatever was accepted before', async () => {
  vi.spyOn(toast, 'error').mockImplementation(() => {});
  await loadBoard();
  await moveTaskStatus(taskNow(1), 'done');
  // A cut connection leaves open whether the change was made, unlike a refusal. Here it was, as
  // the next line has it on the server.
  change.mockImplementation(() => Promise.reject(new TypeError('The connection was cut')));
  server = server.map((task) => (task.id === 1 ? { ...task, status_key: 'in_progress' } : task));
  expect(await moveTaskStatus(taskNow(1), 'inProgress')).toBe(false);
  await loadBoard();
  expect(taskNow(1).status_key).toBe('in_progress');
});

test('a task whose answer was lost is not made a second time', async () => {
  await loadBoard();
  // The server makes the task before the connection is cut, so the caller gets an error for a task
  // that exists.
  change.mockImplementationOnce(() => {
    server = [{ id: 9, title: 'Oil the hinge', status_key: 'todo' }, ...server];
    return Promise.reject(new TypeError('The connection was cut'));
  });
  await expect(createTask({ title: 'Oil the hinge' })).rejects.toThrow();
  // An event brings the task before the employee tries again.
  await loadBoard();
  asked.length = 0;
  expect(await createTask({ title: 'Oil the hinge' })).toBe(9);
  expect(asked.filter((request) => request.startsWith('POST'))).toEqual([]);
  // The lost try is settled by the call above, so the same title now asks for a second task.
  change.mockImplementation(() => Response.json({ status: true, data: { task_id: 10 } }));
  expect(await createTask({ title: 'Oil the hinge' })).toBe(10);
});

test('a task whose answer was lost with its page is found from what its form has kept', async () => {
  await loadBoard();
  const keep = vi.fn<(sent: SentTask) => void>();
  change.mockImplementationOnce(() => {
    server = [{ id: 9, title: 'Oil the hinge', status_key: 'todo' }, ...server];
    return Promise.reject(new TypeError('The connection was cut'));
  });
  // Each call here gets its own writing, so only what keep was given connects the two tries.
  await expect(createTask({ title: 'Oil the hinge' }, 'todo', { keep })).rejects.toThrow();
  await loadBoard();
  asked.length = 0;
  change.mockImplementation(() => Response.json({ status: true, data: { id: 9 } }));
  const sent = keep.mock.lastCall?.[0];
  expect(await createTask({ title: 'Oil both hinges' }, 'todo', { sent })).toBe(9);
  // The answer above would give 9 for a new task too, so it is the missing POST that shows nothing
  // was made.
  expect(asked.filter((request) => request.startsWith('POST'))).toEqual([]);
});

test('a task for others is found in its project, where an older one of that title is left alone', async () => {
  // The board's tasks become 5, 6 and 7, which makes 2 older than they are, and 8 and 9 newer.
  server = server.map((task) => ({ ...task, id: task.id + 4 }));
  await loadBoard();
  const title = 'Oil the hinge';
  const lost = () => Promise.reject(new TypeError('The connection was cut'));
  change.mockImplementationOnce(lost);
  const fields = { title, project_id: 41, member_ids: [103] };
  await expect(createTask(fields)).rejects.toThrow();
  // All three have the title. 2 was there before, 8 is by somebody else, and 9 is left.
  const tasks = [
    { id: 2, title, is_creator: true },
    { id: 8, title, is_creator: false },
    { id: 9, title, is_creator: true },
  ];
  // The board's list does not get the task in this test, so it can only be found through the
  // project.
  vi.spyOn(projectService, 'getProjectTasks').mockResolvedValue({ tasks, lastPage: 1 });
  asked.length = 0;
  expect(await createTask(fields)).toBe(9);
  expect(asked.filter((request) => request.startsWith('POST'))).toEqual([]);
});

test('a task whose answer was lost takes over what its form says by then, and another form makes another', async () => {
  await loadBoard();
  // Each object stands for one form. Passing the same one again makes the call a further try of
  // that form.
  const [form, other] = [{}, {}];
  const lose = () => Promise.reject(new TypeError('The connection was cut'));
  change.mockImplementationOnce((_, { title }) => {
    server = [{ id: 9, title, status_key: 'todo' }, ...server];
    return lose();
  });
  const first = { title: 'Oil the hinge', member_ids: [103, 104], end_time: '2026-03-12 17:00' };
  await expect(createTask(first, 'todo', form)).rejects.toThrow();

  const changes: string[] = [];
  const changed = { title: 'Oil both hinges', member_ids: [104] };
  // join writes a missing value as nothing, so removing a member is recorded as its path with two
  // spaces after it.
  change.mockImplementation((path, { title, end_time }) => {
    changes.push([path, title, end_time].join(' '));
    // Of the first change the answer is lost as well.
    return changes.length === 2 ? lose() : Response.json({ status: true, data: { id: 10 } });
  });
  await expect(createTask(changed, 'todo', form)).rejects.toThrow();
  expect(await createTask(changed, 'todo', form)).toBe(9);
  expect(taskNow(9).title).toBe('Oil both hinges');
  // The first try removes 103 and loses the answer to the new title, so the second sends both
  // again. 104 is in both lists and is not touched.
  expect(changes).toEqual(Array(2).fill(['9/members/103  ', '9 Oil both hinges ']).flat());
  expect(await createTask({ title: 'Paint the gate' }, 'todo', other)).toBe(10);
});

test('a list that is behind does not bring back the status before, unless somebody else changed it', async () => {
  await loadBoard();
  await moveTaskStatus(taskNow(1), 'done');
  await moveTaskStatus(taskNow(2), 'canceled');
  await loadBoard();
  expect(titles()).toEqual(['Task 3']);
  // Somebody else's change to task 2 makes the list count for it again, but not for task 1.
  fire('pusher:task_updated', { task_id: 2, updated_by: { id: 103 } });
  await loadBoard();
  expect(titles()).toEqual(['Task 2', 'Task 3']);
  // Just past 30 seconds the list counts for task 1 as well.
  vi.advanceTimersByTime(30_001);
  await loadBoard();
  expect(titles()).toEqual(['Task 1', 'Task 2', 'Task 3']);
});

test('a message counts once, and what was read stays read until one may have been missed', async () => {
  const end = followTaskChats();
  await loadBoard();
  const message = { is_task: true, task_id: 1, message_id: 7, sender_id: 103 };
  // Message 7 arrives through two events and counts once. 8 belongs to no task and 9 is the
  // employee's own, which leaves 1.
  fire('pusher:new_task_message', message);
  fire('pusher:incoming_message', message);
  fire('pusher:incoming_message', { ...message, message_id: 8, is_task: false });
  fire('pusher:new_task_message', { ...message, message_id: 9, sender_id: 101 });
  expect(taskNow(1).unread_chat_count).toBe(1);
  fire('task:chat-read', { taskId: '1' });
  server = server.map((task) => ({ ...task, unread_chat_count: 4 }));
  await loadBoard();
  // The list says 4 for both. Task 1 was read here and stays at 0; task 2 was not and takes the 4.
  expect([taskNow(1), taskNow(2)].map(({ unread_chat_count }) => unread_chat_count)).toEqual([0, 4]);
  fire('pusher:resumed', { reason: 'reconnect' });
  await vi.advanceTimersByTimeAsync(1000);
  expect(taskNow(1).unread_chat_count).toBe(4);
  end();
});

test('what was read in another window or on another device counts no more', async () => {
  // The events below name a chat group and no task: 5901 is the group of task 1.
  server = server.map((task) => ({ ...task, unread_chat_count: 2, chat_group_id: 5900 + task.id }));
  const end = followTaskChats();
  await loadBoard();
  const unread = () => [1, 2].map((id) => taskNow(id).unread_chat_count);
  fire('pusher:unread_sync', { scope: 'group', employee_id: 103, group_id: 5901 });
  expect(unread()).toEqual([2, 2]);
  fire('pusher:unread_sync', { scope: 'group', employee_id: 101, group_id: 5901 });
  expect(unread()).toEqual([0, 2]);
  server = server.map((task) => ({ ...task, unread_chat_count: 0 }));
  fire('pusher:unread_sync', { scope: 'all', employee_id: 101 });
  await vi.advanceTimersByTimeAsync(0);
  expect(unread()).toEqual([0, 0]);
  end();
});

test('an event has the board loaded again while somebody looks, and a failure leaves what is there', async () => {
  const close = openBoard();
  await vi.advanceTimersByTimeAsync(0);
  expect(titles()).toHaveLength(3);
  server = server.slice(1);
  fire('pusher:task_created', {});
  fire('pusher:task_assigned', {});
  await vi.advanceTimersByTimeAsync(1000);
  expect(titles()).toEqual(['Task 2', 'Task 3']);
  // One request on opening and one for both events together.
  expect(asked).toHaveLength(2);
  close();
  fire('pusher:task_created', {});
  await vi.advanceTimersByTimeAsync(1000);
  expect(asked).toHaveLength(2);
  // With the board closed task_created asked for nothing, but an activity that assigns a task
  // still loads: the third request.
  fire('pusher:new_activity', { activity: { data: { type: 'task_assigned', task_id: 4 } } });
  await vi.advanceTimersByTimeAsync(1000);
  expect(asked).toHaveLength(3);

  vi.stubGlobal('fetch', async () => new Response('', { status: 500 }));
  await loadBoard();
  // Not awaited here, since its next try depends on timers that only move with the calls below.
  const rest = loadRestOf('todo');
  // What may pass by itself is tried again before it counts.
  await vi.advanceTimersByTimeAsync(500);
  expect(tasksStore.getState().columns.todo.rest).toBe('loading');
  await vi.advanceTimersByTimeAsync(30_000);
  await rest;
  const { board, columns } = tasksStore.getState();
  // The failed load leaves the board 'loaded' with its two tasks; only the rest of the column has
  // failed.
  expect([board, columns.todo.rest, titles().length]).toEqual(['loaded', 'failed', 2]);
});

test('a new task stands at the top of its column without a priority that nobody chose', async () => {
  const told = vi.spyOn(toast, 'success').mockImplementation(() => {});
  await loadBoard();
  const answer = { status: true, data: { task_id: 9, identifier: 'GF-9', title: 'New' } };
  change.mockImplementation(() => Response.json(answer));
  expect(await createTask({ title: 'New' }, 'todo')).toBe(9);
  expect(titles()).toEqual(['New', 'Task 1', 'Task 2', 'Task 3']);
  // Neither the call nor the answer names a priority, so the store must not fill one in.
  expect(taskNow(9).task_priority).toBeUndefined();
  expect(told.mock.calls).toEqual([['Task created', 'GF-9 · New']]);
  // This comes with HTTP status 200. The false in the body alone makes it a refusal, and its
  // message becomes the error.
  change.mockImplementation(() => Response.json({ status: false, message: 'The project is archived.' }));
  await expect(createTask({ title: 'Refused' })).rejects.toThrow('The project is archived.');
});
