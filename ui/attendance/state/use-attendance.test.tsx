/*
 * Takes the attendance hook and its actions through an employee's day, with a pretend server and a
 * pretend tracking engine. The variable `day` is the truth at the server: requests and engine
 * calls change it, and `/current-summary` reports it. The tests then compare what the view shows,
 * the copy in the session storage and what the engine was told. The clock is faked, so nothing
 * that waits for a timer goes on until `settle` moves it. Most of the cases are about answers that
 * fail, come late or belong to a former workspace.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { DesktopBridge, TrackingState } from '../../../bridge';
import { fire } from '../../core/events';
import { AuthContext } from '../../core/session/context';
import { type Answers, profile, Refused, type SentRequest, serve } from '../../core/session/fixtures';
import { isKept } from '../../core/session/kept';
import type { AuthContextValue } from '../../core/session/types';
import { toast } from '../../core/toast';
import { useSummaries } from '../summaries/use-summaries';
import {
  checkIn,
  checkOut,
  endBreak,
  setLogoutAfterCheckout,
  startBreak,
  submitSummary,
  takeLogoutAfterCheckout,
} from './actions';
import { refreshDay } from './day';
import { openSummaryDraft } from './summary-draft';
import { useAttendance } from './use-attendance';

const TOKEN = '7|abc';
/**
 * The shift's id is taken from `pivot`: this 12 is what the engine is handed as `shiftId` when the
 * employee leaves.
 */
const profileData = profile(1, { shifts: [{ time_zone: 'Europe/Oslo', pivot: { shift_id: 12 } }] });

/** What the tracking engine was told, each state once. */
const engine: string[] = [];
/**
 * Leaves out a state that repeats the last one, so the tests can compare the whole list however
 * often the page tells the engine.
 */
const setAttendance = async (_: string, state: TrackingState) => {
  if (engine.at(-1) !== state) engine.push(state);
  return { success: true, state };
};

const listeners: ((change: { state: TrackingState }) => void)[] = [];

/** The engine tells the server of a break by itself, and then the page. */
const turn = (next: () => typeof day, state: TrackingState) => async () => {
  // The day changes before the listeners hear of it, so a view that loads in response already
  // finds the new state.
  day = next();
  engine.push(state);
  for (const tell of listeners) tell({ state });
  return { success: true, state };
};
/**
 * `turn` is given functions because `ON_BREAK` and `WORKING` are declared further down: reading
 * them while this object is built would throw.
 */
const tracking = {
  setAttendance,
  setSettings() {},
  onStateChange: (listener: (typeof listeners)[0]) => listeners.push(listener),
  onMiscounted() {},
  leave: vi.fn(async (_summary: object) => ({ success: true })),
  getStatus: vi.fn(async () => ({ success: true, hasLeft: false })),
  brb: turn(() => ON_BREAK, 'BRB'),
  back: turn(() => WORKING, 'CHECKED_IN'),
};

/** The employee's day at the server. */
let day: { is_checkedout: boolean; is_break: boolean };
let sent: SentRequest[];
const OUT = { is_checkedout: true, is_break: false };
const WORKING = { is_checkedout: false, is_break: false };
const ON_BREAK = { is_checkedout: false, is_break: true };

function serveDay(answers: Answers = {}): void {
  // The outer call only picks the next state. The day changes when the request arrives, so an
  // action that is never sent leaves it as it was.
  const become = (next: typeof day) => () => {
    day = next;
    return { success: true };
  };
  // The given answers are spread last and replace the usual ones path by path. `sent` begins anew,
  // so `countOf` counts from the latest `serveDay`.
  sent = serve({
    '/current-summary': () => ({ success: true, data: { ...day, active_time: '2h 5m' } }),
    '/check-in': become(WORKING),
    '/break/start': become(ON_BREAK),
    '/break/end': become(WORKING),
    '/check-out': become(OUT),
    '/profile': { success: true, data: profileData },
    '/get-today-summary': { success: true, data: { summary_text: '<p>So far</p>' } },
    ...answers,
  });
}

