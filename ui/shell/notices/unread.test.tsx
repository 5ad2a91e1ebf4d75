/*
 * Draws the sidebar, starts the routing of notices as employee 7 and reads the numbers beside Chat
 * and Tasks. The counts travel as window events and are kept in localStorage, which is filled
 * before the sidebar is drawn, since it shows the stored numbers first.
 */
import { act, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fire } from '../../core/events';
import { answerNotices, answers } from '../../core/notifications/answers';
import { Sidebar } from '../Sidebar';
import { routeNotifications } from './use-notifications';

const atFirst = { ...answers };
let stop: () => void;

beforeEach(() => {
  localStorage.setItem('sidebar:chat-unread-count', '5');
  localStorage.setItem('sidebar:tasks-unread-count', '3');
  render(
    <MemoryRouter>
      <Sidebar />
    </MemoryRouter>,
  );
  stop = routeNotifications(7);
});
afterEach(() => {
  stop();
  Object.assign(answers, atFirst);
  // One test moves to the chat screen, where arriving messages are not counted by the rail; the
  // next must not start there.
  history.replaceState(null, '', '/');
  localStorage.clear();
});

/** Lets everyone hear of something, and finish. */
const happens = (tell: () => void) => act(async () => tell());

/**
 * A count of zero has no badge, which reads as undefined here.
 */
const shown = () =>
  ['Chat', 'Tasks'].map((name) => screen.getByText(name).nextSibling?.textContent?.replace('Unread: ', ''));

const message = (id: number, more = {}) => ({ message_id: id, group_id: 501, sender_id: 3, ...more });

// Message 1 counts once and message 2 is the employee's own, so 5 becomes 6. Message 3 comes by
// two events but belongs to a task, so 3 becomes 4.
it('begins with the counts of the last run, and counts what others write, each message once', async () => {
  expect(shown()).toEqual(['5', '3']);
  await happens(() => {
    fire('pusher:incoming_message', message(1));
    fire('pusher:incoming_message', message(1));
    fire('pusher:incoming_message', message(2, { sender_id: 7 }));
    fire('pusher:incoming_message', message(3, { is_task: true, task_id: 118 }));
    fire('pusher:new_task_message', message(3, { task_id: 118 }));
  });
  expect(shown()).toEqual(['6', '4']);
});

it('leaves the chats and the tasks to count for themselves where they can', async () => {
  let unread = 8;
  answerNotices({ countUnreadChats: () => unread, countUnreadInTasks: () => 7 });
  // The count is asked for in a microtask, after both lines have run, so 9 is shown and not 8.
  await happens(() => {
    fire('pusher:incoming_message', message(4));
    // The chats may hear of the message later than the rail.
    unread = 9;
  });
  expect(shown()).toEqual(['9', '3']);
  await happens(() => fire('pusher:new_task_message', message(6, { task_id: 118 })));
  expect(shown()).toEqual(['9', '7']);
  history.replaceState(null, '', '/chat');
  // On the chat screen this publishes nothing; only the update that follows changes the number.
  await happens(() => fire('pusher:incoming_message', message(5)));
  await happens(() => fire('chat:unread-count-update', { count: 120 }));
  expect(shown()).toEqual(['99+', '7']);
});

it('takes off what was read of the tasks, and begins anew in another workspace', async () => {
  await happens(() => fire('tasks:unread-count-decrement', { by: 2 }));
  // An update without a count must leave the stored 1 alone.
  await happens(() => fire('tasks:unread-count-update', {}));
  expect(shown()).toEqual(['5', '1']);
  // Taking 2 from 1 stops at 0.
  await happens(() => fire('tasks:unread-count-decrement', { by: 2 }));
  expect(shown()).toEqual(['5', undefined]);
  await happens(() => fire('workspace:changed'));
  expect(shown()).toEqual([undefined, undefined]);
  expect(localStorage.getItem('sidebar:chat-unread-count')).toBeNull();
});

it('shows the unread messages on the icon of the application', async () => {
  const setBadgeCount = vi.fn();
  vi.stubGlobal('rivive', { notification: { setBadgeCount }, getAssetPath: String });
  await happens(() => fire('chat:unread-count-update', { count: 2 }));
  expect(setBadgeCount.mock.calls).toEqual([[2]]);
  vi.unstubAllGlobals();
});
