/*
 * Tests how unsent descriptions and titles survive a missing network, refusals, closing windows, a
 * change of session and colleagues who write at the same time. A save usually goes in two steps: a
 * look at what the server has, then the PUT. That is why many tests queue two answers, the first
 * for the look. Texts wait in localStorage under a key that ends in the task's id, which lets a
 * test play another window by writing there. The clock is faked, so nothing moves on until a test
 * advances it.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { networkManager } from '../../core/network';
import { INES, Refused, type SentRequest, serve } from '../../core/session/fixtures';
import { sessionStore } from '../../core/session/session';
import { local } from '../../core/storage/local';
import { toast } from '../../core/toast';
import { leaveWorkspace } from '../../core/window/leaving';
import { taskTaken } from '../data/board/state';
import { applyChange, tasksStore } from '../data/board/store';
import type { Task } from '../data/records';
import { useWriting } from '../description/use-writing';
import { taskDescriptions, taskTitles } from './unsaved-texts';

/**
 * `keep` holds a text that is still being written, `write` hands it over for saving, `saveKept`
 * sends what is held for one task, `sendKept` goes through what is held as at a start, and
 * `forget` gives a text up.
 */
const { write, keep, saveKept, sendKept, forget, unsavedNow } = taskDescriptions;

let requests: SentRequest[];
const answer = vi.fn<() => unknown>();
const sent = () =>
  requests.flatMap(({ method, path, body }) =>
    method === 'PUT' ? `${path.at(-1)} ${(body as Partial<Task>).description}` : [],
  );
const settled = () => vi.advanceTimersByTimeAsync(0);
const descriptionOf = (id: number) => tasksStore.getState().tasks.get(id)?.description;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  answer.mockReturnValue({ status: true });
  requests = serve({ '/tasks/1': answer, '/tasks/2': answer, '/tasks/3': answer });
  // Task 3 is left out on purpose: what is kept for it has to be compared with an answer of the
  // server.
  for (const id of [1, 2]) applyChange(taskTaken({ id, description: 'Old' }));
});
afterEach(() => {
  // A test may end with the network off, which would hold back the texts of the next one.
  networkManager.state.setState(true);
  fire('workspace:changed');
  localStorage.clear();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('without a network a text waits, and goes to its own task once', async () => {
  networkManager.state.setState(false);
  write(1, 'One', 'Old');
  // Still being written, so the return of the network sends task 1 alone.
  keep(2, 'Tw', 'Old');
  await settled();
  expect(sent()).toEqual([]);
  networkManager.state.setState(true);
  await settled();
  expect(sent()).toEqual(['1 One']);
  expect([descriptionOf(1), descriptionOf(2)]).toEqual(['One', 'Old']);
  networkManager.state.setState(false);
  networkManager.state.setState(true);
  await settled();
  expect(sent()).toHaveLength(1);
});

test('another workspace opens once a text is saved, and what is late all the same waits for its own', async () => {
  // Each answer takes a second, so the look and the PUT together take two. After 1900 ms the PUT
  // is out but unanswered and `leave` has to wait; at 2100 ms it has been called.
  answer.mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 1000, { status: true })));
  const leave = vi.fn();
  write(1, 'One', 'Old');
  void leaveWorkspace(leave);
  await vi.advanceTimersByTimeAsync(1900);
  expect([sent(), leave.mock.calls.length]).toEqual([['1 One'], 0]);
  await vi.advanceTimersByTimeAsync(200);
  expect(leave).toHaveBeenCalledOnce();

  write(2, 'Two', 'Old');
  await vi.advanceTimersByTimeAsync(500);
  // Only 500 ms have passed, so the look for task 2 is still unanswered. Its PUT must not follow
  // in the other workspace, and the text stays unsent.
  fire('workspace:changed');
  await vi.advanceTimersByTimeAsync(5000);
  expect([sent(), unsavedNow(2)]).toEqual([['1 One'], 'Two']);
});

test('a refused text is kept until the employee sends it again', async () => {
  const told = vi.spyOn(toast, 'error').mockImplementation(() => {});
  // The look succeeds and the PUT is refused. Later requests get the default answer again.
  answer.mockReturnValueOnce({ status: true }).mockReturnValueOnce(new Refused(500, { message: 'Not now' }));
  write(1, 'One', 'Old');
  await settled();
  expect(told.mock.calls).toEqual([["Couldn't save", 'Not now']]);
  expect(descriptionOf(1)).toBe('Old');
  saveKept(1);
  await settled();
  expect(sent()).toEqual(['1 One', '1 One']);
  expect(descriptionOf(1)).toBe('One');
});

