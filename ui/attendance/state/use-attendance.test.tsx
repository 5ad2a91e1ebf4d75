import { act, cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { DesktopBridge } from '../../../bridge';
import { fire } from '../../core/events';
import { networkManager } from '../../core/network';
import { AuthContext } from '../../core/session/context';
import { type Answers, profile, Refused, type SentRequest, serve } from '../../core/session/fixtures';
import type { AuthContextValue } from '../../core/session/types';
import { toast } from '../../core/toast';
import { setLogoutAfterCheckout, takeLogoutAfterCheckout } from './actions';
import { onAttendanceChange } from './summary';
import { useAttendance } from './use-attendance';

const TOKEN = '7|abc';
const profileData = profile(1, { shifts: [{ time_zone: 'Europe/Oslo', pivot: { shift_id: 12 } }] });

const engine: string[] = [];
const step = (name: string) => async () => {
  engine.push(name);
  return { success: true };
};

/** The employee's day at the server. */
let day: { is_checkedout: boolean; is_break: boolean };
let sent: SentRequest[];
const OUT = { is_checkedout: true, is_break: false };
const WORKING = { is_checkedout: false, is_break: false };
const ON_BREAK = { is_checkedout: false, is_break: true };

function serveDay(answers: Answers = {}): void {
  const become = (next: typeof day) => () => {
    day = next;
    return { success: true };
  };
  sent = serve({
    '/current-summary': () => ({ success: true, data: { ...day, active_time: '2h 5m' } }),
    '/check-in': become(WORKING),
    '/break/start': become(ON_BREAK),
    '/break/end': become(WORKING),
    '/check-out': become(OUT),
    '/profile': { success: true, data: profileData },
    '/attendance-overview': { success: true, data: { present_percentage: 90 } },
    '/get-today-summary': { success: true, data: { summary_text: '<p>So far</p>' } },
    ...answers,
  });
}

/** Answers that come when the test gives them, in the order that it wants. */
function held() {
  const questions: ((answer: unknown) => void)[] = [];
  const answer = () => new Promise((resolve) => questions.push(resolve));
  const give = async (question: number, data: unknown) => {
    questions[question]?.({ success: true, data });
    await settle();
  };
  return { answer, give };
}

const asked = (path: string) => sent.filter((request) => request.path === path).length;
const kept = () => JSON.parse(sessionStorage.getItem('attendance_status') ?? 'null')?.current_status;

const signedIn = { token: TOKEN, profileData, workspaces: [], currentWorkspace: null };

function show(session: object = signedIn) {
  const wrapper = ({ children }: { children: ReactNode }) => (
    <AuthContext value={session as unknown as AuthContextValue}>{children}</AuthContext>
  );
  return renderHook(useAttendance, { wrapper }).result;
}

async function mount(session?: object) {
  const view = show(session);
  await settle();
  return view;
}

/** Lets everything finish that does not wait for the clock. */
const settle = (ms = 0) => act(() => vi.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 2, 10) });
  vi.spyOn(toast, 'error').mockImplementation(() => {});
  window.rivive = {
    tracking: {
      checkIn: step('checkIn'),
      syncBreakStarted: step('syncBreakStarted'),
      syncBackFromBreak: step('syncBackFromBreak'),
      syncCheckedOut: step('syncCheckedOut'),
      setSettings: step('setSettings'),
      onStateChange() {},
    },
  } as unknown as DesktopBridge;
  localStorage.setItem('authToken', TOKEN);
  day = OUT;
  serveDay();
});

afterEach(async () => {
  cleanup();
  fire('workspace:changed');
  await vi.advanceTimersByTimeAsync(0);
  vi.restoreAllMocks();
  vi.useRealTimers();
  sessionStorage.clear();
  engine.length = 0;
});

it('asks once for all views that come together, and lets the engine join an employee at work', async () => {
  day = ON_BREAK;
  const views = [show(), show(), show()];
  await settle();
  for (const view of views) expect(view.current.currentSummary?.current_status).toBe('On Break');
  expect(asked('/current-summary')).toBe(1);
  expect(engine).toEqual(['checkIn', 'syncBreakStarted', 'setSettings']);
  expect(kept()).toBe('On Break');
});

