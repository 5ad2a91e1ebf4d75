/*
 * Runs the call handlers against fake windows and a fake `fetch`. The mocked `ipcMain` collects
 * the handlers in a map, `request` calls them as a page would, and the tests then look at the
 * windows that openPage recorded. The module under test keeps its ring window and active call
 * between tests, so the set-up has to close a ring left over from the test before.
 */
import { EventEmitter } from 'node:events';
import type { BrowserWindowConstructorOptions } from 'electron';
import { beforeEach, expect, it, vi } from 'vitest';
import { endActiveCallOnQuit, setupCallHandlers } from './calls';

type Answering = (event: object, ...args: unknown[]) => Promise<unknown>;

/**
 * Hoisted because the `electron` mock reads `shell.fetch` as soon as `./calls` is imported.
 */
const shell = vi.hoisted(() => ({
  handlers: new Map<string, Answering>(),
  rings: [] as FakeWindow[],
  main: undefined as FakeWindow | undefined,
  focused: null as object | null,
  fetch: vi.fn(async (_url: string, _request: RequestInit) => new Response()),
}));

/** As in Electron it is gone at once, while `closed` may come later. */
class FakeWindow extends EventEmitter {
  isGone = false;
  webContents = Object.assign(new EventEmitter(), { send: vi.fn() });
  setAlwaysOnTop = vi.fn();
  setVisibleOnAllWorkspaces = vi.fn();
  isMinimized = () => false;
  show = vi.fn();
  showInactive = vi.fn();
  focus = vi.fn();
  isDestroyed = () => this.isGone;
  constructor(
    readonly route = '',
    readonly options: BrowserWindowConstructorOptions = {},
  ) {
    super();
  }
  destroy() {
    // A second destroy throws, so closing the same ring twice would show up as an error.
    if (this.isGone) throw new TypeError('Object has been destroyed');
    this.isGone = true;
    // The delay lets a new ring open before the old one reports `closed`. The listener in calls.ts
    // must then not forget the new window, which is why it compares the two.
    queueMicrotask(() => this.emit('closed'));
  }
}

vi.mock('electron', () => ({
  app: { getAppPath: () => '/opt/rivive' },
  BrowserWindow: { getFocusedWindow: () => shell.focused },
  ipcMain: { handle: (channel: string, answer: Answering) => shell.handlers.set(channel, answer) },
  net: { fetch: shell.fetch },
  screen: { getPrimaryDisplay: () => ({ workArea: { x: 0, y: 24, width: 1920, height: 1056 } }) },
}));
vi.mock('./session-windows', () => ({ getMainWindow: () => shell.main }));
// The rest of the module stays real, so it is the real bringForward that calls `focus` on a fake
// window.
vi.mock('../pages/windows', async (original) => ({
  ...(await original<object>()),
  openPage: (route: string, options: BrowserWindowConstructorOptions) => {
    const window = new FakeWindow(route, options);
    shell.rings.push(window);
    return window;
  },
}));

const senderFrame = { url: 'rivive://app/index.html', parent: null };
const request = (name: string, ...args: unknown[]) =>
  shell.handlers.get(`call:${name}`)?.({ senderFrame }, ...args);
/**
 * The routes of the rings that are still open, oldest first.
 */
const ringing = () => shell.rings.filter(({ isGone }) => !isGone).map(({ route }) => route);