test('a refused text is sent once more by itself, later, and then waits', async () => {
  vi.spyOn(toast, 'error').mockImplementation(() => {});
  // Refuses each PUT but answers the looks, so a text gets as far as being sent every time.
  answer.mockImplementation(() =>
    requests.at(-1)?.method === 'PUT' ? new Refused(500, { message: 'Not now' }) : { status: true },
  );
  write(1, 'One', 'Old');
  await settled();
  // Three starts add a single PUT to the first one. After that the text waits, and only `saveKept`
  // sends it a third time.
  for (let start = 0; start < 3; start++) {
    sendKept();
    await settled();
  }
  expect([sent(), unsavedNow(1)]).toEqual([['1 One', '1 One'], 'One']);
  saveKept(1);
  await settled();
  expect(sent()).toHaveLength(3);
});

test('a text is saved also where the device has no room for it', async () => {
  keep(1, 'On', 'Old');
  // From here on storing fails, as on a full device, while the 'On' from before may still lie
  // there.
  const full = vi.spyOn(local, 'set').mockReturnValue(false);
  keep(1, 'One', 'Old');
  write(1, 'One', 'Old');
  await settled();
  full.mockRestore();
  // Must not find the stored 'On' and send it over the 'One' that has arrived.
  sendKept();
  await settled();
  expect([sent(), unsavedNow(1)]).toEqual([['1 One'], undefined]);
});

test('what a window had not saved when it closed is saved when the task is opened again', async () => {
  keep(1, 'On', 'Old');
  keep(1, 'One', 'Old');
  // Nothing has changed against its `before`, so `saveKept(2)` sends no request.
  keep(2, 'Old', 'Old');
  saveKept(1);
  saveKept(2);
  await settled();
  expect(sent()).toEqual(['1 One']);
});

/** Has the next request wait for its answer. Returns what ends that. */
function answerLate(): () => void {
  let hear = () => {};
  const late = new Promise<object>((come) => {
    hear = () => come({ status: true });
  });
  // Applies to the next request alone; those after it get the usual answer at once.
  answer.mockReturnValueOnce(late);
  return hear;
}

// In the first row the server has just the text that went out, so it arrived. In the second it has
// ', two' behind it, and sending 'Old, one' again would take that away. Both times the kept text
// is dropped without a second PUT.
test.each([
  ['is not sent again', 'Old, one'],
  ['replaces nothing that others have added to it since', 'Old, one, two'],
])('a text goes out while its page closes, and %s', async (_, description) => {
  // A hidden document after `beforeunload` is what a closing page looks like.
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  window.dispatchEvent(new Event('beforeunload'));
  const hearLate = answerLate();
  write(1, 'Old, one', 'Old');
  await settled();
  // No look comes before the PUT here: a closing page can't wait for its answer.
  expect(requests.map(({ method }) => method)).toEqual(['PUT']);
  hidden.mockReturnValue(false);

  // Another page finds it, as that of the third task here.
  const [[key, kept] = ['', '']] = Object.entries(localStorage).filter(([, text]) =>
    text.includes('Old, one'),
  );
  localStorage.clear();
  // Puts the entry under the key of task 3, whose text this page hasn't loaded, so it is treated
  // as left by another page.
  localStorage.setItem(key.replace(/1$/, '3'), kept);
  answer.mockReturnValue({ status: true, data: { id: 3, description } });
  sendKept();
  await settled();
  expect([sent(), descriptionOf(3), unsavedNow(3)]).toEqual([['1 Old, one'], description, undefined]);
  // Lets the first PUT end within this test, so that it doesn't reach into the next.
  hearLate();
  await settled();
});

test('a text that waits for what the server has goes out before its page has closed', async () => {
  // Holds back the answer to the look, so the PUT can't go out yet in the normal way.
  const hearLate = answerLate();
  write(1, 'One', 'Old');
  await settled();
  expect(sent()).toEqual([]);
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  window.dispatchEvent(new Event('beforeunload'));
  // The page is hidden while it closes, and the text goes out without the answer it waited for.
  document.dispatchEvent(new Event('visibilitychange'));
  await settled();
  expect(sent()).toEqual(['1 One']);
  hearLate();
  await settled();
});