/** Answers that come when the test gives them, in the order that it wants. */
function held() {
  const requests: ((answer: unknown) => void)[] = [];
  const answer = () => new Promise((resolve) => requests.push(resolve));
  // Requests are numbered from 0 in the order of their arrival. A number that has not arrived yet
  // is passed over silently, so settle before giving an answer.
  const give = async (request: number, data: unknown) => {
    requests[request]?.({ success: true, data });
    await settle();
  };
  return { answer, give };
}

const countOf = (path: string) => sent.filter((request) => request.path === path).length;
/**
 * Reads the copy that the desktop process goes by, which can differ from what the view shows. It
 * is undefined when nothing is kept.
 */
const kept = () => JSON.parse(sessionStorage.getItem('attendance_status') ?? 'null')?.current_status;

/**
 * With no workspaces there is no choice to wait for, so a view loads the day at once.
 */
const signedIn = { token: TOKEN, workspaces: [], currentWorkspace: null };

/**
 * Doesn't wait for the load, so that several views can be opened while the first request is still
 * under way.
 */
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

/** Submits a summary, and gives the reason if it is refused. */
async function submit(profile = profileData): Promise<string | undefined> {
  // The rejection is turned into its message right away. Otherwise it could count as unhandled
  // while the clock is being moved below.
  const submission = submitSummary(profile, '<p>Done</p>').then(
    () => undefined,
    (error: Error) => error.message,
  );
  // Time has to move before the submission is awaited: one that waits for a timer would never end
  // under a clock that stands still.
  await settle(500);
  return submission;
}

beforeEach(() => {
  // Months count from 0, so this is 2 March 2026 at ten, local time. The draft further down is
  // opened for that same day.
  vi.useFakeTimers({ now: new Date(2026, 2, 2, 10) });
  vi.spyOn(toast, 'error').mockImplementation(() => {});
  window.rivive = { tracking } as unknown as DesktopBridge;
  localStorage.setItem('authToken', TOKEN);
  day = OUT;
  serveDay();
});

// The views go first, since one that is still open would load again on the workspace change. What
// is left over then runs while the clock is still faked.
afterEach(async () => {
  cleanup();
  fire('workspace:changed');
  await vi.advanceTimersByTimeAsync(0);
  vi.restoreAllMocks();
  vi.useRealTimers();
  sessionStorage.clear();
  // Emptied in place, because `setAttendance` and `turn` hold on to this very array.
  engine.length = 0;
});

// The server sends only the two flags, so "On Break" is derived from them, and the engine's "BRB"
// follows from that status.
it('loads the day once for all views that come together, and the engine joins an employee at work', async () => {
  day = ON_BREAK;
  const views = [show(), show(), show()];
  await settle();
  for (const view of views) expect(view.current.currentSummary?.current_status).toBe('On Break');
  expect(countOf('/current-summary')).toBe(1);
  expect([engine, kept()]).toEqual([['BRB'], 'On Break']);
});

// There is a token, but the employee has a workspace and none is chosen. Not a single request may
// go out.
it('waits for the choice of a workspace', async () => {
  await mount({ ...signedIn, workspaces: [{}] });
  expect(sent).toEqual([]);
});

// Within 30 seconds there are two tries, the first load and one repeat, but only one message: the
// repeats stay quiet.
it('tries again by itself when the first summary could not be loaded, and complains once', async () => {
  day = WORKING;
  serveDay({ '/current-summary': new Refused(502) });
  const view = await mount();
  await settle(30_000);
  expect([countOf('/current-summary'), vi.mocked(toast.error).mock.calls.length]).toEqual([2, 1]);
  serveDay();
  await settle(90_000);
  expect(view.current.currentSummary).toMatchObject(WORKING);
  // The count began anew with `serveDay`. One request in 90 seconds means that the next try
  // succeeded and none followed it.
  expect(countOf('/current-summary')).toBe(1);
});

