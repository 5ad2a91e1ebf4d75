/*
 * Runs the timesheet and summaries hooks against served answers, with fake timers and the clock at
 * 12 March 2026 unless a test moves it. Mounting a hook puts it in a session and lets its first
 * request go out; after that a test moves the clock by hand and compares the paths that were sent.
 * Each test ends by unmounting its hooks and firing a workspace change before the real timers
 * return.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fire } from '../../core/events';
import { networkManager } from '../../core/network';
import { sleep } from '../../core/request';
import { AuthContext } from '../../core/session/context';
import { type Answers, Refused, type SentRequest, serve } from '../../core/session/fixtures';
import type { AuthContextValue } from '../../core/session/types';
import { toast } from '../../core/toast';
import { showSummary } from '../state/day';
import { invalidateReports } from '../state/reports';

import { useSummaries } from '../summaries/use-summaries';
import { useTimesheet } from './use-timesheet';

const MARCH = '/get-yearly-summary?month=3&year=2026';
const FEBRUARY = '/get-yearly-summary?month=2&year=2026';
const SUMMARIES = '/get-summaries';

/** A month in which this was worked. */
const month = (name: string, total_work_time: string, year = 2026) => ({
  [year]: { [name]: { week1: { Monday: { date: '02' } }, __monthly_summary: { total_work_time } } },
});

let sent: SentRequest[];
/**
 * Serving other answers also replaces the list of requests, so what was sent before no longer
 * shows up in the next check.
 */
const serveDays = (answers: Answers) => {
  sent = serve(answers);
};
/**
 * Reading the list empties it: each call tells only what was sent since the call before.
 */
const asked = () => sent.splice(0).map(({ path }) => path);
/**
 * Even 0 ms has a use: the async advance lets waiting promises go on, and act applies the state
 * changes that follow.
 */
const settle = (ms = 0) => act(() => vi.advanceTimersByTimeAsync(ms));

async function mount<View>(useView: () => View, shiftZone?: string) {
  const session = { token: '7|abc', profileData: { shifts: [{ time_zone: shiftZone }] } };
  const wrapper = ({ children }: { children: ReactNode }) => (
    <AuthContext value={session as unknown as AuthContextValue}>{children}</AuthContext>
  );
  const { result } = renderHook(useView, { wrapper });
  await settle();
  return result;
}

/** Longer than events are gathered. */
const GATHERED_MS = 500;

