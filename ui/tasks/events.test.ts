/*
 * Checks how realtime events reach the task code: which id is read from differently shaped
 * payloads, how unread messages are counted, and who is told about people taken off a task. Events
 * come in through `relay` or `fire`, change the shared `tasksStore` or show toasts, and the tests
 * look at both. Followers have to be started before an event is sent, and the function they return
 * ends them again.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fire } from '../core/events';
import { relay } from '../core/realtime/window-events';
import { serve } from '../core/session/fixtures';
import { toast } from '../core/toast';
import { taskChanged, taskTaken } from './data/board/state';
import { applyChange, changeOptimistically, tasksStore } from './data/board/store';
import { followTaskChats } from './data/board/unread';
import { projectOf } from './data/projects';
import { activityOf, taskIdOf } from './events';
import { followRemovals, tellWhoLeft } from './screen/taken-off';

// The rest of the session module stays real. The employee is 101, which is Ines further down, so a
// member list without 101 means that the employee was taken off.
vi.mock('../core/session', async (load) => ({
  ...(await load<object>()),
  getSessionEmployee: () => ({ id: 101 }),
}));

// Spies and stubbed globals are undone here, but the store is not emptied. The tests about
// removals therefore use task ids of their own, 8 to 12.
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

// The id may be a number or a string, at the top or nested, in either spelling. Each shape has to
// come out as the number 7, since `toBe` would not accept "7".
test.each([
  ['task', taskIdOf({ task_id: 7 })],
  ['task', taskIdOf({ taskId: '7' })],
  ['task', taskIdOf({ task: { id: 7 } })],
  ['task', taskIdOf({ data: { task_id: 7 } })],
  ['project', projectOf({ event: 'project.updated', project: { id: '7' } })],
  ['project', projectOf({ event: 'project.updated', project_id: 7 })],
  ['activity', activityOf({ activity: { data: { type: 'task_edited', task_id: 7 } } }).task],
  ['activity', activityOf({ activity: { type: 'task_edited', data: { taskId: '7' } } }).task],
  ['activity', activityOf({ type: 'task_edited', task_id: 7 }).task],
])('an event of a %s names it', (_, id) => expect(id).toBe(7));

test.each([
  ['new_task_message', { task_id: '7', sender_id: 103, message_id: 1 }],
  ['incoming_message', { is_task: true, taskId: 7, sender: { id: 103 }, id: 2 }],
  ['incoming_message', { is_task: true, task: { id: 7 }, message: { id: 3 } }],
])('a message about a task counts when %s says %j', (event, payload) => {
  // The cases share task 7, so each puts its count back to 0 first; one message must then make it
  // exactly 1.
  applyChange(taskTaken({ id: 7, unread_chat_count: 0 }));
  const end = followTaskChats();
  relay(event, payload);
  expect(tasksStore.getState().tasks.get(7)?.unread_chat_count).toBe(1);
  end();
});

/**
 * Replaces the toasts and returns an array that fills as they are called, with title and
 * description joined as "title: description". It has to run before the code that shows them.
 */
const told = () => {
  const texts: string[] = [];
  for (const kind of ['info', 'error'] as const)
    vi.spyOn(toast, kind).mockImplementation((...text: unknown[]) => void texts.push(text.join(': ')));
  return texts;
};

test('who is taken off the open task reads by whom, and everybody else who has left', () => {
  const texts = told();
  const leave = vi.fn();
  // The chat group ties the task to its channel: 55 here is the one in "private-group_55" below.
  applyChange(taskTaken({ id: 8, chat_group_id: 55 }));
  const end = followRemovals(8, leave);
  const hana = { employee_id: 104, name: 'Hana' };
  // Hana's leaving is told here, and the channel reports it once more right after. She appears
  // only once in the expected texts, while Greta, known from the channel alone, is told too.
  tellWhoLeft({ id: 8, assigned_members: [hana] }, { id: 8, assigned_members: [] });
  const removal = { employee_id: 104, employee_name: 'Hana', removed_by_name: 'Owen' };
  relay('pusher_internal:member_removed', removal, 'private-group_55');
  relay(
    'pusher_internal:member_removed',
    { ...removal, employee_id: 105, employee_name: 'Greta' },
    'private-group_55',
  );
  // An activity of this type is about the employee, so it gives the text in the second person and
  // calls `leave`.
  relay('new_activity', {
    activity: { actor: { name: 'Owen' }, data: { type: 'task_unassigned', task_id: 8 } },
  });
  end();
  expect(texts).toEqual([
    'Member Removed: Hana was removed from this task',
    'Member Removed: Greta was removed from this task',
    'Removed from Task: You have been removed from this task by Owen',
  ]);
  expect(leave).toHaveBeenCalledOnce();
});

const [INES, HANA] = [
  { employee_id: 101, name: 'Ines' },
  { employee_id: 104, name: 'Hana' },
];

// The columns are who was taken off, the task, the members the server now names, the texts
// expected, and how often `leave` is called. Before, both Ines and Hana were on the task.
test.each([
  ['the employee', 9, [HANA], ['Removed from Task: You have been removed from this task by admin'], 1],
  ['a colleague', 10, [INES], ['Member Removed: Hana was removed from this task'], 0],
  ['nobody', 11, [INES, HANA], [], 0],
])(
  'once events arrive again, the open task tells that %s was taken off meanwhile',
  async (_, id, assigned_members, expected, times) => {
    const texts = told();
    const leave = vi.fn();
    const sent = serve({ [`/tasks/${id}`]: { status: true, data: { id, title: 'Now', assigned_members } } });
    applyChange(taskTaken({ id, assigned_members: [INES, HANA] }));
    const end = followRemovals(id, leave);
    fire('pusher:resumed', { reason: 'reconnect' });
    // The new title shows that the answer has reached the store. Without this wait the case that
    // expects no texts would pass before anything had happened.
    await vi.waitFor(() => expect(tasksStore.getState().tasks.get(id)?.title).toBe('Now'));
    expect(texts).toEqual(expected);
    end();
    expect(sent).toHaveLength(1);
    expect(leave).toHaveBeenCalledTimes(times);
  },
);

test('nobody is said to be taken off whom the employee is just assigning', async () => {
  const texts = told();
  serve({ '/tasks/12': { status: true, data: { id: 12, title: 'Now', assigned_members: [INES] } } });
  applyChange(taskTaken({ id: 12, assigned_members: [INES] }));
  // The promise never settles, so Hana's assignment is still being saved when the server's answer
  // arrives without her. Her absence there must not be taken for a removal.
  void changeOptimistically(
    12,
    taskChanged(12, { assigned_members: [INES, HANA] }),
    () => new Promise(() => {}),
  );
  const end = followRemovals(12, vi.fn());
  fire('pusher:resumed', { reason: 'reconnect' });
  await vi.waitFor(() => expect(tasksStore.getState().tasks.get(12)?.title).toBe('Now'));
  expect(texts).toEqual([]);
  end();
});