it('goes through a day in step with the server and the engine', async () => {
  const view = await mount();
  // The status in the view, in the kept copy and at the engine: after each step the three must
  // agree.
  const status = () => [view.current.currentSummary?.current_status, kept(), engine.at(-1)];
  expect(status()).toEqual(['Not Checked In', 'Not Checked In', 'CHECKED_OUT']);
  await act(checkIn);
  expect(status()).toEqual(['Working', 'Working', 'CHECKED_IN']);
  await act(startBreak);
  await settle(1000);
  expect(status()).toEqual(['On Break', 'On Break', 'BRB']);
  await act(endBreak);
  await settle(1000);
  expect(status()).toEqual(['Working', 'Working', 'CHECKED_IN']);

  // This only opens the popup, with the text written so far. The employee stays checked in until
  // the summary is submitted.
  await act(checkOut);
  expect(view.current).toMatchObject({ showCheckoutPopup: true, todaySummary: '<p>So far</p>' });
  expect(await submit()).toBeUndefined();
  expect(view.current).toMatchObject({ showCheckoutPopup: false, summaryLoading: false });
  expect(status()).toEqual(['Not Checked In', 'Not Checked In', 'CHECKED_OUT']);
});

it('takes and ends a break without a connection', async () => {
  day = WORKING;
  const view = await mount();
  // The engine still takes the break, but the day can't be loaded afterwards. The view must then
  // show the status that the action leads to.
  serveDay({ '/current-summary': () => Promise.reject(new TypeError('Failed to fetch')) });
  for (const [change, status] of [
    [startBreak, 'On Break'],
    [endBreak, 'Working'],
  ] as const) {
    await act(change);
    await settle(1000);
    expect(view.current.currentSummary?.current_status).toBe(status);
  }
  expect(toast.error).not.toHaveBeenCalled();
});

// The engine refuses the break in both cases, and the day at the server decides. Still working
// means that the refusal is passed on with its reason; already on a break means that the employee
// has what was asked for, and the action succeeds.
it.each([
  ['tells why a break was refused', WORKING, 'Not now.'],
  ['takes a break for one that another device began first', ON_BREAK, undefined],
])('%s', async (_, atServer, reason) => {
  day = WORKING;
  const view = await mount();
  vi.spyOn(tracking, 'brb').mockImplementation(async () => {
    day = atServer;
    return { success: false, error: 'Not now.' } as never;
  });
  const failure = act(() =>
    startBreak().then(
      () => undefined,
      (error: Error) => error.message,
    ),
  );
  expect(await failure).toBe(reason);
  expect(view.current).toMatchObject({ currentSummary: atServer, actionLoading: false });
});

// A refusal can come at either step, from the summary or from the check-out itself. Without a
// message in the answer, the reason falls back to the HTTP status, as in "Check-out failed (200)".
it.each([
  ['/write-summary', { success: false, message: 'Write at least a sentence' }, 'Write at least a sentence'],
  ['/check-out', { success: false }, 'Check-out failed (200)'],
  ['/check-out', new Refused(422, { message: 'Your break still runs' }), 'Your break still runs'],
])('stays checked in when %s answers %j', async (path, answer, reason) => {
  day = WORKING;
  const view = await mount();
  serveDay({ [path]: answer });
  await act(checkOut);
  expect(await submit()).toBe(reason);
  expect(view.current).toMatchObject({ showCheckoutPopup: true, summaryLoading: false });
  // The engine's list still has its single entry from the start, so it was never told of a
  // check-out that the server refused.
  expect([kept(), engine]).toEqual(['Working', ['CHECKED_IN']]);
});

