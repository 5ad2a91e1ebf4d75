/*
 * Runs the second and the minute hook side by side on the one attendance store, with fake timers,
 * through work, a break and the end of the count. Both must agree at each step, since both count
 * from the store's anchor.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { fire } from '../../core/events';
import { showStatus, showSummary } from './day';
import type { AttendanceStatus } from './records';
import { useWorkedMinutes, useWorkTimeTimer } from './use-work-time-timer';

afterEach(() => {
  fire('workspace:changed');
  vi.useRealTimers();
});

it('counts for all views while the employee works, and stands still on a break', () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 2, 10) });
  const show = (current_status: AttendanceStatus) =>
    act(() => showSummary({ is_checkedout: false, is_break: false, current_status, active_time: '1h 0m' }));
  const { result } = renderHook(useWorkTimeTimer);
  const minutes = renderHook(useWorkedMinutes);
  const shown = () => [result.current.formatTime(result.current.activeTime), minutes.result.current];
  const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
  expect(shown()).toEqual(['00:00:00', 0]);

  show('Working');
  // Somebody corrects the machine's clock.
  vi.setSystemTime(new Date(2026, 2, 2, 15));
  // The count begins at 1h 0m, 3600 seconds, so 65 more give 3665: 01:01:05, or 61 whole minutes.
  // The five-hour jump of the clock must not enter.
  wait(65_000);
  expect(shown()).toEqual(['01:01:05', 61]);
  act(() => showStatus('On Break'));
  wait(65_000);
  expect(shown()).toEqual(['01:01:05', 61]);

  show('Not Checked In');
  expect(shown()).toEqual(['00:00:00', 0]);
  expect(sessionStorage.getItem('timer_anchor')).toBeNull();
});