beforeEach(() => {
  // Months count from 0 here, so this is ten in the morning of 12 March in the machine's own zone.
  vi.useFakeTimers({ now: new Date(2026, 2, 12, 10) });
  vi.spyOn(toast, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockReturnValue();
  serveDays({ [MARCH]: month('March', '60 H'), [FEBRUARY]: month('February', '140 H') });
});
afterEach(() => {
  // Unmounting comes first, so no hook of the finished test is left to react to the workspace
  // change.
  cleanup();
  fire('workspace:changed');
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const worked = (view: { current: ReturnType<typeof useTimesheet> }) =>
  view.current.monthlySummary?.total_work_time;

it('asks for each month once, and never for one to come', async () => {
  const view = await mount(useTimesheet);
  expect(worked(view)).toBe('60 H');
  expect(view.current).toMatchObject({ selectedWeekKey: 'week1', weekEntries: [{ day: 'Monday' }] });
  // April is still to come, so the query stays disabled: no request, no loading state and no
  // error, just an empty month.
  act(() => view.current.changeMonth('next'));
  await settle();
  expect(view.current).toMatchObject({ selectedMonth: 4, loading: false, error: null, allMonthEntries: [] });
  act(() => view.current.changeMonth('prev'));
  // Read before anything settles, so March has to come from the answer already held.
  expect(worked(view)).toBe('60 H');
  await settle();
  expect(asked()).toEqual([MARCH]);
});

it('opens with the month in which the company counts today’s work', async () => {
  // At 14:00 UTC it is three in the morning of 1 March in Auckland, 13 hours ahead, so March opens
  // although UTC still has February.
  vi.setSystemTime(new Date('2026-02-28T14:00:00Z'));
  const view = await mount(useTimesheet, 'Pacific/Auckland');
  expect(worked(view)).toBe('60 H');
  // The work goes on from yesterday, which was in February there.
  const day = { is_checkedout: false, is_break: false, current_status: 'Working' } as const;
  // No month was selected, so the view follows the work date back to February as soon as the
  // check-in is known.
  act(() => showSummary({ ...day, check_in: '2026-02-28 22:10' }));
  await settle();
  expect(worked(view)).toBe('140 H');
});

it('goes from January to the December before', async () => {
  vi.setSystemTime(new Date(2026, 0, 31, 10));
  const view = await mount(useTimesheet);
  act(() => view.current.changeMonth('prev'));
  await settle();
  // The end of 2025 lies before 31 January 2026, and the negative difference is held at 0.
  expect(view.current).toMatchObject({ selectedMonth: 12, selectedYear: 2025, daysLeftInYear: 0 });
  expect(asked().at(-1)).toBe('/get-yearly-summary?month=12&year=2025');
});

it('shows the selected month, whatever arrives for another', async () => {
  // Each request hangs until the test takes its resolver from this map. That fixes the order:
  // March fails only after February was selected, and its failure must not end February's loading
  // or show as its error.
  const answers = new Map<string, (answer: unknown) => void>();
  const later = (path: string) => () => new Promise((resolve) => answers.set(path, resolve));
  serveDays({ [MARCH]: later(MARCH), [FEBRUARY]: later(FEBRUARY) });
  const view = await mount(useTimesheet);
  act(() => view.current.changeMonth('prev'));
  await settle();
  answers.get(MARCH)?.(new Refused(500));
  await settle();
  expect(view.current).toMatchObject({ loading: true, error: null });
  answers.get(FEBRUARY)?.(month('February', '140 H'));
  await settle();
  expect(worked(view)).toBe('140 H');
});

it('loads the current month and the summaries again when the attendance changes, behind what is shown', async () => {
  const timesheet = await mount(useTimesheet);
  serveDays({
    [MARCH]: month('March', '61 H'),
    [FEBRUARY]: month('February', '140 H'),
    [SUMMARIES]: { success: true, data: [{ id: 1 }] },
  });
  const summaries = await mount(useSummaries);
  expect(asked()).toEqual([SUMMARIES]);

  // The reload waits until events are gathered. Until then the old 60 H stays and nothing counts
  // as loading; after 500 ms the new 61 H has replaced it.
  invalidateReports();
  await settle();
  expect(timesheet.current.loading).toBe(false);
  expect(worked(timesheet)).toBe('60 H');
  await settle(GATHERED_MS);
  expect(worked(timesheet)).toBe('61 H');
  expect(summaries.current.value).toHaveLength(1);
  // Sorted, because it does not matter which of the two requests goes out first.
  expect(asked().sort()).toEqual([SUMMARIES, MARCH]);

  act(() => timesheet.current.changeMonth('prev'));
  await settle();
  invalidateReports();
  await settle(GATHERED_MS);
  // February is over. March waits until somebody looks at it.
  expect(asked()).toEqual([FEBRUARY, SUMMARIES]);
  act(() => timesheet.current.changeMonth('next'));
  await settle();
  expect(asked()).toEqual([MARCH]);
});

it('says why there is nothing, and tries again', async () => {
  // The same notice is not shown twice within seconds.
  vi.setSystemTime(new Date(2026, 2, 13, 10));
  serveDays({ [MARCH]: new Refused(503, { message: 'Back in ten minutes' }) });
  const view = await mount(useTimesheet);
  expect(view.current).toMatchObject({ loading: false, error: 'Back in ten minutes' });
  expect(toast.error).toHaveBeenCalledWith('Failed to load timesheet data');
  serveDays({ [MARCH]: () => sleep(100).then(() => month('March', '60 H')) });
  // The promise of refetch is dropped with void, so act returns while the answer still sleeps for
  // its 100 ms and the loading state can be seen.
  await act(async () => void view.current.refetch());
  expect(view.current).toMatchObject({ loading: true, error: null });
  await settle(100);
  expect(worked(view)).toBe('60 H');
});

it('waits half a minute for an answer', async () => {
  // This fetch never answers and rejects only when its signal aborts, so nothing but the time
  // limit can end the loading: not yet at 29,999 ms, but one millisecond later.
  vi.stubGlobal('fetch', (_: string, { signal }: RequestInit) => {
    return new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)));
  });
  const view = await mount(useSummaries);
  await settle(29_999);
  expect(view.current.loading).toBe(true);
  await settle(1);
  expect(view.current.error).toContain('timeout');
});

it('sends nothing while offline, and asks when the network is back', async () => {
  networkManager.state.setState(false);
  const view = await mount(useTimesheet);
  expect(view.current.error).toBe('No internet connection. Please check your network and try again.');
  // A refused request shows a notice as well, but being offline is told only in the view.
  expect(toast.error).not.toHaveBeenCalled();
  expect(asked()).toEqual([]);
  networkManager.state.setState(true);
  fire('pusher:resumed', { reason: 'reconnect' });
  await settle(GATHERED_MS);
  expect(worked(view)).toBe('60 H');
});

// Three ways to fail: the answer denies success and says why, it claims success without data, or
// the request is refused. Only the last adds the status to the general text.
it.each([
  [{ success: false, data: [], message: 'Not yours' }, 'Not yours'],
  [{ success: true }, 'Failed to fetch summaries'],
  [new Refused(500, {}), 'Failed to fetch summaries (500)'],
])('the answer %j gives no summaries and the error %j', async (answer, error) => {
  serveDays({ [SUMMARIES]: answer });
  const view = await mount(useSummaries);
  expect(view.current).toMatchObject({ loading: false, value: undefined, error });
  expect(toast.error).not.toHaveBeenCalled();
});