// Unlike a refusal such as the 422 above, a lost connection or a 503 says nothing against the
// check-out. The engine gets the shift and the text through `leave`, and the page goes on as if
// checked out.
it.each([
  ['cannot be reached', { '/write-summary': () => Promise.reject(new TypeError('Failed to fetch')) }],
  ['is out of order', { '/check-out': new Refused(503) }],
])(
  'lets the employee leave when the server %s, and stay signed in until it has heard of it',
  async (_, answers) => {
    day = WORKING;
    const view = await mount();
    serveDay(answers);
    setLogoutAfterCheckout(true);
    expect(await submit()).toBeUndefined();
    expect(tracking.leave.mock.lastCall).toEqual([{ shiftId: 12, html: '<p>Done</p>' }]);
    expect([view.current.currentSummary?.current_status, kept()]).toEqual([
      'Not Checked In',
      'Not Checked In',
    ]);
    // The wish was set before the submission, yet it is not handed out: the employee stays signed
    // in while the server doesn't know of the check-out.
    expect(takeLogoutAfterCheckout()).toBe(false);
  },
);

it('keeps the summary of an employee who left without a connection until the company has it, and lists it then', async () => {
  day = WORKING;
  await mount();
  const answers = { '/write-summary': () => Promise.reject(new TypeError('Failed to fetch')) };
  const summary_text = '<p>Done</p>';
  let data: object[] = [];
  // `/get-summaries` is a function that reads `data` at each request, so assigning to it later
  // changes the answer without another `serveDay`.
  serveDay({
    ...answers,
    '/get-today-summary': { success: true, data: { summary_text } },
    '/get-summaries': () => ({ success: true, data }),
  });
  const { result: list } = renderHook(useSummaries);
  const { keep, letGo } = openSummaryDraft('2026-03-02');
  // The draft must equal the submitted text, since a draft is forgotten only for the very text
  // that it holds.
  keep({ html: summary_text });
  letGo();
  // Holds for one question only; after it `getStatus` says `hasLeft: false` again. Until then the
  // draft stays kept and the list stays empty.
  tracking.getStatus.mockResolvedValueOnce({ success: true, hasLeft: true });
  expect(await submit()).toBeUndefined();
  expect([isKept('summary'), list.current.value]).toEqual([true, []]);
  data = [{ summary_text }];
  await settle(15_000);
  expect([isKept('summary'), list.current.value]).toEqual([false, data]);
});

// The employee is checked out before and after, so the status, the check-in and the breaks give no
// sign of a change. The list must load again all the same, because the text is new.
it('lists the new summary of a day that has ended on another device', async () => {
  await mount();
  const listed = (summary_text: string) => ({
    '/get-summaries': { success: true, data: [{ summary_text }] },
  });
  serveDay(listed('<p>From the other device</p>'));
  const { result } = renderHook(useSummaries);
  await settle();
  expect(result.current.value).toMatchObject([{ summary_text: '<p>From the other device</p>' }]);
  serveDay(listed('<p>Done</p>'));
  expect(await submit()).toBeUndefined();
  expect(result.current.value).toMatchObject([{ summary_text: '<p>Done</p>' }]);
});

// The shift is looked up before anything is sent, so a profile without one leaves no half-finished
// submission at the server.
it('sends no summary without a shift', async () => {
  await mount();
  expect(await submit(profile(1, { shifts: [] }))).toBe('Shift ID not found in profile');
  expect(countOf('/write-summary')).toBe(0);
});

it('goes by the day when the answer to an action was lost', async () => {
  // Without the desktop bridge the break goes to the server as a request of the page, which is the
  // one that gets lost here.
  delete window.rivive;
  day = WORKING;
  const view = await mount();
  serveDay({
    '/break/start': () => {
      // The server has begun the break and only its answer fails. The action then looks at the
      // day, finds the break and doesn't reject.
      day = ON_BREAK;
      throw new TypeError('Failed to fetch');
    },
  });
  await act(startBreak);
  expect(view.current).toMatchObject({ currentSummary: ON_BREAK, actionLoading: false });
});

// The check-out is accepted and only the load after it fails. The kept copy must still say "Not
// Checked In", since the desktop process reads it before it lets the window close.
it('lets an employee go who has checked out, also when the day cannot be loaded any more', async () => {
  day = WORKING;
  const view = await mount();
  serveDay({ '/current-summary': new Refused(502) });
  expect(await submit()).toBeUndefined();
  expect([view.current.currentSummary?.current_status, kept()]).toEqual(['Not Checked In', 'Not Checked In']);
});

