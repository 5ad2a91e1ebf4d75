/*
 * Checks where a click on an activity leads by recording, in one list, the routes and the window
 * events with their details. Both the router and the `navigate` argument write to that list,
 * because only some destinations are handed the argument. The table compares whole lists, so the
 * order of the steps counts too. The tests after it look at what a click leaves behind: an id in
 * session storage, and whether typing is meant for a field.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { listen } from '../../core/events';
import { setRouter } from '../../core/window/navigation';
import { forgetTyped, isLedToField } from '../../core/window/typed-ahead';
import { routeActivityClick } from './route-activity';

// Group 5901 is the chat of task 901. Other groups have no task, so their messages lead to the
// chat screen.
vi.mock('../../tasks', () => ({
  taskOfChat: (group: number) => (group === 5901 ? { id: 901 } : undefined),
}));

/** Where a click leads: routes at once, then window events with their details. */
let steps: unknown[];
/**
 * Each takes one listener off again; otherwise those of earlier tests would go on recording.
 */
let ends: (() => void)[];

beforeEach(() => {
  vi.useFakeTimers();
  steps = [];
  setRouter({ navigate: (to) => steps.push(to) });
  ends = (['notification-click', 'planner:open-event', 'open-task', 'app:navigate-to-task'] as const).map(
    (event) => listen(event, (detail) => steps.push(event, detail)),
  );
});
afterEach(() => {
  vi.useRealTimers();
  for (const end of ends) end();
  sessionStorage.clear();
});

const message = { message_id: 7, thread_id: '5' };

// The rows also settle which id wins: event 31 over meeting 8, group 12 over colleague 103, a task
// over its chat. A type that starts with "group_" drops message and thread. The planner's id
// becomes a number, while the thread's "5" stays a string.
test.each([
  [
    { type: 'meeting_reminder', event_id: '31', meeting_id: 8 },
    ['/planner', 'planner:open-event', { eventId: 31 }],
  ],
  [{ type: 'event_invitation', meeting_id: 8 }, ['/planner', 'planner:open-event', { eventId: 8 }]],
  [{ type: 'meeting_cancelled', event_id: 31 }, ['/planner']],
  [
    { type: 'message_mention', ...message, group_id: 12, mentioner_id: 103 },
    ['/chat', 'notification-click', { messageId: 7, threadId: '5', groupId: 12 }],
  ],
  [
    { type: 'message_reaction', message_id: 7, group_id: null, reactor_id: 103 },
    ['/chat', 'notification-click', { messageId: 7, receiverId: 103 }],
  ],
  [
    { type: 'group_member_added', ...message, group_id: 12 },
    ['/chat', 'notification-click', { groupId: 12 }],
  ],
  [
    { type: 'message_mention', task_id: 901, message_id: 7 },
    ['/tasks?taskId=901&tab=chat', 'open-task', { taskId: 901 }],
  ],
  [
    { type: 'message_mention', message_id: 7, group_id: 5901, mentioner_id: 103 },
    ['/tasks?taskId=901&tab=chat', 'open-task', { taskId: 901 }],
  ],
  [{ type: 'task_assigned', task_id: 901 }, ['app:navigate-to-task', { taskId: 901 }]],
  [{ type: 'task_deleted', task_id: 901 }, ['/tasks']],
  [{ type: 'announcement_created', announcement_id: 77 }, ['/?scrollTo=77']],
  [{ type: 'workspace_member_joined' }, []],
])('%o leads to %j', (data, expected) => {
  routeActivityClick({ data }, (to) => steps.push(to));
  // The chat's event is put off by a timer; without this line its rows would end at "/chat".
  vi.runAllTimers();
  // `toEqual` passes over keys that are undefined, such as `threadId` where no thread is named.
  expect(steps).toEqual(expected);
});

test('the planner also finds the event when it opens later', () => {
  routeActivityClick({ data: { type: 'meeting_created', event_id: 31 } }, () => {});
  expect(sessionStorage.getItem('planner_pending_open_event_id')).toBe('31');
});

test.each([
  ['task_assigned', true],
  ['task_updated', false],
])('what is typed after a click on "%s" is meant for the chat of the task: %s', (type, isMeant) => {
  forgetTyped();
  routeActivityClick({ data: { type, task_id: 901 } }, () => {});
  expect(isLedToField()).toBe(isMeant);
  forgetTyped();
});
