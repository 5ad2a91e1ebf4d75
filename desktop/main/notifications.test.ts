/*
 * Tests the badge and notification handlers from the request to the call on Electron. The setup
 * functions put their handlers into a map, and request calls one of them as a page would.
 * Electron, the web request and the first window are fakes, while the checks of arguments,
 * showMessage and the badges are the real ones. Shown notifications are kept in shell.shown,
 * newest first, where a test reads their options or emits an action on them.
 */
import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setupBadgeHandlers, setupNotificationHandlers } from './notifications';
import { closeConversations } from './other-windows';

type Answering = (event: object, ...args: unknown[]) => Promise<unknown>;

/**
 * Vitest moves the vi.mock calls above the imports, so what their factories use has to be created
 * by vi.hoisted.
 */
const shell = vi.hoisted(() => ({
  handlers: new Map<string, Answering>(),
  shown: [] as (EventEmitter & { options: object })[],
  setBadge: vi.fn(),
  setBadgeCount: vi.fn(),
  getFromWeb: vi.fn(),
  window: {
    isDestroyed: () => false,
    // As the window is always minimized, bringing it forward has to call restore, which the tests
    // check.
    isMinimized: () => true,
    restore: vi.fn(),
    show: vi.fn(),
    focus: vi.fn(),
    flashFrame: vi.fn(),
    setProgressBar: vi.fn(),
    setOverlayIcon: vi.fn(),
    webContents: { send: vi.fn() },
  },
}));

class FakeNotification extends EventEmitter {
  constructor(readonly options: object) {
    super();
  }
  show = () => shell.shown.unshift(this);
  close(): void {
    shell.shown = shell.shown.filter((one) => one !== this);
  }
}

vi.mock('electron', () => ({
  app: {
    getAppPath: () => '/opt/rivive',
    dock: { setBadge: shell.setBadge },
    setBadgeCount: shell.setBadgeCount,
  },
  BrowserWindow: { fromWebContents: () => shell.window },
  ipcMain: { handle: (channel: string, answer: Answering) => shell.handlers.set(channel, answer) },
  nativeImage: {
    // The text of the bytes becomes the picture, so a test can tell which answer ended up as the
    // icon.
    createFromBuffer: (bytes: Buffer) => ({ picture: String(bytes), isEmpty: () => bytes.length === 0 }),
    createFromDataURL: (url: string) => url,
  },
  // A getter, because the factory runs while the imports are loaded, before the class
  // FakeNotification exists.
  get Notification() {
    return FakeNotification;
  },
}));
vi.mock('../services/web-get', () => ({ getFromWeb: shell.getFromWeb }));
// Only firstWindow is replaced. bringForward stays real, so its calls on the fake window can be
// checked.
vi.mock('../pages/windows', async (original) => ({
  ...(await original<object>()),
  firstWindow: () => shell.window,
}));

/**
 * Plays the page that draws a badge: a script with an empty text in its condition gives '', any
 * other gives 'badge'.
 */
const page = { executeJavaScript: async (script: string) => (script.includes('if (!"")') ? '' : 'badge') };
const senderFrame = { url: 'rivive://app/index.html', parent: null };
const request = (channel: string, ...args: unknown[]) =>
  shell.handlers.get(channel)?.({ sender: page, senderFrame }, ...args);

const platform = process.platform;
/**
 * process.platform cannot be assigned, so the property is redefined. afterEach puts the real value
 * back.
 */
const runOn = (value: string) => Object.defineProperty(process, 'platform', { value });

beforeEach(() => {
  // This clears the recorded calls but not shell.shown, so a test reads the newest entry at index
  // 0 or empties the list first.
  vi.clearAllMocks();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Registering again just overwrites the entries of the map. The real ipcMain.handle would throw
  // on a second handler for a channel.
  setupBadgeHandlers();
  setupNotificationHandlers();
});
afterEach(() => {
  runOn(platform);
});

const plain = { title: 'New Message', body: '', silent: false };
const inline = { replyPlaceholder: 'Type your reply...' };
const button = { actions: [{ type: 'button', text: 'Reply' }] };

// The Windows cases show the three ways to lose the reply button: an id would do it, and here a
// flag and the mere word in the title do.
it.each([
  ['darwin', {}, { ...plain, ...inline, hasReply: true }],
  ['darwin', { announcementId: 3 }, { ...plain, ...inline, hasReply: false }],
  ['win32', { title: 'Owen', silent: true }, { ...plain, ...button, title: 'Owen', silent: true }],
  ['win32', { isAnnouncement: true }, plain],
  ['win32', { title: 'New Announcement' }, { ...plain, title: 'New Announcement' }],
  ['linux', {}, plain],
])('on %s, %j is shown as %j', async (platform, options, expected) => {
  runOn(platform);
  expect(await request('notification:show', options)).toEqual({ success: true });
  expect(shell.shown[0]?.options).toEqual(expected);
});