it('waits for the choice of a workspace', async () => {
  await mount({ ...signedIn, workspaces: [{}] });
  expect(sent).toEqual([]);
});

it('asks as soon as there is a network', async () => {
  day = WORKING;
  const online = vi.spyOn(networkManager, 'isOnline', 'get').mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  const view = await mount();
  expect(view.current.error).toContain('No internet connection');
  online.mockRestore();
  window.dispatchEvent(new Event('online'));
  await settle();
  expect(view.current).toMatchObject({ currentSummary: WORKING, error: null });
  expect(engine).toEqual(['checkIn', 'setSettings']);
});

it('asks again by itself when the first summary could not be loaded, and complains once', async () => {
  day = WORKING;
  serveDay({ '/current-summary': new Refused(502) });
  const view = await mount();
  await settle(30_000);
  expect([asked('/current-summary'), vi.mocked(toast.error).mock.calls.length]).toEqual([2, 1]);
  serveDay();
  await settle(90_000);
  expect(view.current).toMatchObject({ currentSummary: WORKING, error: null });
  expect(engine).toEqual(['checkIn', 'setSettings']);
  expect(asked('/current-summary')).toBe(1);
});

it('goes through a day in step with the server and the engine', async () => {
  const view = await mount();
  const changed = vi.fn();
  const stop = onAttendanceChange(changed);
  const status = () => view.current.currentSummary?.current_status;
  expect([status(), kept(), engine]).toEqual(['Not Checked In', 'Not Checked In', []]);

  await act(view.current.checkIn);
  expect([status(), kept()]).toEqual(['Working', 'Working']);
  expect(view.current.attendanceOverview).toEqual({ present_percentage: 90 });
  expect(engine.splice(0)).toEqual(['syncCheckedOut', 'checkIn', 'setSettings']);

  await act(view.current.startBreak);
  expect([status(), engine.splice(0)]).toEqual(['On Break', ['syncBreakStarted']]);
  await act(view.current.endBreak);
  expect([status(), engine.splice(0)]).toEqual(['Working', ['syncBackFromBreak']]);

  await act(view.current.checkOut);
  expect(view.current).toMatchObject({ showCheckoutPopup: true, todaySummary: '<p>So far</p>' });
  const submitted = act(() => view.current.submitSummary('<p>Done</p>'));
  await settle(500);
  await submitted;
  expect(view.current).toMatchObject({ showCheckoutPopup: false, summaryLoading: false });
  expect([status(), kept(), engine]).toEqual(['Not Checked In', 'Not Checked In', ['syncCheckedOut']]);
  expect(changed).toHaveBeenCalledTimes(4);
  stop();
});

it.each([
  ['/write-summary', { success: false, message: 'Write at least a sentence' }, 'Write at least a sentence'],
  ['/check-out', { success: false }, 'Check-out failed'],
  ['/check-out', new Refused(422, { message: 'Your break still runs' }), 'Your break still runs'],
])('stays checked in when %s answers %j', async (path, answer, message) => {
  day = WORKING;
  const view = await mount();
  engine.length = 0;
  serveDay({ [path]: answer });
  await act(view.current.checkOut);
  await act(() => expect(view.current.submitSummary('<p>.</p>')).rejects.toThrow(message));
  expect(view.current).toMatchObject({ showCheckoutPopup: true, summaryLoading: false });
  expect([kept(), engine]).toEqual(['Working', []]);
});

it('sends no summary without a shift', async () => {
  const view = await mount({ ...signedIn, profileData: profile(1, { shifts: [] }) });
  await act(() =>
    expect(view.current.submitSummary('<p>.</p>')).rejects.toThrow('Shift ID not found in profile'),
  );
  expect(asked('/write-summary')).toBe(0);
});

