/*
 * Follows the list of one channel through a refused request, a resumed connection and an edit,
 * with the server's answer swapped between the steps. The hook stays mounted, so each later state
 * has to come from an event it listens to.
 */
import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../../core/events';
import { Refused, serve, signedIn } from '../../../core/session/fixtures';
import { createSession } from '../../../core/session/session';
import { useThreadList } from './thread-list';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test('the threads that a gap has kept away are there after it, and say what they were changed to', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  let answer: object = new Refused(403);
  // A function, so that each request gets the `answer` of that moment.
  serve({ '/chat/groups/501/threads': () => answer });
  createSession().setAuth(signedIn(1));
  const { result } = renderHook(() => useThreadList(501));
  await vi.advanceTimersByTimeAsync(1000);
  expect(result.current.store.getState().rest).toBe('failed');
  answer = { data: { threads: { data: [{ id: 7 }], last_page: 1 } } };
  fire('pusher:resumed', { reason: 'reconnect' });
  await vi.advanceTimersByTimeAsync(1000);
  expect(result.current.store.getState()).toMatchObject({ items: [{ id: 7 }], rest: 'none' });
  const parent_message = { id: 6, message: 'At 900 kr' };
  answer = { data: { threads: { data: [{ id: 7, parent_message }], last_page: 1 } } };
  // The thread still has the id 7, so the refreshed row has to take the place of the old one and
  // not stand beside it.
  fire('pusher:message_edited', { group_id: 501 });
  await vi.advanceTimersByTimeAsync(1000);
  expect(result.current.store.getState().items).toMatchObject([{ parent_message }]);
});
