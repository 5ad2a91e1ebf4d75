/*
 * Follows answers from the server to the screen through the page's one `queryClient`, on a clock
 * that the tests move by hand. `load` answers after 100 ms with what `name` was when it was asked,
 * and `Name` draws that with `useAnswer`. So the name on screen tells when its request began, and
 * the count of calls how many there were.
 */
import { act, render, screen } from '@testing-library/react';
import { memo } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../events';
import { NetworkError, RequestError, sleep } from '../request';
import { AuthContext } from '../session/context';
import type { AuthContextValue } from '../session/types';
import { fetchAnswer, invalidate, useAnswer } from './queries';

/** What the server says at the moment. */
let name = '';
const load = vi.fn(async () => {
  const answer = name;
  await sleep(100);
  return answer;
});

const question = { queryKey: ['name'], queryFn: load };
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const shown = () => screen.getByRole('paragraph').textContent;

/**
 * Without props, `memo` keeps it from being drawn along with its parent: a new token reaches it
 * only through the context.
 */
const Name = memo(function Name() {
  const { value, loading } = useAnswer(question);
  return <p>{loading ? 'Loading' : value}</p>;
});

const signedIn = (token: string) => (
  <AuthContext value={{ token } as AuthContextValue}>
    <Name />
  </AuthContext>
);

beforeEach(() => {
  vi.useFakeTimers();
  // `queryClient` outlives a test; this clears it, so that none starts with the answer of the one
  // before.
  fire('workspace:changed');
  load.mockClear();
  name = 'Tarnfield';
});
afterEach(() => void vi.useRealTimers());

test('an answer that arrives after the workspace has changed is shown to nobody', async () => {
  const { rerender } = render(signedIn('1'));
  await pass(100);
  expect(shown()).toBe('Tarnfield');
  invalidate('name');
  await pass(300);
  expect(load).toHaveBeenCalledTimes(2);
  // Joins the second request, which is still under way: had it finished, memory would answer at
  // once and nothing would be left to cancel.
  const late = fetchAnswer(question).catch((error: Error) => error.name);
  name = 'Ardle';
  act(() => {
    rerender(signedIn('2'));
    fire('workspace:changed');
  });
  expect(shown()).toBe('Loading');
  await pass(50);
  expect(shown()).toBe('Loading');
  await pass(50);
  expect(shown()).toBe('Ardle');
  expect(await late).toBe('StaleAnswer');
});

test('events that come together have one request follow them, also while the answer is on its way', async () => {
  render(signedIn('1'));
  for (let events = 0; events < 40; events++) {
    name = `Name ${events}`;
    invalidate('name');
    await pass(10);
  }
  await pass(1000);
  expect(shown()).toBe('Name 39');
  // One for the first drawing, one for all 40 events. The second began after the last event, else
  // it would have brought an earlier name.
  expect(load).toHaveBeenCalledTimes(2);
});

test('what nobody shows is requested when somebody does, and not before', async () => {
  const first = fetchAnswer(question);
  await pass(10);
  name = 'Ardle';
  invalidate();
  await pass(1000);
  expect(await first).toBe('Tarnfield');
  // Only an answer that is on screen is requested again; this one is just marked as out of date,
  // so the next `fetchAnswer` asks anew.
  expect(load).toHaveBeenCalledOnce();
  const second = fetchAnswer(question);
  await pass(100);
  expect(await second).toBe('Ardle');
});

test.each([
  ['again where that has failed', new NetworkError(), 'Ardle', 3],
  ['once where that is refused', new RequestError('No', { status: 403, data: {} }), 'Tarnfield', 2],
])('an answer that is out of date is requested %s', async (_, failure, last, requests) => {
  render(signedIn('1'));
  await pass(100);
  name = 'Ardle';
  load.mockRejectedValueOnce(failure);
  invalidate('name');
  await pass(1000);
  expect(shown()).toBe('Tarnfield');
  await pass(2000);
  expect(shown()).toBe(last);
  // Longer than all pauses together, 2 + 10 + 60 = 72 seconds, so that any further request would
  // be counted.
  await pass(100_000);
  expect(load).toHaveBeenCalledTimes(requests);
});
