import { act, fireEvent, screen } from '@testing-library/react';
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { DesktopBridge, Miscounted, TrackingState } from '../../../bridge';
import { queryClient } from '../../core/data/queries';
import { fire } from '../../core/events';
import { type SentRequest, serve } from '../../core/session/fixtures';
import { toast } from '../../core/toast';
import { leaveWorkspace } from '../../core/window/leaving';
import { attendance } from './attendance';
import { refreshDay } from './day';
import { followAttendance } from './events';

const OUT = { is_checkedout: true, is_break: false };
const WORKING = { is_checkedout: false, is_break: false };
const ON_BREAK = { is_checkedout: false, is_break: true };

let day: typeof OUT;
let sent: SentRequest[];
const listeners: ((change: { state: TrackingState }) => void)[] = [];
const onMiscounted = vi.fn<(tell: (spans: Miscounted[]) => void) => void>();
const status = () => attendance.getState().currentSummary?.current_status;
/** Longer than events are gathered. */
const pass = (ms = 1000) => vi.advanceTimersByTimeAsync(ms);

/** They are listened to once for the page's life, so one page serves all tests. */
beforeAll(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 2, 10) });
  const tracking = {
    setAttendance: async (_: string, state: string) => ({ success: true, state }),
    onStateChange: (listener: (typeof listeners)[0]) => listeners.push(listener),
    onMiscounted,
  };
  window.rivive = { tracking } as unknown as DesktopBridge;
  followAttendance();
  followAttendance();
});

beforeEach(async () => {
  localStorage.setItem('authToken', '7|abc');
  day = OUT;
  sent = serve({ '/current-summary': () => ({ success: true, data: day }) });
  await refreshDay();
  sent.length = 0;
});

it('follows the engine, the assistant and anyone who tells a newer summary', async () => {
  day = ON_BREAK;
  for (const changeState of listeners) changeState({ state: 'BRB' });
  await pass();
  expect([status(), sent.length]).toEqual(['On Break', 1]);

  day = WORKING;
  for (let events = 0; events < 10; events++) fire('attendance:force-refresh');
  await pass();
  expect([status(), sent.length]).toEqual(['Working', 2]);

  fire('attendance:summary-updated');
  expect(status()).toBe('Working');
  fire('attendance:summary-updated', { ...OUT, current_status: 'Working' });
  expect(status()).toBe('Not Checked In');
});

it('has somebody who is checked in asked before they go to another company', async () => {
  const go = vi.fn();
  await leaveWorkspace(go);
  expect(go).toHaveBeenCalledOnce();
  for (const [answer, times] of [
    ['Cancel', 1],
    ['Switch', 2],
  ] as const) {
    day = ON_BREAK;
    await refreshDay();
    await act(async () => void leaveWorkspace(go));
    fireEvent.click(screen.getByRole('button', { name: answer }));
    await pass(0);
    expect(go).toHaveBeenCalledTimes(times);
  }
});

it('shows a break that the engine took, also while the server cannot be reached', async () => {
  day = WORKING;
  await refreshDay();
  sent = serve({ '/current-summary': () => Promise.reject(new TypeError('Failed to fetch')) });
  for (const changeState of listeners) changeState({ state: 'BRB' });
  expect(status()).toBe('On Break');
  await pass();
  expect(status()).toBe('On Break');
});

it('says what the records have wrong after a time without a connection', () => {
  const warning = vi.spyOn(toast, 'warning').mockReturnValue();
  const at = (hour: number) => new Date(2026, 2, 2, hour).getTime();
  for (const [tell] of onMiscounted.mock.calls)
    tell([
      { from: at(10), to: at(11), isBreak: true },
      { from: at(12), to: at(13), isBreak: false },
    ]);
  expect(warning.mock.calls.map(([title]) => title)).toEqual([
    'Break 10:00 AM – 11:00 AM counts as work',
    'Work 12:00 PM – 1:00 PM counts as a break',
  ]);
});

it('lets an answer pass by that is older than what the engine did', async () => {
  day = WORKING;
  await refreshDay();
  const answers: ((answer: object) => void)[] = [];
  serve({ '/current-summary': () => new Promise((resolve) => answers.push(resolve)) });
  void refreshDay();
  await pass();
  for (const changeState of listeners) changeState({ state: 'BRB' });
  answers[0]?.({ success: true, data: WORKING });
  await pass();
  expect(status()).toBe('On Break');
  answers[1]?.({ success: true, data: ON_BREAK });
});

it('asks again by itself while somebody is at work', async () => {
  const paths = () => sent.splice(0).map(({ path }) => path);
  await pass(60_000);
  expect(paths()).toEqual([]);
  day = WORKING;
  await refreshDay();
  await pass(60_000);
  expect(paths()).toContain('/current-summary');
});

it('has the reports loaded again when the day changes, and whenever the assistant wrote a summary', async () => {
  const load = vi.fn(async () => []);
  const visit = () => queryClient.fetchQuery({ queryKey: ['daily summaries'], queryFn: load });
  await visit();
  await refreshDay();
  await visit();
  expect(load).toHaveBeenCalledTimes(1);
  day = WORKING;
  await refreshDay();
  await visit();
  expect(load).toHaveBeenCalledTimes(2);
  fire('attendance:force-refresh');
  await pass();
  await visit();
  expect(load).toHaveBeenCalledTimes(3);
});

it('looks again when the employee comes back to the window, at most once in 30 seconds', async () => {
  for (const [wait, looks] of [
    [0, 1],
    [20_000, 1],
    [10_000, 2],
  ] as const) {
    await pass(wait);
    window.dispatchEvent(new Event('blur'));
    window.dispatchEvent(new Event('focus'));
    await pass();
    expect(sent).toHaveLength(looks);
  }
});

it('looks again when the machine wakes and when a day begins', async () => {
  await pass(3_600_000);
  expect(sent).toHaveLength(0);
  vi.setSystemTime(new Date(2026, 2, 2, 15));
  await pass(61_000);
  expect(sent).toHaveLength(1);
  await pass(9 * 3_600_000);
  expect(sent).toHaveLength(2);
});

it('looks again when something may have been missed', async () => {
  fire('pusher:resumed', { reason: 'reconnect' });
  await pass();
  expect(sent).toHaveLength(1);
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
