/*
 * Reports the network as gone before the hook is first rendered and as back afterwards, expecting
 * false and then true; act has React apply the update before the last check.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { useOnlineStatus } from './use-online-status';

afterEach(() => void vi.restoreAllMocks());

it('comes back with the network on a screen that opened without it', () => {
  const system = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  const { result } = renderHook(useOnlineStatus);
  expect(result.current).toBe(false);
  system.mockReturnValue(true);
  act(() => void window.dispatchEvent(new Event('online')));
  expect(result.current).toBe(true);
});