test('a text whose field goes with the session is kept, and sent once its employee is back', async () => {
  sessionStore.setState({ employee: INES });
  keep(1, 'One', 'Old');
  // A copy of the storage, to compare with after the session has ended.
  const kept = { ...localStorage };
  sessionStore.setState({ employee: null });
  // Without an employee this must neither send anything nor touch what was kept before.
  write(1, 'One', 'Old');
  await settled();
  expect([requests, { ...localStorage }]).toEqual([[], kept]);
  sessionStore.setState({ employee: INES });
  sendKept();
  await settled();
  // The hooks don't reset the session, so the test has to do it.
  sessionStore.setState({ employee: null });
  expect(sent()).toEqual(['1 One']);
});

// 'Old, mi' is a beginning of the kept 'Old, mine', so it counts as an earlier state of the same
// text and not as the words of somebody else. Both rows send the whole text.
test.each([
  ['nothing', 'Old'],
  ['the beginning', 'Old, mi'],
])(
  'what was left in a window that closed is saved at the next start, where %s of it was before',
  async (_, description) => {
    const left = { text: 'Old, mine', before: 'Old', state: 'writing' };
    // An earlier start of the application, which knew the same employee.
    localStorage.setItem('rivive_unsent_description_undefined_undefined_3', JSON.stringify(left));
    answer.mockReturnValueOnce({ status: true, data: { id: 3, description } });
    taskDescriptions.sendKept();
    await settled();
    expect(sent()).toEqual(['3 Old, mine']);
  },
);

test.each([
  ['the desktop application', {}, 'Old, mine'],
  ['a browser, where another tab may be writing it', undefined, 'Old'],
])('what was left half-written shows as it was at once in %s', (_, rivive, shown) => {
  // The global decides whether this counts as the desktop application: there a half-written text
  // is taken up at once, in a browser the server's text is shown.
  vi.stubGlobal('rivive', rivive);
  const left = { text: 'Old, mine', before: 'Old', state: 'writing' };
  localStorage.setItem('rivive_unsent_description_undefined_undefined_1', JSON.stringify(left));
  // Collects what each render shows, since the very first has to be right already and not only the
  // one after an effect.
  const all: string[] = [];
  const { result } = renderHook(() => {
    const writing = useWriting(taskDescriptions, 1, 'Old');
    all.push(writing.shown);
    return writing;
  });
  expect(all[0]).toBe(shown);
  // The field has what is written from now on.
  act(() => result.current.keep('Old, mine, and more'));
  expect(unsavedNow(1)).toBeUndefined();
});

test('what waits in another window shows here as well, for whoever goes on here', () => {
  // Keeps the text waiting, so that there is an entry in the storage to change.
  networkManager.state.setState(false);
  write(1, 'One', 'Old');
  const { result } = renderHook(() => taskDescriptions.useUnsaved(1));
  const [[key = '', kept = ''] = []] = Object.entries(localStorage);
  localStorage.setItem(key, kept.replace('One', 'One and two'));
  // Browsers send this event only to the other windows, so a change made in this one has to be
  // announced by hand.
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key })));
  expect(result.current?.text).toBe('One and two');
});

test('what another window is writing is not left, until that window closes', async () => {
  let close = () => {};
  const key = 'rivive_unsent_description_undefined_undefined_3';
  // A lock under the key of a text that is in `pending` means that some window is still writing
  // that text.
  const pending = [{ name: key }];
  vi.stubGlobal('navigator', {
    locks: {
      // Keeps the callback instead of calling it, as if another window had the lock. Calling
      // `close` grants it.
      request: (_: string, act: () => unknown) => {
        close = act;
      },
      query: async () => ({ pending }),
    },
  });
  const half = { text: 'Half a sen', before: 'Old', state: 'writing' };
  localStorage.setItem(key, JSON.stringify(half));
  answer.mockReturnValueOnce({ status: true, data: { id: 3, description: 'Old' } });
  taskDescriptions.sendKept();
  await settled();
  // It was let go for a moment, and is being written on.
  close();
  await settled();
  // The lock was granted, but another window still waits for it, so the half sentence isn't taken
  // as left.
  expect(sent()).toEqual([]);
  // Nobody waits for the lock any more, so its window has closed and the text may be sent.
  pending.pop();
  close();
  await settled();
  expect(sent()).toEqual(['3 Half a sen']);
});

