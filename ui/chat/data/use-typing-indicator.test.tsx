/*
 * Tries the typing hook on a pretended channel and a pretended clock. `hear` plays an event to
 * every hook that listens, and whatever the hook sends is noted in `told` with the seconds since
 * the test began.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PusherContext, type PusherContextValue } from '../../core/realtime/context';
import { useTypingIndicator } from './use-typing-indicator';

type Heard = (event: string, payload: unknown) => void;
const listeners = new Set<Heard>();
const told: string[] = [];
let now = 0;

const channel = {
  bind_global: (heard: Heard) => listeners.add(heard),
  unbind_global: (heard: Heard) => listeners.delete(heard),
  // Notes an entry such as "types 4": four seconds after `now`, which is set before each test.
  trigger: (_: string, { isTyping }: { isTyping: boolean }) =>
    told.push(`${isTyping ? 'types' : 'stopped'} ${(Date.now() - now) / 1000}`),
};
const pusher = {
  pusher: {},
  subscribeToChannel: () => channel,
  unsubscribeFromChannel() {},
  // Gives the same channel for every name, so both hooks of the second test hear everything and
  // have to sort it out by thread.
  getChannel: () => channel,
} as unknown as PusherContextValue;
const wrapper = ({ children }: { children: ReactNode }) => (
  <PusherContext value={pusher}>{children}</PusherContext>
);

const ME = { groupId: 501, currentUserId: 101, currentUserName: 'Ines' };
const open = (given: object = {}) =>
  renderHook((inputs: object) => useTypingIndicator({ ...ME, ...inputs }), { wrapper, initialProps: given });
const hear = (payload: object) =>
  act(() => {
    for (const heard of listeners) heard('client-typing', payload);
  });
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

// The clock is replaced first, so that `now` is read from the one that `pass` moves.
beforeEach(() => {
  vi.useFakeTimers();
  now = Date.now();
  told.length = 0;
});
// Hooks are unmounted while the pretended clock still runs, because their timers were set on it.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('the others are told at once, again while it goes on, and of the end', async () => {
  const { result, unmount } = open();
  // Types at seconds 0 to 9. It is told at 0, 4 and 8, and the end at 14, five seconds after the
  // last key.
  for (let second = 0; second <= 9; second++) {
    result.current.handleInputChange('Text');
    if (second < 9) await pass(1000);
  }
  // Leads to second 29. There a lone space ends the typing at once, and at 39 unmounting does.
  await pass(20_000);
  expect(told).toEqual(['types 0', 'types 4', 'types 8', 'stopped 14']);
  result.current.handleInputChange('a');
  result.current.handleInputChange(' ');
  await pass(10_000);
  result.current.handleInputChange('a');
  unmount();
  expect(told.slice(4)).toEqual(['types 29', 'stopped 29', 'types 39', 'stopped 39']);
});

test('a chat and each of its threads show only who types there, until they stop or are heard no more', async () => {
  const [chat, thread] = [open(), open({ threadId: 41 })];
  const names = () =>
    [chat, thread].map(({ result }) => result.current.typingUsers.map(({ userName }) => userName).join());
  // Without a flag, an event means typing. The text '41' matches the thread 41, and the employee's
  // own event is dropped.
  hear({ user_id: 103, user_name: 'Owen' });
  hear({ userId: 104, userName: 'Hana', threadId: '41', isTyping: true });
  hear({ user_id: 101, user_name: 'Ines' });
  expect(names()).toEqual(['Owen', 'Hana']);
  await pass(3000);
  hear({ user_id: 105, user_name: 'Tomasz' });
  hear({ user_id: 104, thread_id: 41, is_typing: false });
  expect(names()).toEqual(['Owen,Tomasz', '']);
  // Five seconds after the first event its sender is gone, while the one heard at second 3 stays.
  await pass(2000);
  expect(names()).toEqual(['Tomasz', '']);
  chat.rerender({ groupId: 502 });
  expect(names()).toEqual(['', '']);
});