it('goes by the day when the answer to an action was lost', async () => {
  day = WORKING;
  const view = await mount();
  engine.length = 0;
  serveDay({
    '/break/start': () => {
      day = ON_BREAK;
      throw new TypeError('Failed to fetch');
    },
  });
  await act(view.current.startBreak);
  expect(view.current).toMatchObject({ currentSummary: ON_BREAK, error: null });
  expect(engine).toEqual(['syncBreakStarted']);
});

it('lets an employee go who has checked out, also when the day cannot be loaded any more', async () => {
  day = WORKING;
  const view = await mount();
  serveDay({ '/current-summary': new Refused(502) });
  const submitted = act(() => view.current.submitSummary('<p>Done</p>'));
  await settle(500);
  await submitted;
  expect(view.current.currentSummary?.current_status).toBe('Not Checked In');
  expect(kept()).toBe('Not Checked In');
});

it('believes the later question, not the later answer', async () => {
  const view = await mount();
  const { answer, give } = held();
  serveDay({ '/current-summary': answer });
  act(() => {
    void view.current.fetchCurrentSummary(true);
    void view.current.fetchCurrentSummary(true);
  });
  await settle();
  await give(1, OUT);
  await give(0, WORKING);
  expect(view.current.currentSummary?.current_status).toBe('Not Checked In');
  expect(kept()).toBe('Not Checked In');
});

it('keeps nothing that was asked for in the former workspace', async () => {
  day = WORKING;
  const view = await mount();
  const { answer, give } = held();
  serveDay({ '/current-summary': answer });
  await act(async () => void view.current.fetchCurrentSummary(true));
  fire('workspace:changed');
  await settle();
  await give(0, WORKING);
  expect(view.current.currentSummary).toBeNull();
  await give(1, OUT);
  expect(view.current).toMatchObject({ currentSummary: OUT, loading: false, error: null });
});

it.each([
  [new Refused(500), 'Check-in failed (500)'],
  [{ success: false, message: 'Your shift has not begun' }, 'Your shift has not begun'],
])('tells why a check-in failed: %j', async (answer, text) => {
  const view = await mount();
  serveDay({ '/check-in': answer, '/current-summary': new Refused(500) });
  await act(() => expect(view.current.checkIn()).rejects.toThrow(text));
  // Whoever called it says it.
  expect(toast.error).not.toHaveBeenCalled();
  expect(view.current).toMatchObject({ actionLoading: false, error: text });
  expect(engine).toEqual([]);
});

it('opens the popup without a text that takes too long, and leaves it to the employee then', async () => {
  const view = await mount();
  const { answer, give } = held();
  serveDay({ '/get-today-summary': answer });
  const opening = act(view.current.checkOut);
  await settle(15_000);
  await opening;
  expect(view.current).toMatchObject({ showCheckoutPopup: true, todaySummary: null });
  await give(0, { summary_text: '<p>Late</p>' });
  expect(view.current.todaySummary).toBeNull();
});

it.each([
  [30, 2, null],
  [90, 1, 'stays'],
])('takes a mark of an automatic check-out %i s ago into account', async (age, requests, mark) => {
  day = WORKING;
  await mount();
  engine.length = 0;
  sessionStorage.setItem('rodove_dedu_ruradize_de', String(Date.now() - age * 1000));
  await mount();
  expect(asked('/current-summary')).toBe(requests);
  expect(sessionStorage.getItem('rodove_dedu_ruradize_de') && 'stays').toBe(mark);
  expect(engine).toEqual([]);
});

it('lets go of a check-out that was asked for in the former workspace', async () => {
  const view = await mount();
  const { answer, give } = held();
  serveDay({ '/get-today-summary': answer });
  setLogoutAfterCheckout(true);
  await act(async () => void view.current.checkOut());
  fire('workspace:changed');
  await give(0, { summary_text: '<p>Elsewhere</p>' });
  expect(view.current).toMatchObject({ showCheckoutPopup: false, todaySummary: null, summaryLoading: false });
  expect(takeLogoutAfterCheckout()).toBe(false);
});

it('hands out the wish to sign out after the check-out once', () => {
  setLogoutAfterCheckout(true);
  expect([takeLogoutAfterCheckout(), takeLogoutAfterCheckout()]).toEqual([true, false]);
});