// Until the employee chooses, 'Mine' is held back. `forget` drops it and shows 'Theirs' without a
// further PUT; `saveKept` sends the longer text over it.
test.each([
  ['keeps theirs', () => forget(1), ['2 Mine'], 'Theirs'],
  ['keeps their own', () => saveKept(1), ['2 Mine', '1 Mine, longer'], 'Mine, longer'],
])(
  'who leaves a description later than somebody else is told, sees both, and %s',
  async (_, choose, texts, shown) => {
    const told = vi.spyOn(toast, 'error').mockImplementation(() => {});
    // No event has told of it yet.
    answer.mockReturnValueOnce({ status: true, data: { id: 1, description: 'Theirs' } });
    // Comes first and so gets the queued answer with 'Theirs'. Task 2 gets the default, which
    // tells of no other text, and is sent.
    write(1, 'Mine', 'Old');
    write(2, 'Mine', 'Old');
    await settled();
    expect([sent(), told.mock.calls.length]).toEqual([['2 Mine'], 1]);
    // Going on with it decides nothing yet.
    keep(1, 'Mine, longer', 'Theirs');
    // 'Theirs' as `before` shows that the employee has seen it, but handing over the text isn't
    // yet a decision to replace it.
    write(1, 'Mine, longer', 'Theirs');
    await settled();
    expect([unsavedNow(1), sent().length]).toEqual(['Mine, longer', 1]);
    choose();
    await settled();
    expect([sent(), unsavedNow(1), descriptionOf(1)]).toEqual([texts, undefined, shown]);
  },
);

const NOT_NOW = new Refused(503, { message: 'Not now' });
const THEIRS = { status: true, data: { id: 1, description: 'Theirs' } };
// A failed look is repeated. In the first row the second look finds 'Theirs', which is then the
// reason given. In the second row three looks fail and the server's message is told. A fourth
// would be answered with success and let 'Mine' go out, which the empty `sent` rules out.
test.each([
  ['at once', [NOT_NOW, THEIRS], 'Somebody else has changed this meanwhile.'],
  ['for the moment', [NOT_NOW, NOT_NOW, NOT_NOW], 'Not now'],
])('nothing is replaced while the server cannot say %s what it has', async (_, answers, reason) => {
  const told = vi.spyOn(toast, 'error').mockImplementation(() => {});
  for (const one of answers) answer.mockReturnValueOnce(one);
  write(1, 'Mine', 'Old');
  await settled();
  expect([sent(), unsavedNow(1), told.mock.calls]).toEqual([[], 'Mine', [["Couldn't save", reason]]]);
});

// The text sent was 'Old, two'. 'Old, three' lacks it, so it was replaced: the employee is told
// once and the text is held again. 'Old, two, three' contains it, and nothing is said.
test.each([
  ['replaced', 'Old, three', 'Old, two', 1],
  ['taken up', 'Old, two, three', undefined, 0],
])(
  'whoever saves in the same moment as a colleague hears whether that has %s their words',
  async (_, theirs, kept, times) => {
    const told = vi.spyOn(toast, 'error').mockImplementation(() => {});
    write(1, 'Old, two', 'Old');
    await settled();
    expect([sent(), unsavedNow(1)]).toEqual([['1 Old, two'], undefined]);
    answer.mockReturnValue({ status: true, data: { id: 1, description: theirs } });
    // The saved text is compared with the server's some time after the save, within these six
    // seconds.
    await vi.advanceTimersByTimeAsync(6000);
    expect([unsavedNow(1), told.mock.calls.length]).toEqual([kept, times]);
  },
);

test.each([
  ['written', () => write(1, 'One', 'Old')],
  [
    'left',
    () => {
      keep(1, 'One', 'Old');
      // Not awaited, so the next text comes while this one is still on its way.
      void saveKept(1);
    },
  ],
])('what one has %s oneself meanwhile is nobody else’s', async (_, begin) => {
  begin();
  // Its `before` is still 'Old', although 'One' has been handed over since. That must not look
  // like a change by somebody else.
  write(1, 'One, two', 'Old');
  await settled();
  expect([descriptionOf(1), unsavedNow(1)]).toEqual(['One, two', undefined]);
});

// Both texts are given while the look is unanswered, and only the later one is sent. Even 'Old',
// the same as at the beginning, goes out, and nothing stays unsaved.
test.each([
  ['written on', 'One, two', ['1 One, two']],
  ['taken back', 'Old', ['1 Old']],
])('what is %s before it was sent goes out as it is then', async (_, text, texts) => {
  const hearLate = answerLate();
  write(1, 'One', 'Old');
  write(1, text, 'Old');
  await settled();
  hearLate();
  await settled();
  expect([sent(), descriptionOf(1), unsavedNow(1)]).toEqual([texts, text, undefined]);
});

