import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { DesktopBridge } from '../../../bridge';
import { fire } from '../../core/events';
import { networkManager } from '../../core/network';
import { type SentRequest, serve } from '../../core/session/fixtures';
import { attendanceCache } from './cache';
import { followAttendance } from './events';
import { loadSummary, onAttendanceChange } from './summary';

const OUT = { is_checkedout: true, is_break: false };
const WORKING = { is_checkedout: false, is_break: false };
const ON_BREAK = { is_checkedout: false, is_break: true };

let day: typeof OUT;
let sent: SentRequest[];
const checkIn = vi.fn();
const syncCheckedOut = vi.fn(async () => ({ success: true }));
const listeners: (() => void)[] = [];
const status = () => attendanceCache.data?.current_status;

/** They are listened to once for the page's life, so one page serves all tests. */
beforeAll(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 2, 10) });
  window.rivive = {
    tracking: { checkIn, syncCheckedOut, onStateChange: (listener: () => void) => listeners.push(listener) },
  } as unknown as DesktopBridge;
  followAttendance();
  followAttendance();
});

beforeEach(async () => {
  localStorage.setItem('authToken', '7|abc');
  day = OUT;
  sent = serve({ '/current-summary': () => ({ success: true, data: day }) });
  await loadSummary('7|abc', true);
  sent.length = 0;
});

it('follows the engine, the assistant and whoever tells a newer summary', async () => {
  day = ON_BREAK;
  for (const changeState of listeners) changeState();
  await vi.advanceTimersByTimeAsync(0);
  expect([status(), sent.length]).toEqual(['On Break', 1]);

  day = WORKING;
  fire('attendance:force-refresh');
  await vi.advanceTimersByTimeAsync(0);
  expect([status(), sent.length]).toEqual(['Working', 2]);

  fire('attendance:summary-updated');
  expect(status()).toBe('Working');
  fire('attendance:summary-updated', { ...OUT, current_status: 'Working' });
  expect(status()).toBe('Not Checked In');
});

it('stops the engine for an employee who has checked out elsewhere, and never starts it', async () => {
  for (const [now, stops] of [
    [WORKING, 0],
    [OUT, 1],
    [OUT, 1],
  ] as const) {
    day = now;
    fire('attendance:force-refresh');
    await vi.advanceTimersByTimeAsync(0);
    expect(syncCheckedOut).toHaveBeenCalledTimes(stops);
  }
  expect(checkIn).not.toHaveBeenCalled();
});

it('has the reports loaded again once for each change, and whenever the assistant wrote a summary', async () => {
  const changed = vi.fn();
  onAttendanceChange(changed);
  fire('attendance:force-refresh');
  await vi.advanceTimersByTimeAsync(0);
  expect(changed).toHaveBeenCalledTimes(1);
  day = WORKING;
  for (const _ of [1, 2]) await loadSummary('7|abc', true);
  expect(changed).toHaveBeenCalledTimes(2);
});

it('looks again when the employee comes back to the window, at most once in 30 seconds', async () => {
  for (const [wait, looks] of [
    [0, 1],
    [20_000, 1],
    [10_000, 2],
  ] as const) {
    await vi.advanceTimersByTimeAsync(wait);
    window.dispatchEvent(new Event('blur'));
    window.dispatchEvent(new Event('focus'));
    await vi.advanceTimersByTimeAsync(0);
    expect(sent).toHaveLength(looks);
  }
});

it('looks again when the machine wakes and when a day begins', async () => {
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(sent).toHaveLength(0);
  vi.setSystemTime(new Date(2026, 2, 2, 15));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(sent).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(9 * 3_600_000);
  expect(sent).toHaveLength(2);
});

it('looks again when the network is back', async () => {
  const online = vi.spyOn(networkManager, 'isOnline', 'get');
  online.mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  await vi.advanceTimersByTimeAsync(0);
  online.mockRestore();
  window.dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(0);
  expect(sent.filter(({ path }) => path === '/current-summary')).toHaveLength(1);
});

it('agrees with the other windows', async () => {
  const other = new BroadcastChannel('attendance');
  const heard = vi.fn();
  other.onmessage = heard;
  day = WORKING;
  other.postMessage(null);
  await vi.waitFor(() => expect(status()).toBe('Working'));
  await vi.waitFor(() => expect(heard).toHaveBeenCalledTimes(1));
  other.close();
});