it.each([
  [{ announcementId: 3, groupId: 4 }, 'click', ['announcement:clicked', { announcementId: 3 }]],
  [{ groupId: 4, threadId: 5 }, 'click', ['notification:clicked', { groupId: 4, threadId: 5 }]],
  [{ title: 'Announcement' }, 'click', undefined],
  [{ conversationId: 6 }, 'reply', ['notification:reply', { conversationId: 6, message: ' Yes ' }]],
  [{ conversationId: 6 }, 'action', ['notification:show-reply', { conversationId: 6 }]],
])('a page hears of %j after a %s, and comes forward', async (options, action, event) => {
  await request('notification:show', options);
  shell.shown[0]?.emit(action, { reply: ' Yes ' });
  // toEqual passes over keys that are undefined, so the ids that a message lacks need not be
  // listed. The case without an event still has to bring the window forward.
  expect(shell.window.webContents.send.mock.calls).toEqual(event ? [event] : []);
  expect(shell.window.restore).toHaveBeenCalled();
  expect(shell.window.focus).toHaveBeenCalled();
});

it('a message can be answered only as long as its session lasts', async () => {
  shell.shown = [];
  await request('notification:show', { title: 'Owen', groupId: 4 });
  await request('notification:showDownload', { fileName: 'Rota.pdf', filePath: '/tmp/Rota.pdf' });
  // This takes away the message, which can be answered, and leaves the download, which belongs to
  // no conversation.
  closeConversations();
  expect(shell.shown.map(({ options }) => options)).toEqual([expect.objectContaining({ body: 'Rota.pdf' })]);
});

it('a page that shows a notice of its own can come forward as well', async () => {
  expect(await request('window:focus')).toEqual({ success: true });
  expect(shell.window.restore).toHaveBeenCalled();
  expect(shell.window.show).toHaveBeenCalled();
});

// The http: address would get a 200 too, but is refused before anything is fetched. A missing
// picture never makes the request itself fail.
it.each([
  ['https://pictures.test/owen', 200, 'picture'],
  ['https://pictures.test/gone', 404, undefined],
  ['https://pictures.test/moved', 302, undefined],
  ['http://pictures.test/owen', 200, undefined],
])('a message comes with the avatar %s only if it can be had: %i', async (icon, status, picture) => {
  shell.getFromWeb.mockResolvedValue({ status, body: Buffer.from('picture') });
  expect(await request('notification:show', { icon })).toEqual({ success: true });
  expect(shell.shown[0]?.options).toEqual({
    ...plain,
    ...(picture && { icon: expect.objectContaining({ picture }) }),
  });
});

// 9 is shown as it is and 10 is cut to '9+', while zero, a negative count and a text clear the
// badge. The text gets this far because the handler accepts anything as a count.
it.each([
  [10, '9+'],
  [9, '9'],
  [0, ''],
  [-1, ''],
  ['many', ''],
])('%j unread messages are %j on the dock', async (count, text) => {
  runOn('darwin');
  expect(await request('notification:setBadgeCount', count)).toEqual({ success: true });
  expect(shell.setBadge).toHaveBeenCalledWith(text);
});

it('Windows shows the unread messages over the button of the page, in words as well', async () => {
  runOn('win32');
  // Both requests are sent without waiting, so the overlays must come in the order of the
  // requests: a badge still being drawn for 14 must not land after the clearing for 0.
  await Promise.all([14, 0].map((count) => request('notification:setBadgeCount', count)));
  expect(shell.window.setOverlayIcon.mock.calls).toEqual([
    ['badge', '14 unread messages'],
    [null, ''],
  ]);
});

// 5 fills half of the progress bar, 25 is capped at the full bar, and -1 is Electron's value for
// removing it.
it.each([
  [5, true, [0.5, { mode: 'indeterminate' }]],
  [25, true, [1, { mode: 'indeterminate' }]],
  [0, false, [-1]],
])('a count of %i calls for attention on the taskbar of Windows: %s', async (count, flashes, progress) => {
  runOn('win32');
  expect(await request('app:setBadgeCount', count)).toEqual({ success: true, count });
  expect(shell.window.flashFrame).toHaveBeenCalledWith(flashes);
  expect(shell.window.setProgressBar.mock.calls).toEqual([progress]);
});
