/*
 * Checks when the mention list stops loading: once members and the guest's answer are there, or
 * after four seconds.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { offerInEveryChat } from '../text/agents';
import { useMentions } from './use-mentions';

test('people are waited for until all are known who can be mentioned, and not for ever', () => {
  vi.useFakeTimers();
  const place = { key: 'group_501', groupId: 501 };
  const members = [{ id: 105, name: 'Hana Sakamoto' }];
  const { result, rerender } = renderHook((known: typeof members) => useMentions(place, known, false), {
    initialProps: [] as typeof members,
  });
  const isLoading = () => result.current.bridge.isLoading?.();
  rerender(members);
  expect(isLoading()).toBe(true);
  // An answer of nobody also counts as known.
  act(() => offerInEveryChat(() => undefined));
  expect(isLoading()).toBe(false);
  // Without members it loads again, as the timer from the first render has not run out.
  rerender([]);
  expect(isLoading()).toBe(true);
  act(() => vi.advanceTimersByTime(4000));
  expect(isLoading()).toBe(false);
});