it('believes the answer to the later request, not the later answer', async () => {
  const view = await mount();
  const { answer, give } = held();
  serveDay({ '/current-summary': answer });
  void refreshDay();
  void refreshDay();
  await settle();
  // Request 1 is the later question and is answered first. When request 0 then says that the
  // employee is working, it is out of date and must change neither the view nor the kept copy.
  await give(1, OUT);
  await give(0, WORKING);
  expect([view.current.currentSummary?.current_status, kept()]).toEqual(['Not Checked In', 'Not Checked In']);
});

it('keeps nothing that was requested in the former workspace', async () => {
  day = WORKING;
  const view = await mount();
  const { answer, give } = held();
  serveDay({ '/current-summary': answer });
  // The handler is attached at once, because this load rejects while the test is busy with other
  // steps.
  const late = refreshDay().catch((error: Error) => error.name);
  // The view is still open, so the change makes it ask again: request 0 belongs to the former
  // workspace, request 1 to the new one.
  await act(async () => fire('workspace:changed'));
  await give(0, WORKING);
  expect(await late).toBe('StaleAnswer');
  // The late answer said "working" and was dropped: nothing shows, and the day still counts as not
  // loaded until request 1 is answered.
  expect([view.current.currentSummary, view.current.loaded]).toEqual([undefined, false]);
  await give(1, OUT);
  expect(view.current).toMatchObject({ currentSummary: OUT, loaded: true });
});

it.each([
  [new Refused(500), 'Check-in failed (500)'],
  [{ success: false, message: 'Your shift has not begun' }, 'Your shift has not begun'],
])('tells why a check-in failed: %j', async (answer, reason) => {
  const view = await mount();
  // The day can't be loaded either, and that must neither hide the reason of the refused check-in
  // nor add a message of its own.
  serveDay({ '/check-in': answer, '/current-summary': new Refused(500) });
  await act(() => expect(checkIn()).rejects.toThrow(reason));
  // Anyone who offers it says it.
  expect(toast.error).not.toHaveBeenCalled();
  expect(view.current.actionLoading).toBe(false);
  // This entry is from the opening of the view; a failed check-in tells the engine nothing.
  expect(engine).toEqual(['CHECKED_OUT']);
});

it('opens the popup without a text that takes too long, and says so', async () => {
  const view = await mount();
  const { answer, give } = held();
  serveDay({ '/get-today-summary': answer });
  // Not awaited yet: the text is held back, so the opening ends only once the clock has moved.
  const opening = act(checkOut);
  await settle(15_000);
  await opening;
  expect(view.current).toMatchObject({ showCheckoutPopup: true, isSummaryUnknown: true });
  // The popup is open by now. A text that arrives this late is dropped, so it can't replace what
  // the employee may be writing.
  await give(0, { summary_text: '<p>Late</p>' });
  expect(view.current.todaySummary).toBeUndefined();
});

it('lets go of a check-out that was begun in the former workspace', async () => {
  const view = await mount();
  const { answer, give } = held();
  serveDay({ '/get-today-summary': answer });
  setLogoutAfterCheckout(true);
  // `void` lets `act` end although the check-out still waits for its text; awaiting it here would
  // never finish.
  await act(async () => void checkOut());
  fire('workspace:changed');
  await give(0, { summary_text: '<p>Elsewhere</p>' });
  expect(view.current).toMatchObject({ showCheckoutPopup: false, summaryLoading: false });
  expect(view.current.todaySummary).toBeUndefined();
  // The wish to sign out goes with the former workspace too, or a later check-out in the new one
  // would carry it out.
  expect(takeLogoutAfterCheckout()).toBe(false);
});

it('hands out the wish to sign out after the check-out once', () => {
  setLogoutAfterCheckout(true);
  // The calls run from left to right: the first takes the wish and clears it, so the second finds
  // none.
  expect([takeLogoutAfterCheckout(), takeLogoutAfterCheckout()]).toEqual([true, false]);
});