beforeEach(async () => {
  vi.clearAllMocks();
  for (const level of ['log', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  setupCallHandlers();
  // Has to follow setupCallHandlers, which fills the map, and precede the new list, so that this
  // old window is not counted.
  await request('closeRingWindow');
  shell.rings = [];
  shell.main = new FakeWindow();
});

it('rings for the latest call only, at the top of the screen', async () => {
  await request('showRingWindow', { callId: 1, callerName: '', isGroup: true });
  // Centred across the work area: 1920 / 2 - 380 / 2 = 770. The height of 80 is fixed.
  expect(shell.rings[0]?.options).toMatchObject({ x: 770, y: 80, width: 380, height: 500 });
  expect(ringing()).toEqual(['/call-ring?callId=1&callerName=Unknown&isGroup=1']);
  await request('showRingWindow', { callId: 2, callerName: 'Hana & Co', callerImage: 'people/hana.svg' });
  expect(ringing()).toEqual([
    '/call-ring?callId=2&callerName=Hana+%26+Co&isGroup=0&callerImage=people%2Fhana.svg',
  ]);
  // The handler closes the present ring before it looks at the request, so even a refused request
  // ends the ringing. This also proves that the second window was still known after the first had
  // reported `closed`.
  expect(await request('showRingWindow', undefined)).toEqual({ success: false, error: 'callId required' });
  expect(ringing()).toEqual([]);
});

it.each([
  ['takes the keyboard from other applications', false],
  ['leaves the keyboard to anyone who is typing in a window of ours', true],
])('%s', async (_, isTyping) => {
  // Any object will do, since the code asks only whether some window has the focus.
  shell.focused = isTyping ? {} : null;
  await request('showRingWindow', { callId: 1 });
  shell.rings[0]?.emit('ready-to-show');
  expect(shell.rings[0]?.focus).toHaveBeenCalledTimes(isTyping ? 0 : 1);
  expect(shell.rings[0]?.showInactive).toHaveBeenCalledTimes(isTyping ? 1 : 0);
});

it.each([
  [
    'its page leaves for another',
    () => {
      // The address lacks `call-ring`, so the page must be held back and the ring closed.
      const event = { url: 'rivive://app/index.html#/', preventDefault: vi.fn() };
      shell.rings[0]?.webContents.emit('will-navigate', event);
      expect(event.preventDefault).toHaveBeenCalled();
    },
  ],
  ['the main window is gone', () => shell.main?.destroy()],
])('stops ringing when %s', async (_, happen) => {
  await request('showRingWindow', { callId: 1 });
  happen();
  // Gives the queued `closed` event of the main window time to arrive.
  await Promise.resolve();
  expect(ringing()).toEqual([]);
});

it.each([
  ['accept', 1],
  ['decline', 0],
])('hands on the choice to %s, and brings the main window forward %i times', async (action, times) => {
  await request('showRingWindow', { callId: 1 });
  expect(await request('ringAction', action, 1)).toEqual({ success: true });
  expect(ringing()).toEqual([]);
  expect(shell.main?.webContents.send).toHaveBeenCalledWith('call:ringAction', { action, callId: 1 });
  // Both choices reach the main window as an event, but only accepting brings it to the front.
  expect(shell.main?.focus).toHaveBeenCalledTimes(times);
});

const call = { callId: 7, token: '12|abc', apiBase: 'https://api.tarnfield.com/api/v1' };

it('ends the active call once, whatever becomes of the request', async () => {
  shell.fetch.mockRejectedValueOnce(new Error('offline'));
  await request('setActive', call);
  // Both calls start before the request settles. The first empties the active call before it
  // waits, so the second finds none and one request goes out. The rejection is caught inside, or
  // this line would throw.
  await Promise.all([endActiveCallOnQuit(), endActiveCallOnQuit()]);
  expect(shell.fetch.mock.calls).toEqual([
    [
      'https://api.tarnfield.com/api/v1/employee/calls/7/end',
      expect.objectContaining({
        method: 'POST',
        headers: expect.objectContaining({ Authorization: 'Bearer 12|abc' }),
      }),
    ],
  ]);
});

it.each([[null], [{ ...call, token: '' }], [{ ...call, callId: 0 }]])(
  'ends no call after %j',
  async (none) => {
    // A complete call is set first, to show that an incomplete one replaces it and is not merely
    // ignored. An empty token and a call id of 0 both count as missing.
    await request('setActive', call);
    await request('setActive', none);
    await endActiveCallOnQuit();
    expect(shell.fetch).not.toHaveBeenCalled();
  },
);
