import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import type { AttendanceSummary } from './records';
import { useWorkTimeTimer } from './use-work-time-timer';

afterEach(() => {
  vi.useRealTimers();
});

it('counts while the employee works, stands still on a break and begins anew after a reset', () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 2, 10) });
  const summary = (current_status: string) =>
    ({ current_status, active_time: '1h 0m', received_at: Date.now() }) as AttendanceSummary;
  const { result, rerender } = renderHook(useWorkTimeTimer, {
    initialProps: undefined as AttendanceSummary | undefined,
  });
  const shown = () => result.current.formatTime(result.current.activeTime);
  const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
  expect(shown()).toBe('00:00:00');

  rerender(summary('Working'));
  wait(5000);
  expect(shown()).toBe('01:00:05');
  const again = renderHook(() => useWorkTimeTimer(undefined));
  expect(again.result.current.activeTime).toBe(3605);

  rerender(summary('On Break'));
  wait(5000);
  expect(shown()).toBe('01:00:05');

  act(() => result.current.resetTimer());
  expect(shown()).toBe('00:00:00');
  expect(sessionStorage.getItem('timer_anchor')).toBeNull();
});
