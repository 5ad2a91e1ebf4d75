import { cpus } from 'node:os';
import { join } from 'node:path';
import { app, BrowserWindow, type BrowserWindowConstructorOptions } from 'electron';
import { toArgument } from '../preload/page-setup';
import { getServers, isDevelopment } from '../utils/environment';
import { storageKey } from '../utils/storage-key';
import { within } from '../utils/within';
import { home, isOwnPage, pageAddress } from './addresses';
import { followOutside } from './links';

/** A page that crashes sooner after its start probably does so again: the pauses before it is loaded anew grow. */
const STABLE_MS = 5000;
const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 30_000;

/** A page that does not answer for so long hangs. */
const HANGING_MS = 10_000;

/** Windows whose page has crashed, each with what loads it anew at once. */
const crashed = new WeakMap<BrowserWindow, () => void>();

/** Whether its page has crashed so soon after its start that it waits before the next. */
export const keepsCrashing = (window: BrowserWindow): boolean => crashed.has(window);

/** Oldest first, behind the main one. The platform's own list promises no order. */
const openWindows: BrowserWindow[] = [];

export const firstWindow = (): BrowserWindow | undefined => openWindows[0];

/** Has a window hear of every notice, also while there are older ones: a chat in a window of its own follows none. */
export function putFirst(window: BrowserWindow): void {
  openWindows.splice(openWindows.indexOf(window), 1);
  openWindows.unshift(window);
}

/** Shows a window in front, also a minimised one. */
export function bringForward(window: BrowserWindow | undefined): void {
  if (!window || window.isDestroyed()) return;
  if (window.isMinimized()) window.restore();
  window.focus();
  window.show();
}

/** Brings a window to the front, and its page back if that has crashed or hangs. */
export async function bringBack(window: BrowserWindow): Promise<void> {
  bringForward(window);
  const page = window.webContents;
  const reload = crashed.get(window);
  if (reload) reload();
  else if (!page.isLoading())
    await within(HANGING_MS, page.executeJavaScript('0')).catch(() => {
      if (!window.isDestroyed()) page.forcefullyCrashRenderer();
    });
}

/** Opens a window without a page. Links that would open another window go to the system's browser. */
export function openWindow(options: BrowserWindowConstructorOptions): BrowserWindow {
  const window = new BrowserWindow(options);
  openWindows.push(window);
  window.once('closed', () => openWindows.splice(openWindows.indexOf(window), 1));
  window.webContents.setWindowOpenHandler(({ url }) => {
    followOutside(url);
    return { action: 'deny' };
  });
  return window;
}

/** Opens a window on the interface, with the desktop bridge. Links to other pages go to the system's browser. */
export function openPage(route: string | undefined, options: BrowserWindowConstructorOptions): BrowserWindow {
  const window = openWindow({
    ...options,
    webPreferences: {
      ...options.webPreferences,
      preload: join(app.getAppPath(), 'dist/desktop/preload.cjs'),
      additionalArguments: [toArgument(pageSetup())],
      sandbox: true,
      contextIsolation: true,
      backgroundThrottling: false,
    },
  });
  const page = window.webContents;
  page.on('will-navigate', (event) => {
    if (isOwnPage(event.url)) return;
    event.preventDefault();
    followOutside(event.url);
  });
  if (isDevelopment) page.openDevTools();
  let loadedAt = 0;
  let pause = 0;
  let timer: NodeJS.Timeout | undefined;
  const load = () => {
    clearTimeout(timer);
    crashed.delete(window);
    if (window.isDestroyed()) return;
    loadedAt = Date.now();
    window.loadURL(pageAddress(route)).catch((error) => console.error('A page did not load:', error));
  };
  page.on('render-process-gone', (_event, { reason }) => {
    console.error('A page has crashed:', reason);
    // The window would stay empty, and an employee at work could not check out in it.
    const isStable = Date.now() - loadedAt > STABLE_MS;
    pause = isStable ? 0 : Math.min(pause * 2 || FIRST_PAUSE_MS, LONGEST_PAUSE_MS);
    timer = setTimeout(load, pause);
    crashed.set(window, load);
  });
  load();
  return window;
}

const pageSetup = () => ({
  home,
  servers: getServers(),
  cpuCores: cpus().length,
  storageKey: storageKey(),
});

/** Shows a window once its page is painted, or after 2 s if the page is slow or broken. */
export function showWhenReady(window: BrowserWindow, show: () => void): void {
  let shown = false;
  const reveal = () => {
    if (shown || window.isDestroyed()) return;
    shown = true;
    show();
  };
  window.once('ready-to-show', reveal);
  window.webContents.once('did-finish-load', () => setTimeout(reveal, 150));
  setTimeout(reveal, 2000);
}
