/*
 * Tests which windows openUrlWindow leaves open, and how chatQuery describes a conversation.
 * FakeWindow notes the address it is to load, fails for the addresses in failures and remembers
 * whether it was destroyed. Each window that the code opens lands in shell.opened, where the tests
 * look at it.
 */
import { EventEmitter } from 'node:events';
import type { BrowserWindowConstructorOptions } from 'electron';
import { beforeEach, expect, it, vi } from 'vitest';
import { chatQuery, openUrlWindow } from './other-windows';

const failures: Record<string, object> = {
  'https://nowhere.test/': new Error('ERR_NAME_NOT_RESOLVED'),
  'https://example.com/download.zip': Object.assign(new Error('ERR_ABORTED (-3)'), { code: 'ERR_ABORTED' }),
  'https://example.com/onward': Object.assign(new Error('ERR_ABORTED (-3)'), { code: 'ERR_ABORTED' }),
};

class FakeWindow extends EventEmitter {
  address = '';
  isGone = false;
  /**
   * The download and the redirect fail with the same ERR_ABORTED. Only the address ending in
   * 'onward' is still loading then, which is how openUrlWindow tells a redirect from a page that
   * will not come.
   */
  webContents = Object.assign(new EventEmitter(), { isLoading: () => this.address.endsWith('onward') });
  constructor(readonly options: BrowserWindowConstructorOptions) {
    super();
  }
  async loadURL(address: string) {
    this.address = address;
    if (failures[address]) throw failures[address];
  }
  isDestroyed = () => this.isGone;
  destroy = () => {
    this.isGone = true;
  };
}

const shell = vi.hoisted(() => ({ opened: [] as FakeWindow[] }));
vi.mock('electron', () => ({}));
// The factory can name FakeWindow, because openWindow first runs inside a test, when the class
// exists.
vi.mock('../pages/windows', () => ({
  openWindow: (options: BrowserWindowConstructorOptions) => {
    const window = new FakeWindow(options);
    shell.opened.push(window);
    return window;
  },
}));

beforeEach(() => {
  shell.opened = [];
});

it('shows an outside page without the desktop bridge, also one that leads on to another', async () => {
  for (const url of ['https://example.com/', 'https://example.com/onward']) await openUrlWindow(url);
  expect(shell.opened.map(({ isGone }) => isGone)).toEqual([false, false]);
  // The bridge would need a preload script in webPreferences, so none may be passed.
  expect(shell.opened[0]?.options.webPreferences).toBeUndefined();
});

it.each([
  ['https://nowhere.test/', 'ERR_NAME_NOT_RESOLVED'],
  ['https://example.com/download.zip', 'ERR_ABORTED'],
])('leaves no hidden window behind for a page that does not load: %s', async (url, message) => {
  await expect(openUrlWindow(url)).rejects.toThrow(message);
  expect(shell.opened[0]?.isGone).toBe(true);
});

it('opens only addresses on the web', async () => {
  await expect(openUrlWindow('file:///etc/passwd')).rejects.toThrow('Only web addresses');
  // The address is checked before a window is created, so there is none to clean up.
  expect(shell.opened).toEqual([]);
});

// URLSearchParams writes a space as + and & as %26. An empty name becomes 'Chat', and an id of 0
// is left out like a missing one.
it.each([
  [
    { isGroup: true, groupId: 42, chatName: 'Design & build' },
    'chatName=Design+%26+build&isGroup=true&groupId=42',
  ],
  [
    { isGroup: false, conversationId: 'dm_3_9', chatName: '' },
    'chatName=Chat&isGroup=false&conversationId=dm_3_9',
  ],
  [{ isGroup: false, conversationId: 0, groupId: 0 }, 'chatName=Chat&isGroup=false'],
])('describes the conversation %o as %s', (request, query) => {
  expect(chatQuery(request).toString()).toBe(query);
});
