/*
 * Provides Electron's `BrowserWindow` on top of a Chromium page. The constructor returns at once
 * while the page is still being opened, so commands to the page wait for its promise, whereas
 * title, visibility, state and focus are kept here and can be read immediately. Closing asks the
 * application first and is complete when the web contents report their end; destroying completes
 * it at once. Both ways meet in one final step, which tells `app` when no window is left.
 */
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import type * as Electron from 'electron';
import { app } from './app';
import type { Page } from './chromium/browser';
import { ignoreRefusal } from './chromium/connection';
import { getBrowser } from './chromium/running';
import { openWindows } from './open-windows';
import { Placement } from './placement';
import { isPermitted } from './preventable';
import { record } from './records';
import { type Part, strictEmitter } from './strict-emitter';
import { type Frame, WebContents } from './web-contents';

/**
 * Shared by all windows, so at most one has the focus.
 */
let focusedWindow: BrowserWindow | undefined;

export class BrowserWindow
  extends strictEmitter('BrowserWindow')
  implements Frame, Part<Omit<Electron.BrowserWindow, 'webContents'>>
{
  static getAllWindows(): BrowserWindow[] {
    // A copy, so that callers can close windows while going through the list.
    return [...openWindows];
  }

  static getFocusedWindow(): BrowserWindow | null {
    return focusedWindow ?? null;
  }

  static fromWebContents(contents: WebContents): BrowserWindow | null {
    return [...openWindows].find(({ webContents }) => webContents === contents) ?? null;
  }

  readonly webContents: WebContents;
  readonly #page: Promise<Page>;
  readonly #placement: Placement;
  #title: string;
  /**
   * Kept apart from visibility: a maximised window that is hidden is shown maximised again.
   */
  #state: 'normal' | 'minimized' | 'maximized' = 'normal';
  #isVisible: boolean;
  /** The application has allowed it. */
  #isClosing = false;
  #isDestroyed = false;

  constructor(options: Electron.BrowserWindowConstructorOptions = {}) {
    super();
    const browser = getBrowser();
    const { width = 800, height = 600, title = app.name, backgroundColor = '#FFF', show = true } = options;
    this.#title = title;
    this.#isVisible = show;
    this.#page = browser.openWindow({ width, height, title, backgroundColor });
    // A position needs both coordinates; with only one of them given, it is left to `Placement`.
    const position =
      options.x !== undefined && options.y !== undefined ? { x: options.x, y: options.y } : undefined;
    this.#placement = new Placement(browser.session, this.#page, { width, height }, position);
    this.webContents = new WebContents(browser, this.#page, options.webPreferences ?? {}, this);
    this.webContents.on('page-title-updated', (_event, title) => {
      // The page's title is taken over unless a listener of the window prevents it.
      if (isPermitted(this, 'page-title-updated', {}, title, true)) this.#title = title;
    });
    this.webContents.once('did-finish-load', () => this.emit('ready-to-show'));
    // Also covers a page that ends without `close` or `destroy` having been called on the window.
    this.webContents.once('destroyed', () => this.#finish());
    openWindows.add(this);
    if (show) this.focus();
  }

  loadURL(url: string): Promise<void> {
    return this.webContents.loadURL(url);
  }

  loadFile(path: string, { hash = '' }: Electron.LoadFileOptions = {}): Promise<void> {
    // A relative path starts from the application's folder, not from the working directory; an
    // absolute one is kept.
    const url = pathToFileURL(resolve(app.getAppPath(), path));
    url.hash = hash;
    return this.loadURL(url.href);
  }

  isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  /** Closes the window unless the application prevents it. */
  close(): void {
    if (this.#isDestroyed || !this.mayClose()) return;
    // Only the page is asked to go here. The window stays in `openWindows` until its web contents
    // raise `destroyed`.
    this.#isClosing = true;
    this.#closePage();
  }

  /** Closes the window without asking. As in Electron, it counts as destroyed at once. */
  destroy(): void {
    if (this.#isDestroyed) return;
    this.#isClosing = true;
    // Finishing first makes `isDestroyed()` true before this call returns; the later `destroyed`
    // event then finds nothing left to do.
    this.#finish();
    this.#closePage();
  }

  mayClose(): boolean {
    // Once closing is allowed, the application is not asked a second time.
    if (this.#isClosing) return true;
    const may = isPermitted(this, 'close');
    // One refusing window calls off a quit that is under way; otherwise the application would
    // still quit when its last window closed.
    if (!may) app.stopQuitting();
    return may;
  }

  #closePage(): void {
    // Waits for the page, so a window can be closed while it is still opening.
    this.#page.then((page) => getBrowser().closePage(page)).catch(ignoreRefusal);
  }

  #finish(): void {
    if (this.#isDestroyed) return;
    // The state is settled before `closed` is raised, so listeners no longer find this window
    // listed or focused. The count is read after the event: a window opened by such a listener
    // keeps `app` from being told that the last one has gone.
    this.#isDestroyed = true;
    openWindows.delete(this);
    if (focusedWindow === this) focusedWindow = undefined;
    this.emit('closed');
    if (openWindows.size === 0) app.lastWindowClosed();
  }

  /** A window created with `show: false` is visible all the same, as hiding it first would flicker. */
  show(): void {
    this.showInactive();
    this.focus();
  }

  showInactive(): void {
    if (this.#isVisible) return;
    this.#isVisible = true;
    this.#placement.setState(this.#state);
    this.emit('show');
  }

  hide(): void {
    this.#isVisible = false;
    // Hiding is done by minimising, but `#state` is left alone, so `isMinimized()` does not
    // change.
    this.#placement.setState('minimized');
    this.emit('hide');
  }

  isVisible(): boolean {
    return this.#isVisible;
  }

  focus(): void {
    this.#page.then(({ session }) => session.send('Page.bringToFront')).catch(ignoreRefusal);
    // The focus is recorded at once, without waiting for Chromium to bring the page to the front.
    this.focusChanged(true);
  }

  isFocused(): boolean {
    return focusedWindow === this;
  }

  focusChanged(isFocused: boolean): void {
    // Repeated reports of the same focus raise no events.
    if (isFocused === this.isFocused()) return;
    const before = focusedWindow;
    // Changed before the events, so a listener of `blur` already sees the new focus. When this
    // window loses the focus, `before` is the window itself.
    focusedWindow = isFocused ? this : undefined;
    before?.emit('blur');
    if (isFocused) this.emit('focus');
  }

  maximize(): void {
    // Maximising also reveals a hidden window, so a following `show()` raises no `show` event.
    this.#isVisible = true;
    this.#setState('maximized', 'maximize');
  }

  minimize(): void {
    this.#setState('minimized', 'minimize');
  }

  restore(): void {
    this.#setState('normal', 'restore');
  }

  #setState(state: 'normal' | 'minimized' | 'maximized', event: string): void {
    this.#state = state;
    this.#placement.setState(state);
    this.emit(event);
  }

  isMaximized(): boolean {
    return this.#state === 'maximized';
  }

  isMinimized(): boolean {
    return this.#state === 'minimized';
  }

  getTitle(): string {
    return this.#title;
  }

  setTitle(title: string): void {
    this.#title = title;
  }

  getBounds(): Electron.Rectangle {
    return this.#placement.bounds;
  }

  setBounds(bounds: Partial<Electron.Rectangle>): void {
    this.#placement.setBounds(bounds);
  }

  center(): void {
    this.#placement.center();
  }

  /** These windows have no menu bar. */
  removeMenu(): void {}

  setVisibleOnAllWorkspaces(): void {}

  setAlwaysOnTop(on: boolean, level?: string): void {
    record('BrowserWindow.setAlwaysOnTop', on, level);
  }

  flashFrame(on: boolean): void {
    record('BrowserWindow.flashFrame', on);
  }

  setProgressBar(progress: number, options?: Electron.ProgressBarOptions): void {
    record('BrowserWindow.setProgressBar', progress, options);
  }
}