test('who wrote on over a text that is refused then is not told of somebody else', async () => {
  vi.spyOn(toast, 'error').mockImplementation(() => {});
  answer.mockReturnValueOnce({ status: true }).mockReturnValueOnce(new Refused(500, { message: 'Not now' }));
  // What the server has after the refusal is not known yet.
  answer.mockReturnValueOnce(new Promise(() => {}));
  write(1, 'One', 'Old');
  // Written on while 'One' is being saved, so its `before` is a text that the server then refuses.
  keep(1, 'One, two', 'One');
  await settled();
  // The server has no 'One', yet the difference comes from the refusal and not from a colleague.
  // The longer text is sent without a question.
  write(1, 'One, two', 'One');
  await settled();
  expect([sent(), descriptionOf(1), unsavedNow(1)]).toEqual([['1 One', '1 One, two'], 'One, two', undefined]);
});

test('whoever goes on in a refused text is told of what somebody else has written since', async () => {
  const told = vi.spyOn(toast, 'error').mockImplementation(() => {});
  const { result, rerender } = renderHook((value) => useWriting(taskDescriptions, 1, value), {
    initialProps: 'Old',
  });
  answer.mockReturnValueOnce({ status: true }).mockReturnValueOnce(new Refused(500, { message: 'Not now' }));
  act(() => result.current.write('Mine'));
  await act(settled);
  answer.mockReturnValue(THEIRS);
  // The page now gets the colleague's text, while the refused 'Mine' is still held.
  rerender('Theirs');
  act(() => result.current.write('Mine, longer'));
  await act(settled);
  // The one PUT is the refused one. 'Mine, longer' stays held, because it would replace 'Theirs'.
  expect([sent(), unsavedNow(1)]).toEqual([['1 Mine'], 'Mine, longer']);
  expect(told).toHaveBeenLastCalledWith("Couldn't save", 'Somebody else has changed this meanwhile.');
});

test('a text that another window has sent is written on here before the server tells of it', async () => {
  const place = 'rivive_unsent_description_undefined_undefined_1';
  // Plays the other window: stores or removes its text and sends the event that a browser would
  // send here.
  const tell = (unsaved: string | null) => {
    if (unsaved) localStorage.setItem(place, unsaved);
    else localStorage.removeItem(place);
    window.dispatchEvent(new StorageEvent('storage', { key: place, storageArea: localStorage }));
  };
  const { result, rerender } = renderHook((value) => useWriting(taskDescriptions, 1, value), {
    initialProps: 'Old',
  });
  act(() => tell(JSON.stringify({ text: 'One', before: 'Old', state: 'ready' })));
  // The removal of a text that was ready means that it has been sent. The field goes on showing
  // 'One', although its value is still 'Old'.
  act(() => tell(null));
  expect(result.current.shown).toBe('One');
  applyChange(taskTaken({ id: 1, description: 'One' }));
  act(() => result.current.write('One, two'));
  await act(settled);
  // 'One' counts as the employee's own, so the continued text goes out at once.
  expect([sent(), unsavedNow(1)]).toEqual([['1 One, two'], undefined]);
  // A value that is new to the field takes the place of the employee's saved text.
  rerender('Theirs');
  expect(result.current.shown).toBe('Theirs');
});

test('what waited in a form replaces nothing that its own employee has written on the page since', async () => {
  write(1, 'Old. From the page', 'Old');
  await settled();
  // From here on the text saved from the page counts like that of somebody else. Without this call
  // the form's text would be taken as its continuation and replace it.
  taskDescriptions.disown(1);
  write(1, 'Old. From the form', 'Old');
  await settled();
  expect([sent(), unsavedNow(1)]).toEqual([['1 Old. From the page'], 'Old. From the form']);
  // The employee has decided now, so the text from the form may replace the one from the page.
  saveKept(1);
  await settled();
  expect(sent()).toEqual(['1 Old. From the page', '1 Old. From the form']);
});

test('a title that was refused stays to be sent again', async () => {
  vi.spyOn(toast, 'error').mockImplementation(() => {});
  // Answers the look with the title that the employee saw, so nothing stands against sending
  // 'Weir'; the refusal queued next meets the PUT.
  answer.mockReturnValueOnce({ status: true, data: { id: 1, title: 'Gauge' } });
  answer.mockReturnValueOnce(new Refused(500, { message: 'Not now' }));
  taskTitles.write(1, 'Weir', 'Gauge');
  await settled();
  expect(taskTitles.unsavedNow(1)).toBe('Weir');
  taskTitles.saveKept(1);
  await settled();
  expect([tasksStore.getState().tasks.get(1)?.title, taskTitles.unsavedNow(1)]).toEqual(['Weir', undefined]);
});
